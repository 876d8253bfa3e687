import { isTimeKnown, today } from '@/kit/clock'
import { closeCoveredPages, relaunch, topPage } from '@/kit/pages'
import { readStored } from '@/kit/storage'
import { computed, watch } from 'vue'
import { orTell } from './navigation'
import { isCustomerService } from './openChat'
import { useSession } from './session'
import { signOut } from './signOut'

const { hasLogin, userInfo } = useSession()
export const inYouthMode = computed(() => userInfo.value.young_type === 1)

const ownPage = 'pages/service/youngmy'
const feed = 'pages/service/youngsquare'
/** In their place youth mode shows the user's own page. */
const tabs = ['pages/service/homepage', 'pages/square/square', 'pages/user/user']
const youthPages = new Set([
  ownPage,
  feed,
  'pages/square/detail',
  'pages/service/photos-template',
  // The way out, and help for those who have forgotten the password.
  'pages/service/young',
  'pages/userinfo/phoned',
  'pages/login/login',
  'pages/login/home',
  'pages/login/register',
  'pages/set/rule',
  'pages/common/readagree',
])

const isYouthPage = (path: string) =>
  youthPages.has(path) ||
  (path === 'pages/chat/chatbox' && isCustomerService(readStored('chat_record')?.obj_id ?? 0))

function isNight() {
  const hour = today().getHours()
  return hour < 6 || hour >= 22
}

/** Keeps somebody in youth mode on its pages, whatever they tap. At night there is none for them. */
export function youngGuard(path: string) {
  if (!inYouthMode.value || isYouthPage(path)) return path
  if (!tabs.includes(path)) throw new Error('青少年模式下不能打开此页面')
  // The phone may be set wrong, so `keepYouthInside` decides once the time is known.
  if (!isTimeKnown.value || !isNight()) return ownPage

  const { token } = userInfo.value
  setTimeout(() => {
    // Somebody else may have signed in since.
    if (userInfo.value.token === token) void signOut()
  }, 1500)
  throw new Error('青少年保护规定,22:00-6:00不允许登录!')
}

/**
 * Once youth mode is on, the back key leads to no page from before. Once it is off, also elsewhere, all are open
 * again.
 */
export function keepYouthInside() {
  watch(inYouthMode, (on) => {
    if (on) closeCoveredPages()
    const path = topPage()?.route.path
    if (!path || !hasLogin.value) return
    const isClosed = on ? !isYouthPage(path) : path === ownPage || path === feed
    if (isClosed) void orTell(relaunch('/pages/user/user'))
  })
  watch(isTimeKnown, () => {
    if (inYouthMode.value && isNight()) void orTell(relaunch('/pages/user/user'))
  })
}

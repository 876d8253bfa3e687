import type { News, PushMessage, PushPayload, TalkNews } from '#contract/push'
import { whenever } from '@vueuse/core'
import { watch } from 'vue'
import { endSessions } from './common/endSessions'
import { ServerFailure } from './common/failures'
import { orTell, visit } from './common/navigation'
import { soundPrompt } from './common/promptSound'
import { refreshUser } from './common/refreshUser'
import { useSession } from './common/session'
import { tellMatterNews, tellMoneyNews, tellTalkNews } from './common/news'
import { keepYouthInside } from './common/youngGuard'
import { checkUpdate } from './features/account/checkUpdate'
import { registerPhone } from './features/account/registerPhone'
import { openTalk } from './features/chat/openGroup'
import { keepSending } from './features/chat/outbox'
import { useSaved } from './features/compose/recents'
import { openShared } from './features/share/openShared'
import { ringWhile, timeToAnswer } from './features/voiceCalls/invitation'
import { device, onAndroid } from './kit/device'
import { keepLaunchLink, takeLaunchLink } from './kit/launchLink'
import { ask, question } from './kit/messages'
import {
  clearNotices,
  dropNotices,
  newest,
  onNoticeTap,
  openNoticeSettings,
  raiseNotice,
} from './kit/notices'
import { opening, relaunch, topPage } from './kit/pages'
import { pushClientId, usePush } from './kit/push'
import { lockPortrait, quitApp, restartApp } from './kit/runtime'
import { onStoredElsewhere, readStored } from './kit/storage'

const { hasLogin, userInfo } = useSession()

/** What happens when the app starts, before its first page. */
export function launch() {
  void lockPortrait()
  void checkUpdate()
  void askForNotices()
  keepSending()
  keepYouthInside()
  endSessions()
  followOtherWindows()
  // Pictures that an earlier version has saved would go when somebody else signs in.
  if (hasLogin.value) useSaved()
  device.badge = 0
  onNoticeTap(openPushed)
  ringWhile(() => !!callIn(newest.value?.payload))
  followLaunchLink()
  const push = usePush({ reachable, heard: receivePushed })
  watch(
    hasLogin,
    (signedIn) => {
      if (signedIn) return push.open()
      // What is meant for a user who has left is nobody else's business.
      push.leave()
      clearNotices()
    },
    { immediate: true },
  )
  watch(
    () => !onAndroid() && device.app_open && !device.network,
    (offline) => offline && tellOffline(),
    { immediate: true },
  )
}

/** What a link has started the app for opens above the own page, to which the back key leads. */
function followLaunchLink() {
  keepLaunchLink()
  const isInside = () => {
    const path = topPage()?.route.path
    return hasLogin.value && !opening.value && !!path && path !== 'pages/login/login'
  }
  whenever(isInside, () => openShared(takeLaunchLink()), { immediate: true, flush: 'post', once: true })
}

/** Each link from outside may open one more window. Who signs out or in there has done so in all of them. */
function followOtherWindows() {
  onStoredElsewhere('userInfo', () => {
    if (readStored('userInfo')?.token !== userInfo.value.token) restartApp()
  })
}

async function askForNotices() {
  if (device.notifications) return
  await ask({
    title: '通知权限开启提醒',
    content: '您还没有开启通知权限，无法接受到消息通知，请前往设置！',
    confirm: '去设置',
    cancel: false,
  })
  await openNoticeSettings()
}

async function reachable() {
  await registerPhone()
  // What has happened meanwhile was told to nobody.
  tellTalkNews()
  tellMoneyNews()
  tellMatterNews()
  await refreshUser().catch((failure: unknown) => {
    // The user has read that the server fails. On a new line they would be told again, each second.
    if (!(failure instanceof ServerFailure)) throw failure
  })
}

/** The server may not know yet that the user has signed out. */
function receivePushed(message: PushMessage | News) {
  if (!hasLogin.value) return
  if (message.type === 'talk') return followTalk(message)
  if (message.type === 'money') return tellMoneyNews()
  if (message.type === 'matter') return tellMatterNews()
  if (message.type === 'youth') return refreshUser()
  if (message.type === 'over') return dropNotices((payload) => payload === message.payload)
  const { push_clientid, title, content, payload } = message
  if (!push_clientid.split(',').includes(pushClientId()) || !device.notifications) return
  const begin_time = callIn(payload)
  raiseNotice({ title, content, payload, seconds: begin_time && timeToAnswer({ begin_time }) })
  soundPrompt()
}

/** Since when somebody has been calling, if that is what a notice tells. */
const callIn = (payload?: string) => (JSON.parse(payload || '{}') as { begin_time?: number }).begin_time

function followTalk({ session_code, read }: TalkNews) {
  if (read)
    dropNotices((payload) => {
      const { event, param } = JSON.parse(payload || '{}') as Partial<PushPayload & { param: string }>
      return (
        Number(event) === 0 && (JSON.parse(param!) as { session_code: number }).session_code === session_code
      )
    })
  tellTalkNews()
}

function openPushed(text: string) {
  if (!hasLogin.value) return
  const { event, param, url } = JSON.parse(text) as PushPayload & { param: string }
  // Some senders write the number as a text.
  if (Number(event) === 0) void openTalk(JSON.parse(param), url)
  else if (Number(event) === 2) void visit(url)
}

let isTelling = false

async function tellOffline() {
  if (isTelling) return
  isTelling = true
  const content = '当前设备无网络或网络较差'
  // Either answer takes the user away from what is open. After a short gap nobody has to give one.
  const stop = watch(
    () => device.network,
    () => question.value?.content === content && question.value.answer(0),
  )
  const stay = await ask({ title: '系统提示', content, ofPage: false })
  stop()
  isTelling = false
  if (device.network) return
  if (stay) await orTell(relaunch('/pages/service/homepage'))
  else quitApp()
}

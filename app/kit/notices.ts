import { computed, ref, watch } from 'vue'
import { now } from './clock'
import { device, type Notice } from './device'
import { askOutside, mask } from './messages'
import { opening, topPage } from './pages'
import { openApp } from './runtime'

// Notices of the app. The phone keeps them outside the app: on its home screen and on the desk they wait
// until they are tapped, even while the app is closed.

/** How many seconds a notice shows above all pages. */
const BANNER = 5
/** As many as a phone keeps of one app. */
const kept = 50

const fresh = ref<number>()
let bannerTimer: ReturnType<typeof setTimeout> | undefined
let bannerEnd = 0

export const waitingNotices = computed(() => device.notices.filter((notice) => !notice.tapped))
/** The newest notice, for its seconds. */
export const newest = computed(() => waitingNotices.value.find((notice) => notice.id === fresh.value))
/** It shows above all pages. The home screen lists it anyway. */
export const banner = computed(() => (device.app_open ? newest.value : undefined))

/** The notice itself stays on the home screen. */
export const hideBanner = () => (fresh.value = undefined)

interface Raised {
  title: string
  content: string
  payload?: string
  seconds?: number
}

/** Shows a notice, unless the user has switched the app's notices off. */
export function raiseNotice({ title, content, payload = '', seconds = BANNER }: Raised) {
  if (!device.notifications) return
  const id = (device.notices[0]?.id ?? 0) + 1
  device.notices = [{ id, title, content, payload, at: now() }, ...device.notices].slice(0, kept)
  device.badge++

  const end = Date.now() + seconds * 1000
  // A call stays in view, whatever else comes meanwhile.
  if (newest.value && end < bannerEnd) return
  bannerEnd = end
  // On the home screen it is listed already. A call rings on there, and in the app once that is opened.
  fresh.value = device.app_open || seconds > BANNER ? id : undefined
  clearTimeout(bannerTimer)
  bannerTimer = setTimeout(hideBanner, seconds * 1000)
}

/** Takes back the notices whose payload tells of something that is over. */
export function dropNotices(isOver: (payload: string) => boolean) {
  const left = device.notices.filter(({ payload, tapped }) => tapped || !isOver(payload))
  const dropped = device.notices.length - left.length
  if (!dropped) return
  device.notices = left
  device.badge = Math.max(0, device.badge - dropped)
}

export function clearNotices() {
  device.notices = []
  device.badge = 0
}

/** The user taps a notice, in the phone or on the desk. */
export function tapNotice(notice: Notice) {
  notice.tapped = true
}

/** Brings the app to the front for each tapped notice, then hands its payload over. */
export function onNoticeTap(hook: (payload: string) => void) {
  const tapped = computed(() => device.notices.find((notice) => notice.tapped))
  watch(
    () => tapped.value?.id,
    (id) => id && openApp(),
    { immediate: true },
  )
  // An app that the tap has started shows its own first page before it gets the payload. A page whose user has to wait
  // may close itself then, and must find itself on top.
  watch(
    () => (topPage() && !opening.value && !mask.value ? tapped.value : undefined),
    (notice) => {
      if (!notice) return
      device.notices = device.notices.filter(({ id }) => id !== notice.id)
      device.badge = Math.max(0, device.badge - 1)
      setTimeout(() => hook(notice.payload))
    },
    { immediate: true, flush: 'post' },
  )
}

/** The system's own settings of the app's notices. */
export async function openNoticeSettings() {
  const { notifications } = device
  device.notifications = await askOutside({
    app: '系统设置',
    title: `Wenlo交友的通知已${notifications ? '开启' : '关闭'}`,
    choices: [
      { text: notifications ? '关闭通知' : '开启通知', value: !notifications },
      { text: '返回', value: notifications },
    ],
  })
}

import { until } from '@vueuse/core'
import { device } from './device'
import { isFramed, phoneName } from './phone'
import { opening, openPage, pages, pressBackKey } from './pages'
import { showToast } from './messages'

let running = true

/** The back key may be pressed again while the phone is busy. */
const IN_WAIT = isFramed ? 1 : 3
/** So many of the entries in wait come from taps. */
const TAPPED = isFramed ? 1 : 10

/** Ends the app with all its pages; the phone shows its home screen. */
export function quitApp() {
  running = false
  device.app_open = false
  opening.value = ''
  pages.splice(0)
  // Whoever leaves on purpose needn't press the key for each entry that lies in wait.
  if (!isFramed) history.go(1 - history.state)
}

/** A browser tab turns with the phone; only an installed app may keep it from doing so. */
export const lockPortrait = () => screen.orientation?.lock?.('portrait-primary').catch(() => false)

export const restartApp = () => location.reload()

/** A tap on the app's icon: an app in the background comes back, an ended one starts anew. */
export function openApp() {
  if (running) device.app_open = true
  else restartApp()
}

/** What the desk can do to a phone, beyond changing its device record. */
export type DeskCommand = { open: string } | { back: true } | { restart: true }

export function pressBack(leaveApp = quitApp) {
  if (device.app_open) pressBackKey(leaveApp)
}

async function open(address: string) {
  // An app that is just starting shows its own first pages before.
  await until(opening).toBe('', { flush: 'post' })
  openPage(address).then(
    () => {
      running = true
      device.app_open = true
    },
    (error: Error) => showToast(error.message),
  )
}

/** The browser's back button is the phone's back key: numbered entries of the history lie in wait for it. */
export function awaitBackKey() {
  let last = Number(history.state)
  do history.pushState(++last, '')
  while (last < IN_WAIT)
}

/**
 * The back button of Firefox and Safari passes over entries on which nobody has tapped yet, and would leave the app:
 * taps add others above their own.
 */
function keepTappedEntries() {
  if (Number(history.state) < IN_WAIT + TAPPED) history.pushState(Number(history.state) + 1, '')
}

export function listenToPhone() {
  device.app_open = true
  awaitBackKey()
  window.addEventListener('click', keepTappedEntries, true)
  window.addEventListener('popstate', () => {
    // No back key, but a link that was opened in this window: the app starts with it, as in any other.
    if (location.hash) return restartApp()
    if (!device.app_open) return
    awaitBackKey()
    pressBack()
  })

  new BroadcastChannel(`wenlo/${phoneName}`).onmessage = ({ data }: MessageEvent<DeskCommand>) => {
    if ('restart' in data) restartApp()
    else if ('back' in data) pressBack()
    else void open(data.open)
  }
}

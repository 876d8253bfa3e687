import { computed, ref } from 'vue'
import { device } from './device'
import { isFramed } from './phone'

// A real phone tells of its home key and its lock by hiding the document. On a computer that only means another window
// or tab, and each phone on the desk has a home key of its own there.

const { userAgent, maxTouchPoints } = navigator
/** An iPad calls itself a Mac. */
const onRealPhone = /Mobi|Android/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1)

const hidden = ref(false)
/** The phone's album may hide the app, which the user has not left. */
let choosing = false

/** False while the app is in the background. */
export const inFront = computed(() => device.app_open && !hidden.value)

/** Tells that a field is about to open the album. */
export function choosesFile(field: HTMLInputElement) {
  choosing = true
  const chosen = () => (choosing = false)
  field.addEventListener('change', chosen, { once: true })
  // Older browsers don't tell when nothing was chosen. Whoever touches the app has left the album.
  window.addEventListener('pointerdown', chosen, { once: true, capture: true })
}

if (onRealPhone && !isFramed)
  document.addEventListener('visibilitychange', () => {
    hidden.value = document.hidden && !choosing
    if (!document.hidden) choosing = false
  })

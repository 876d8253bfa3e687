import { ref } from 'vue'

// The time that the servers have. A phone's own clock may be set wrong, and the desk moves the one of the server on.

/** In milliseconds. An answer names whole seconds, and clocks that differ by so little need not be set. */
const SLACK = 3000

/** How far the servers' clock is ahead of the phone's. What shows the time is drawn anew when it changes. */
const ahead = ref(0)

/** Whether a server has answered since the app was started. Until then only the phone's own clock tells the time. */
export const isTimeKnown = ref(false)

/**
 * Unix seconds, as all records keep them. Durations are measured by `Date.now()`, which doesn't jump when a server
 * tells another time.
 */
export const now = () => Math.floor((Date.now() + ahead.value) / 1000)

export const today = () => new Date(now() * 1000)

/** Takes the time from the `date` of an answer, which the server gave at some moment since it was `asked`. */
export function learnTime(date: string | null, asked: number) {
  isTimeKnown.value = true
  const told = Date.parse(date ?? '')
  const agrees = (ahead: number) => told > asked + ahead - SLACK && told < Date.now() + ahead + SLACK
  if (!told || agrees(ahead.value)) return
  ahead.value = agrees(0) ? 0 : told - Date.now()
}

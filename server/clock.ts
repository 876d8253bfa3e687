// The one clock of the server. The desk and the tests move it on, so nothing else may ask for the time.

/** Seconds before UTC. */
const CHINA = 8 * 3600

let ahead = 0
let stoppedAt: number | undefined

/** Unix seconds by the clock of the machine, which no desk moves on. They tell how long the server was off. */
export const machineTime = () => Math.floor(stoppedAt ?? Date.now() / 1000)

/** Unix seconds, as all records keep them. */
export const now = () => machineTime() + ahead

/** When the day began that a moment belongs to, by the clocks of the users. */
export const startOfDay = (at: number) => at - ((at + CHINA) % 86_400)

/** When the week began, on a Monday. The first day of all was a Thursday. */
export const startOfWeek = (at: number) => at - ((at + CHINA + 3 * 86_400) % (7 * 86_400))

export function startOfMonth(at: number) {
  const date = new Date((at + CHINA) * 1000)
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth()) / 1000 - CHINA
}

/** The date of a moment: "2026-05-01". */
export const dateOf = (at: number) => timeOf(at).slice(0, 10)

/** The same with the time: "2026-05-01 12:00:00". */
export const timeOf = (at: number) =>
  new Date((at + CHINA) * 1000).toISOString().slice(0, 19).replace('T', ' ')

export function moveClock(seconds: number) {
  ahead += seconds
}

/** Stops the clock at a moment, so that a test moves it by itself. A later one is as if the server had been off. */
export function stopClock(at: number) {
  stoppedAt = at
  ahead = 0
}

// The one clock of the server. The desk and the tests move it on, so nothing else may ask for the time.

let ahead = 0
let stoppedAt: number | undefined

/** Unix seconds, as all records keep them. */
export function now() {
  return Math.floor(stoppedAt ?? Date.now() / 1000) + ahead
}

export function moveClock(seconds: number) {
  ahead += seconds
}

/** Stops the clock at a moment, so that a test moves it by itself. */
export function stopClock(at: number) {
  stoppedAt = at
  ahead = 0
}

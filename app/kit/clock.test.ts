import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { learnTime, now } from './clock'

const start = Date.parse('2026-05-01T12:00:00Z')
const day = 86_400

beforeEach(() => void vi.useFakeTimers({ now: start }))
afterEach(() => void vi.useRealTimers())

/** An answer that takes `way` seconds, and names a time so many seconds after the phone's when it was asked. */
function answer(ahead: number, way = 0) {
  const asked = Date.now()
  vi.advanceTimersByTime(way * 1000)
  learnTime(new Date(asked + ahead * 1000).toUTCString(), asked)
  return now() - Math.floor(Date.now() / 1000)
}

test.each([
  ['a second is no difference', [[1, 0]], 0],
  ['the clock of the server has moved on', [[day, 0]], day],
  [
    'the phone is slow by a day, and a little less later on',
    [
      [day, 0],
      [day - 2, 0],
    ],
    day,
  ],
  [
    'the phone was set right',
    [
      [day, 0],
      [0, 0],
    ],
    0,
  ],
  ['an answer that came late tells nothing new', [[0, 3600]], 0],
  [
    'nor does it take back what is known',
    [
      [day, 0],
      [day, 3600],
    ],
    day,
  ],
])('%s', (_, answers, ahead) => {
  expect(answers.map(([told, way]) => answer(told!, way)).at(-1)).toBe(ahead)
})

test('an answer without a date leaves the clock alone', () => {
  const before = now()
  learnTime(null, start)
  expect(now()).toBe(before)
})

import { expect, it } from 'vitest'
import { remainTime, secondsToHms, secondToTime, timestampDifference } from './durations'

it.each([
  [0, '00:00', '00:00', ''],
  [60, '01:00', '01:00', '1分'],
  [75, '01:15', '01:15', '1分15秒'],
  [3600, '01:00:00', '1:00:00', '1时'],
  [3725, '01:02:05', '1:02:05', '1时2分5秒'],
  [36000, '10:00:00', '10:00:00', '10时'],
])('tells %i seconds', (seconds, running, inVideo, done) => {
  expect(secondsToHms(seconds)).toBe(running)
  expect(secondToTime(seconds + 0.9)).toBe(inVideo)
  expect(timestampDifference(1000, 1000 + seconds)).toBe(done)
})

it.each([
  [999, '0天0时0分0秒'],
  [90_061_999, '1天1时1分1秒'],
])('tells that %i milliseconds remain', (ms, text) => {
  expect(remainTime(ms)).toBe(text)
})

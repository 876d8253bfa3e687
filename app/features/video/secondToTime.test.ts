import { expect, it } from 'vitest'
import { secondToTime } from './secondToTime'

it.each([
  [0, '00:00'],
  [59.9, '00:59'],
  [75, '01:15'],
  [3600, '1:00:00'],
  [3725, '1:02:05'],
])('%d seconds are %s', (seconds, text) => expect(secondToTime(seconds)).toBe(text))

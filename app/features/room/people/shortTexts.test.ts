import { expect, it } from 'vitest'
import { brushMoney, liveTime } from './shortTexts'

it.each([
  [-3, '0s'],
  [45.9, '45s'],
  [60, '60s'],
  [61, '1m'],
  [3600, '60m'],
  [3601, '1h'],
  [86_401, '1d'],
  [NaN, ''],
])('tells an age of %s seconds as "%s"', (seconds, text) =>
  expect(liveTime(1e12, 1e12 + seconds * 1000)).toBe(text),
)

it.each([
  [9999.9, '9999'],
  [10_000, '1w+'],
  [99_999, '9w+'],
  [123_456_789, '12345w+'],
])('shortens %s star coins to "%s"', (amount, text) => expect(brushMoney(amount)).toBe(text))

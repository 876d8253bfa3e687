import { expect, test } from 'vitest'
import { costOf, missingFor } from './money'

test.each([
  [0.1, 3, 0.3],
  [0.333, 1, 0.34],
  ['12.50', '2', 25],
  [13.14, 10000, 131400],
  [5, '', 0],
])('%s for each of %s cost %s', (price, number, cost) => {
  expect(costOf(price, number)).toBe(cost)
})

test.each([
  [30, 25.5, 4.5],
  [30, 40, 0],
  [0.3, '0.1', 0.2],
  [1000000.3, 1000000.2, 0.1],
])('%s is more than %s by %s', (cost, balance, missing) => {
  expect(missingFor(cost, balance)).toBe(missing)
})

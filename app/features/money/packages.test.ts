import { expect, test } from 'vitest'
import { packageFor } from './packages'

test.each([
  [0, 0],
  [10, 1],
  [35, 2],
  [49.5, 2],
  [199.99, 4],
  [200, 4],
  [250, 5],
])('%s missing star coins choose tile %s', (difference, tile) => {
  expect(packageFor(difference)).toBe(tile)
})

import { expect, it } from 'vitest'
import { showsInFeed, showsInWorks } from './visibility'

const viewer = { waste_id: 1, cares: [3] }
const post = (is_all: number, waste_id = 2, cares: number[] = []) => ({ is_all, waste_id, user: { cares } })

/** Which visibility codes show: the square's sub-tab, then a stranger's posts, then those of somebody followed. */
it.each([
  [undefined, [1, 3, 6], [1, 4, 6]],
  [0, [1, 3, 6], [1, 4, 6]],
  [1, [1, 3, 5], [1, 4, 5]],
  [2, [1, 3, 5], [1, 4, 5]],
])('picks posts for the feed of sub-tab %s', (type, strangers, followed) => {
  const codes = [0, 1, 2, 3, 4, 5, 6, 7, 8]
  expect(codes.filter((code) => showsInFeed(post(code), viewer, type))).toEqual(strangers)
  expect(codes.filter((code) => showsInFeed(post(code, 3), viewer, type))).toEqual(followed)
  // Among an author's works, 6 always shows.
  const works = codes.filter((code) => showsInWorks(post(code), viewer, type))
  expect(works).toEqual([...new Set([...strangers, 6])].sort())
})

it('counts it as a relation when only the author follows', () => {
  expect([3, 4].filter((code) => showsInWorks(post(code, 2, [1]), viewer))).toEqual([4])
})

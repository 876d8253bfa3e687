import { desc, gt } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { pageOf } from './queries'
import { users } from './tables/users'
import { createWorld } from './world'

it('cuts a filtered query into pages', () => {
  const { db, person } = createWorld()
  for (const waste_id of [1, 2, 3, 4, 5, 6]) person({ waste_id })
  const newest = (page: number) =>
    pageOf(
      db,
      db
        .select({ waste_id: users.waste_id })
        .from(users)
        .where(gt(users.waste_id, 1))
        .orderBy(desc(users.id)),
      { page, pagesize: 2 },
    )
  expect(newest(1)).toEqual({
    total: 5,
    per_page: 2,
    current_page: 1,
    last_page: 3,
    data: [{ waste_id: 6 }, { waste_id: 5 }],
  })
  expect(newest(3).data).toEqual([{ waste_id: 2 }])
  expect(newest(4).data).toEqual([])
})

import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { letters } from '../tables/letters'
import { createWorld } from '../world'

test('a paper note reaches five strangers of the kind chosen, a few times a day', async () => {
  const world = createWorld()
  const men = Array.from({ length: 7 }, () => world.person({ gender: 2 }).id)
  world.person({ gender: 1 })
  world.person({ gender: 2, young_type: 1 })
  const { call } = world.as(world.person())
  const note = { type: 2 as const, paper: '今天过得怎么样？' }
  await call('letter/sendpaper', { ...note, purchase_id: 'a' })
  await call('letter/sendpaper', { ...note, purchase_id: 'a' })
  const sent = world.db.select().from(letters).where(eq(letters.paper, note.paper)).all()
  expect(sent).toHaveLength(5)
  expect(men).toEqual(expect.arrayContaining(sent.map(({ accept_id }) => accept_id!)))
  expect((await call('user/review', {})).data!.userinfo.today_send_paper_number).toBe(4)
  for (let i = 0; i < 4; i++) await call('letter/sendpaper', note)
  expect((await call('letter/sendpaper', note)).msg).toBe('今日次数已用完!')
  world.wait(86_400)
  expect((await call('letter/sendpaper', note)).code).toBe(1)
})

import { expect, it } from 'vitest'
import { blocks } from '../tables/blocks'
import { createWorld } from '../world'

it('matches with somebody else who can be talked to', async () => {
  const { db, person, as } = createWorld()
  const mei = person()
  const match = async () => {
    const { data } = await as(mei).call('matching/playmate', { card_category_id: 2, need_gender: 0 })
    return data!.data.map(({ waste_id }) => waste_id)
  }
  const [refused, refusing] = [person(), person()]
  for (const [user, blocked] of [
    [mei, refused],
    [refusing, mei],
  ])
    db.insert(blocks).values({ user_id: user!.id, blocked_id: blocked!.id, created_at: 0 }).run()
  person({ young_type: 1 })
  person({ closed_at: 1 })
  expect(await match()).toEqual([])

  const others = [person().waste_id, person().waste_id]
  expect((await match()).toSorted()).toEqual(others.toSorted())
})

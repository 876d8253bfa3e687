import { beforeEach, expect, test } from 'vitest'
import { transact } from '../database'
import { balanceOf, book } from '../rules/money/ledger'
import { blocks } from '../tables/blocks'
import type { User } from '../tables/users'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let mei: User
beforeEach(() => {
  world = createWorld()
  mei = world.person()
})

const album = JSON.stringify([{ image: 'pictures/my-cat.jpg', title: '', desc: '', tags: '' }])

test('the photo wall shows others with photos: the same ones all day, further ones with each refresh', async () => {
  const shown = Array.from({ length: 6 }, () => world.person({ atlas: album }).waste_id)
  world.person()
  const blocker = world.person({ atlas: album })
  world.db.insert(blocks).values({ user_id: blocker.id, blocked_id: mei.id, created_at: 0 }).run()
  await world.as(mei).call('ucenter/atlas', { atlas: [{ image: 'http://localhost/oss/pictures/camp.jpg' }] })
  const { call } = world.as(mei)
  const people = async (path: 'ucenter/atlasindex' | 'ucenter/atlasrefresh') => {
    const { code, data } = await call(path, { pagesize: 2 })
    return code === 1 ? data.data.map(({ waste_id }) => waste_id) : code
  }
  const first = await people('ucenter/atlasindex')
  expect(await people('ucenter/atlasindex')).toEqual(first)
  const second = await people('ucenter/atlasrefresh')
  expect(new Set([first, second].flat())).toHaveLength(4)
  expect(await people('ucenter/atlasrefresh')).toBe(2)
  expect(shown).toEqual(expect.arrayContaining([first, second].flat()))
  expect((await call('user/review', {})).data!.userinfo.today_refreash_atlas).toBe(1)
  world.wait(86_400)
  expect(await people('ucenter/atlasrefresh')).toHaveLength(2)
})

test('a bought refresh costs 2 once, and lasts until it has brought somebody new', async () => {
  const known = world.person({ atlas: album, gender: 2 })
  transact(world.db, (work) => book(work, { to: mei, cents: 500, reason: 'desk', memo: '' }))
  const { call } = world.as(mei)
  const refresh = async (filter: { gender?: 0 | 1 } = {}) => {
    const { code, data } = await call('ucenter/atlasrefresh', { pagesize: 2, ...filter })
    return code === 1 ? data.data.map(({ waste_id }) => waste_id) : code
  }
  expect(await refresh()).toEqual([known.waste_id])
  expect((await world.as(world.person()).call('ucenter/goonrefresh', {})).code).toBe(2)
  await call('ucenter/goonrefresh', { purchase_id: 'a' })
  await call('ucenter/goonrefresh', { purchase_id: 'b' })
  expect(balanceOf(world.db, mei)).toBe(300)
  // A name that the phone has given to something else.
  expect((await call('ucenter/atlasrefresh', { purchase_id: 'a' })).code).toBe(0)
  expect(await refresh({ gender: 0 })).toEqual([])
  expect(await refresh({ gender: 1 })).toEqual([known.waste_id])

  const [next, last] = [world.person({ atlas: album }), world.person({ atlas: album })]
  expect(await refresh()).toEqual([next.waste_id, last.waste_id])
  expect(await refresh()).toEqual([known.waste_id, next.waste_id])
  world.person({ atlas: album })
  expect(await refresh()).toBe(2)
})

test('whoever was shown today comes last, also when only some were asked for in between', async () => {
  const people = [1, 2, 1, 2, 1, 2].map((gender) => world.person({ atlas: album, gender }))
  const { call } = world.as(mei)
  transact(world.db, (work) => book(work, { to: mei, cents: 200, reason: 'desk', memo: '' }))
  const men = await call('ucenter/atlasrefresh', { gender: 1, pagesize: 3 })
  await call('ucenter/goonrefresh', {})
  const all = await call('ucenter/atlasrefresh', { pagesize: 4 })
  const genders = [men, all].map(({ data }) =>
    data!.data.map(({ waste_id }) => people.find((person) => person.waste_id === waste_id)!.gender),
  )
  expect(genders).toEqual([
    [2, 2, 2],
    [1, 1, 1, 2],
  ])
})

import { expect, it } from 'vitest'
import { transact } from '../database'
import { block } from '../rules/people/blocks'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function createFriends() {
  const world = createWorld()
  const [mei, lin, bo] = ['小美', '小林', '阿波'].map((nickname) => world.person({ nickname })) as [
    User,
    User,
    User,
  ]
  const name = async (user: User, parent_id: string | number) =>
    (await world.as(user).call('zuser/settoplevel', { parent_id: String(parent_id) })).code
  const referrer = async (user: User) => (await world.as(user).call('zuser/toplevel', {})).data
  return { ...world, mei, lin, bo, name, referrer }
}

it('takes one referrer, once, and no circle', async () => {
  const { mei, lin, bo, name, referrer } = createFriends()
  expect(await referrer(mei)).toBe('')
  for (const wrong of ['', '你好', '1e5', 99, mei.waste_id]) expect(await name(mei, wrong)).toBe(0)
  expect(await name(mei, ` ${lin.waste_id} `)).toBe(1)
  // The phone asks again when an answer was lost.
  expect(await name(mei, lin.waste_id)).toBe(1)
  expect(await name(mei, bo.waste_id)).toBe(0)
  expect(await referrer(mei)).toMatchObject({ waste_id: lin.waste_id })

  expect(await name(lin, bo.waste_id)).toBe(1)
  for (const below of [lin, mei]) expect(await name(bo, below.waste_id)).toBe(0)
  expect(await referrer(bo)).toBe('')
})

it('lets nobody name somebody who has blocked them', async () => {
  const { db, mei, lin, name, referrer } = createFriends()
  transact(db, (work) => block(work, lin, mei))
  expect(await name(mei, lin.waste_id)).toBe(0)
  expect(await referrer(mei)).toBe('')
})

it('shows where the referrer lives, unless they hide it', async () => {
  const { person, mei, lin, name, referrer } = createFriends()
  const home = { province_name: '浙江省', city_name: '杭州市', area_name: '西湖区' }
  const shy = person({ ...home, sets: { is_hide_area: 1 } })
  await name(mei, shy.waste_id)
  await name(lin, person(home).waste_id)
  expect(await referrer(mei)).toMatchObject({ province: '', city: '', area: '' })
  expect(await referrer(lin)).toMatchObject({ province: '浙江省', city: '杭州市', area: '西湖区' })
})

it('lists whom a user has brought, and searches among them only', async () => {
  const { as, person, mei, lin, bo, name } = createFriends()
  person({ nickname: '小安' })
  for (const user of [mei, bo]) await name(user, lin.waste_id)
  const found = async (keywords: string) => {
    const { data } = await as(lin).call('ucenter/myrecommend', { keywords })
    return data!.data.map(({ nickname }) => nickname)
  }
  expect(await found('')).toEqual([bo.nickname, mei.nickname])
  expect(await found('小')).toEqual([mei.nickname])
  expect(await found(String(bo.waste_id))).toEqual([bo.nickname])
})

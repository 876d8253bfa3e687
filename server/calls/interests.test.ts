import { expect, it } from 'vitest'
import { transact } from '../database'
import { seedInterests } from '../seed/interests'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function createChoosers() {
  const world = createWorld()
  transact(world.db, seedInterests)
  const mei = world.person({ interest_arr: JSON.stringify([{ id: 9001, title: '旧爱好' }]) })
  const lin = world.person()
  const list = async (user: User) => (await world.as(user).call('ucenter/interestlist', {})).data!
  const add = (title: string, pid = 8) => world.as(mei).call('ucenter/addinterest', { pid, title })
  const save = (...ids: number[]) =>
    world.as(mei).call('ucenter/adduserinterest', { interest: ids.map((id) => ({ id, title: '<b>' })) })
  const chosen = async () =>
    JSON.parse((await world.as(mei).call('user/review', {})).data!.userinfo.interest_arr) as unknown
  return { ...world, mei, lin, list, add, save, chosen }
}

it('saves the interests in their order, with the titles of the list', async () => {
  const { save, chosen } = createChoosers()
  expect(await save(13, 9001, 1, 13)).toMatchObject({ code: 1 })
  const known = [
    { id: 13, title: '篮球' },
    { id: 9001, title: '旧爱好' },
    { id: 1, title: '旅行' },
  ]
  expect(await chosen()).toEqual(known)
  for (const wrong of [[], [1, 9002]]) expect(await save(...wrong)).toMatchObject({ code: 0 })
  expect(await chosen()).toEqual(known)
})

it('offers what users add to everybody, once, and their own to each user for good', async () => {
  const { lin, mei, list, add, save, wait } = createChoosers()
  await add('赶海')
  await add('赶海')
  await add('旅行')
  const outside = async (user: User) => (await list(user)).at(-1)!.childs
  const added = (await outside(lin)).filter(({ title }) => title === '赶海')
  expect(added).toHaveLength(1)
  expect((await outside(lin)).filter(({ title }) => title === '旅行')).toHaveLength(1)

  await save(added[0]!.id)
  for (let number = 0; number < 100; number++) {
    wait(60)
    await add(`新${number}`)
  }
  expect(await outside(lin)).not.toContainEqual(added[0])
  expect(await outside(mei)).toContainEqual(added[0])
})

it.each(['', ' ', '八个字的兴趣名称', '😀😀😀😀'])('adds no interest "%s"', async (title) => {
  expect(await createChoosers().add(title)).toMatchObject({ code: 0, msg: '兴趣名称填写不正确!' })
})

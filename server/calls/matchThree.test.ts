import { beforeEach, expect, it } from 'vitest'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let mei: ReturnType<typeof world.as>

beforeEach(async () => {
  world = createWorld()
  const user = world.person({ nickname: '小美' })
  await world.desk.call('coins', { waste_id: user.waste_id, amount: 3 })
  mei = world.as(user)
})

const play = (score: number, use_time = 60) => mei.call('games/xxlgameover', { score, use_time })
const buyTime = (number: number, purchase_id = '') =>
  mei.call('games/xxlbuytime', { price: 0, number, purchase_id })
const balance = async () => (await mei.call('ucenter/account', {})).data!.account_money

it('keeps the best score of everybody, whoever had it first above', async () => {
  await play(200)
  world.wait(60)
  const bo = world.as(world.person({ nickname: '阿波' }))
  for (const score of [200, 90]) await bo.call('games/xxlgameover', { score, use_time: 60 })
  await world.as(world.person()).call('games/xxlgameover', { score: 0, use_time: 60 })

  expect(await bo.call('games/xxlhistory', {})).toMatchObject({ data: 200 })
  const { data } = await bo.call('games/xxlranklist', { pagesize: 15 })
  expect(data!.data.map(({ puser, score }) => [puser.nickname, score])).toEqual([
    ['小美', 200],
    ['阿波', 200],
  ])
})

it.each([
  ['a score that its time cannot hold', 1201, 60],
  ['a score that a short game cannot hold', 201, 10],
  ['time that was not bought', 300, 90],
  ['no time', 0, 0],
  ['less than no points', -1, 60],
])('refuses %s', async (_, score, use_time) => {
  expect(await play(score, use_time)).toMatchObject({ code: 0 })
  expect(await mei.call('games/xxlhistory', {})).toMatchObject({ data: 0 })
})

it('sells time at its own price, once for each purchase, which can be played once', async () => {
  expect(await buyTime(2, 'a')).toMatchObject({ code: 1, msg: '购买成功!' })
  await buyTime(2, 'a')
  expect(await balance()).toBe(1)
  expect(await buyTime(2, 'b')).toMatchObject({ code: 2 })
  expect(await buyTime(-1)).toMatchObject({ code: 0 })
  expect(await balance()).toBe(1)

  expect(await play(400, 120)).toMatchObject({ code: 1 })
  expect(await play(400, 120)).toMatchObject({ code: 0 })
})

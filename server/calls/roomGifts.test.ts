import { expect, it } from 'vitest'
import { RoomGroup } from '#contract/roomRoles'
import { transact } from '../database'
import { dispatch } from '../rules/room/roomGifts'
import { seedGifts } from '../seed/gifts'
import { room_staff } from '../tables/rooms'
import type { User } from '../tables/users'
import { worldOfRooms } from '../worldOfRooms'

const room_id = 500

/** A room of 小波, whose service costs 20 star coins. 小美 has 100. */
async function room() {
  const { world, addRoom, enter, give: pay } = await worldOfRooms()
  const [mei, bo, lin] = [
    world.person({ nickname: '小美' }),
    world.person({ nickname: '小波' }),
    world.person(),
  ]
  transact(world.db, seedGifts)
  addRoom(room_id, bo)
  pay(mei, 10_000)

  const coins = async (user: User) => (await world.as(user).call('ucenter/account', {})).data!.account_money
  const give = (given = {}) =>
    world.as(mei).call('gift/roombrushgifts', {
      gift_id: 'lollipop',
      price: 0.01,
      number: '4',
      scene_id: room_id,
      ...given,
    })
  return { world, enter, mei, bo, lin, coins, give }
}

it('charges a gift to a room once, at its own price, and tells everybody there', async () => {
  const { world, enter, mei, lin, coins, give } = await room()
  const phone = await enter(room_id, lin)
  const purchase = { purchase_id: 'one' }
  const first = await give(purchase)
  expect(first).toMatchObject({ code: 1 })
  expect(await give(purchase)).toEqual({ ...first, repeat: true })
  expect(await give({ number: 47 })).toMatchObject({ code: 2 })
  expect(await coins(mei)).toBe(92)
  await phone.settled()
  expect(phone.heard('brush_gifts')).toMatchObject([
    { text: '小美刷礼物:棒棒糖X4,礼物IDlollipop', data: { giver_name: '小美', gift_number: 4 } },
  ])
  const { data } = await world.as(lin).call('soundroom/giftlist', { room_id })
  expect(data!.data).toEqual([expect.objectContaining({ waste_id: mei.waste_id, tmoney: 8 })])
})

it('pays those whom an order names, never more than it has cost', async () => {
  const { world, mei, bo, lin, coins, give } = await room()
  const named = (waste_id: number) => ({ waste_id, number: 2, unit_price: 9999 })
  const order = (people: User[], purchase_id: string) =>
    world.as(mei).call('soundroom/roomgiftorders', {
      purchase_id,
      gift_id: 'microphone',
      gift_number: 2,
      scene_id: room_id,
      executor: people.map(({ waste_id }) => named(waste_id)),
    })
  const first = await order([bo, mei], 'one')
  expect(await order([bo, mei], 'one')).toEqual({ ...first, repeat: true })
  expect([await coins(mei), await coins(bo)]).toEqual([80, 20])
  expect(await order([], 'two')).toMatchObject({ code: 0, msg: '请选择人员!' })
  expect(await coins(mei)).toBe(80)
  const { data } = await world.as(lin).call('soundroom/popularity', { room_id })
  // Two gifts for ten star coins pay for one service.
  expect(data).toContainEqual(expect.objectContaining({ waste_id: bo.waste_id, number: 1 }))

  const { data: waiting } = await give({ gift_id: 'microphone', number: 1, event: 1 })
  const send = (people = [bo, lin]) => {
    const workers = people.map(({ waste_id }) => ({ waste_id, number: 1, unit_price: 30 }))
    transact(world.db, (work) => dispatch(work, room_id, waiting!, workers))
  }
  expect(() => send([bo, mei])).toThrow('不能派单给下单的人')
  send()
  expect(send).toThrow('订单状态不正确!')
  expect([await coins(bo), await coins(lin)]).toEqual([25, 5])
})

it('orders of each whose service has a price, and of nobody for less than that', async () => {
  const { world, mei, bo, lin, coins } = await room()
  const staff = { room_num: room_id, user_id: lin.id, group_id: RoomGroup.manager, unit_price: 1500 }
  world.db.insert(room_staff).values(staff).run()
  const executor = [bo, lin].map(({ waste_id }) => ({ waste_id, number: 1, unit_price: 0 }))
  const order = (gift_id: string) =>
    world.as(mei).call('soundroom/roomgiftorders', { gift_id, gift_number: 1, scene_id: room_id, executor })
  expect(await order('microphone')).toMatchObject({
    code: 0,
    msg: '小波的服务要20星币，请换一份礼物或多送几份',
  })
  expect(await coins(mei)).toBe(100)
  expect(await order('coffee')).toMatchObject({ code: 1 })
  expect([await coins(mei), await coins(bo), await coins(lin)]).toEqual([65, 20, 15])
})

it('gives everybody a present of their own, whatever their service costs, and nothing to the giver', async () => {
  const { world, enter, mei, bo, lin, coins } = await room()
  const an = world.person()
  const phone = await enter(room_id, lin)
  const give = (people: User[]) =>
    world.as(mei).call('soundroom/roomgiftorders', {
      gift_id: 'lollipop',
      gift_number: 3,
      scene_id: room_id,
      executor: people.map(({ waste_id }) => ({ waste_id, number: 3, unit_price: 0 })),
    })
  expect(await give([mei])).toMatchObject({ code: 0, msg: '不能给自己送礼物' })
  expect(await coins(mei)).toBe(100)

  expect(await give([bo, lin, mei, an])).toMatchObject({ code: 1, msg: '礼物已送出' })
  expect([await coins(mei), await coins(bo), await coins(lin)]).toEqual([82, 0, 0])
  for (const guest of [bo, lin, an]) {
    const { data: gifts } = await world.as(guest).call('order/giftrecord', {})
    expect(gifts!.data).toMatchObject([{ number: 3, total_money: 6, puser: { waste_id: mei.waste_id } }])
    const { data: notices } = await world.as(guest).call('notice/mynotice', {})
    expect(notices!.data[0]).toMatchObject({ memo: '小美送给你棒棒糖X3' })
  }
  await phone.settled()
  expect(phone.heard('brush_gifts')).toMatchObject([{ data: { giver_name: '小美', gift_number: 9 } }])
})

it('lets whoever gives to all seats tap on as fast as the app does, and stops a flood', async () => {
  const { world, mei } = await room()
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10_000 })
  const guests = Array.from({ length: 8 }, () => world.person())
  const executor = guests.map(({ waste_id }) => ({ waste_id, number: 1, unit_price: 0 }))
  const gift = { gift_id: 'lollipop', gift_number: 1, scene_id: room_id, executor }
  const { call } = world.as(mei)
  const tap = async () => (await call('soundroom/roomgiftorders', gift)).msg
  const crowd = { ...gift, executor: [...executor, ...executor] }
  expect(await call('soundroom/roomgiftorders', crowd)).toMatchObject({ msg: '一次最多11个，请分几次' })
  for (let times = 0; times < 60; times++) expect(await tap()).toBe('礼物已送出')
  for (let times = 0; times < 3; times++) expect(await tap()).toBe('操作太频繁，请1秒后再试')
  for (let seconds = 0; seconds < 10; seconds++) {
    world.wait(1)
    for (let times = 0; times < 2; times++) expect(await tap()).toBe('礼物已送出')
  }
  // Those that can't be paid cost the server as much.
  world.wait(60)
  const poor = world.as(guests[0]!)
  const ask = async () => (await poor.call('soundroom/roomgiftorders', gift)).msg
  for (let times = 0; times < 60; times++) expect(await ask()).toBe('星币余额不足')
  expect(await ask()).toBe('操作太频繁，请1秒后再试')
})

it('dispatches no mere gift', async () => {
  const { world, bo, give } = await room()
  const { data: gift } = await give()
  const worker = { waste_id: bo.waste_id, number: 1, unit_price: 1 }
  expect(() => transact(world.db, (work) => dispatch(work, room_id, gift!, [worker]))).toThrow(
    '订单状态不正确!',
  )
})

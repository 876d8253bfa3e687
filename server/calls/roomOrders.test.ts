import { sql } from 'drizzle-orm'
import { readMigrationFiles } from 'drizzle-orm/migrator'
import { beforeEach, expect, it } from 'vitest'
import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { NoticeKind } from '#contract/notice'
import { RoomTemplate } from '#contract/rooms'
import { transact } from '../database'
import { seedGifts } from '../seed/gifts'
import { holds } from '../tables/ledger'
import type { User } from '../tables/users'
import { worldOfRooms } from '../worldOfRooms'

const room_num = 10001
const elsewhere = 10002
const anchored = 10003

/** Two rooms with an owner and a manager each, and 小美, who has 100 star coins. */
async function town() {
  const { world, addRoom, addStaff, enter, give } = await worldOfRooms()
  const names = ['小美', '房主', '管理员', '别处房主', '别处管理员']
  const [mei, owner, manager, otherOwner, otherManager] = names.map((nickname) =>
    world.person({ nickname }),
  ) as [User, User, User, User, User]
  transact(world.db, seedGifts)
  addRoom(room_num, owner)
  addStaff(room_num, manager)
  addRoom(elsewhere, otherOwner)
  addStaff(elsewhere, otherManager)
  give(mei, 10_000)
  return { world, addRoom, enter, mei, owner, manager, otherOwner, otherManager }
}

let here: Awaited<ReturnType<typeof town>>
beforeEach(async () => {
  here = await town()
})

const order = async (event = 1, number = 2, scene_id = room_num) => {
  const gift = { gift_id: 'microphone', number, event, scene_id }
  return (await here.world.as(here.mei).call('gift/roombrushgifts', gift)).data!
}
const coins = async (user: User) =>
  (await here.world.as(user).call('ucenter/account', {})).data!.account_money
const notices = async (user: User) =>
  (await here.world.as(user).call('notice/mynotice', {}))
    .data!.data.filter(({ classify }) => classify === NoticeKind.roomOrder)
    .map(({ memo }) => memo)
const given = async () =>
  (await here.world.as(here.mei).call('soundroom/giftlist', { room_id: room_num })).data!.data.map(
    ({ tmoney }) => tmoney,
  )
const nobility = async () =>
  (await here.world.as(here.mei).call('user/review', {})).data!.userinfo.chatroom_noble_score

const dispatchTo = (people: User[], gift_record_id: number): Sent<AppCalls['soundroom/createorder']> => ({
  gift_record_id,
  room_num,
  needer_id: here.mei.waste_id,
  executor: people.map(({ waste_id }) => ({ waste_id, number: 1, unit_price: 8 })),
})

it('dispatches an order once, to people of its own room, pays them and returns the rest', async () => {
  const { world, mei, owner, manager, otherOwner } = here
  const { call } = world.as(manager)
  const id = await order()
  const list = async (keyword = '') =>
    (await call('soundroom/orderlist', { room_id: room_num, keyword })).data!.data
  expect(await list('小美')).toMatchObject([
    { id, event: 1, is_dispatch: 0, number: 2, total_money: 20, gift: { price: 10 } },
  ])
  expect(await list('小明')).toEqual([])

  expect(await call('soundroom/createorder', dispatchTo([owner, otherOwner], id))).toMatchObject({ code: 0 })
  expect(await call('soundroom/createorder', dispatchTo([owner, manager], id))).toMatchObject({ code: 1 })
  expect(await call('soundroom/createorder', dispatchTo([owner], id))).toMatchObject({
    code: 0,
    msg: '订单状态不正确!',
  })
  expect([await coins(owner), await coins(manager), await coins(otherOwner)]).toEqual([8, 8, 0])
  expect(await coins(mei)).toBe(84)
  expect(await notices(mei)).toEqual([
    '语音室点单已接，剩余4星币已退回。',
    '管理员在语音室接了你的单，共8星币。',
    '房主在语音室接了你的单，共8星币。',
  ])
  expect([await given(), await nobility()]).toEqual([[16], 16])
  expect(await list()).toMatchObject([{ id, is_dispatch: 1, total_money: 20 }])
  const { data } = await call('soundroom/roomorderdetail', { record_id: id, scene: 0, scene_id: room_num })
  expect(JSON.parse(data!.executor)).toHaveLength(2)
})

it('returns what nobody has dispatched within a day, of which staff elsewhere was told', async () => {
  const { world, mei, owner, manager, otherOwner, enter } = here
  await enter(room_num, manager)
  const id = await order()
  expect(await notices(owner)).toEqual(['小美在语音室“晚安”点了单，请在24小时内派单，过时星币会退回给用户。'])
  expect([await notices(manager), await notices(otherOwner)]).toEqual([[], []])
  // Nobody rises by money that may come back.
  expect([await given(), await nobility()]).toEqual([[], 0])

  world.wait(86_399)
  expect(await coins(mei)).toBe(80)
  world.wait(1)
  expect(await coins(mei)).toBe(100)
  expect(await notices(mei)).toEqual(['你在语音室点的单24小时内没有人接，20星币已退回。'])
  expect([await given(), await nobility()]).toEqual([[], 0])

  const { call } = world.as(owner)
  expect(await call('soundroom/createorder', dispatchTo([owner], id))).toMatchObject({ code: 0 })
  world.wait(86_400)
  expect([await coins(mei), await coins(owner)]).toEqual([100, 0])
})

it('keeps what was given to an anchor, whose room has no seats to serve from', async () => {
  const { world, mei, owner, addRoom } = here
  addRoom(anchored, owner, RoomTemplate.solo)
  const id = await order(1, 2, anchored)
  world.wait(86_400)
  const asked = { ...dispatchTo([owner], id), room_num: anchored }
  expect(await world.as(owner).call('soundroom/createorder', asked)).toMatchObject({ code: 1 })
  expect([await coins(mei), await coins(owner)]).toEqual([80, 8])
})

it('holds the money of orders from before that still wait', async () => {
  const { world, owner, addRoom } = here
  const { db } = world
  addRoom(anchored, owner, RoomTemplate.solo)
  const [waiting, dispatched] = [await order(), await order()]
  for (const [event, room] of [
    [0, room_num],
    [1, anchored],
  ] as const)
    await order(event, 1, room)
  await world.as(owner).call('soundroom/createorder', dispatchTo([owner], dispatched))
  db.delete(holds).run()
  const steps = readMigrationFiles({ migrationsFolder: 'server/tables/migrations' }).flatMap(({ sql }) => sql)
  db.run(sql.raw(steps.find((step) => step.includes('INTO `holds`'))!))
  expect(db.select().from(holds).all()).toMatchObject([{ subject: `${waiting}`, left: 2000 }])
})

it('lets nobody run a room who has no role there', async () => {
  const { world, mei, manager, otherOwner } = here
  const { waste_id } = manager
  const id = await order()
  const asked: { [Path in keyof AppCalls]?: Sent<AppCalls[Path]> } = {
    'soundroom/orderlist': { room_id: room_num },
    'soundroom/roomorderdetail': { record_id: id, scene: 0, scene_id: room_num },
    'soundroom/roomworking': { scene_id: room_num },
    'soundroom/createorder': dispatchTo([manager], id),
    'soundroom/changeprice': { room_num, waste_id, unit_price: 1 },
    'soundroom/cancelrole': { room_num, waste_id },
    'soundroom/useroombj': { room_num, room_bj: [] },
  }
  for (const user of [mei, otherOwner])
    for (const [path, fields] of Object.entries(asked))
      expect(await world.as(user).call(path as 'soundroom/cancelrole', fields as never), path).toMatchObject({
        code: 0,
        msg: '用户权限不足!',
      })
})

it('prices and dismisses the staff of the own room, but never its owner', async () => {
  const { world, owner, manager, otherManager } = here
  const { call } = world.as(manager)
  const staff = async () => (await world.as(owner).call('soundroom/roomworking', { scene_id: room_num })).data
  for (const { waste_id } of [owner, otherManager])
    expect(await call('soundroom/cancelrole', { room_num, waste_id })).toMatchObject({ code: 0 })
  expect(
    await call('soundroom/changeprice', { room_num, waste_id: otherManager.waste_id, unit_price: 1 }),
  ).toMatchObject({ code: 0 })

  const { waste_id } = manager
  await call('soundroom/changeprice', { room_num, waste_id, unit_price: 12.5 })
  expect(await staff()).toMatchObject([
    { waste_id: owner.waste_id, unit_price: 20 },
    { waste_id, unit_price: 12.5 },
  ])
  await world.as(owner).call('soundroom/cancelrole', { room_num, waste_id })
  expect(await staff()).toHaveLength(1)
  expect(await call('soundroom/roomworking', { scene_id: room_num })).toMatchObject({ code: 0 })
})

it('takes backgrounds only from the own bucket', async () => {
  const { call } = here.world.as(here.owner)
  const use = (url: string) =>
    call('soundroom/useroombj', { room_num, room_bj: [{ type: 'image', url, toppic: url, isUse: 1 }] })
  const shown = async () =>
    JSON.parse((await call('soundroom/getroominfo', { room_id: room_num })).data!.room_bj) as {
      url: string
    }[]
  expect(await use('avatar/1.jpg')).toMatchObject({ code: 1 })
  for (const url of [
    'https://elsewhere.example/oss/a.jpg',
    '//elsewhere.example/a.jpg',
    '/assets/play/user-bj_Jc.jpg',
  ])
    expect(await use(url), url).toMatchObject({ code: 0 })
  expect(await shown()).toMatchObject([{ url: 'avatar/1.jpg' }])
})

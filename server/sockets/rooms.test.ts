import { expect, it, vi } from 'vitest'
import type { RoomFrame, RoomFrameSent, RoomSeats } from '#contract/roomFrames'
import { RoomGroup } from '#contract/roomRoles'
import { HOST_SEAT, RoomTemplate } from '#contract/rooms'
import { transact } from '../database'
import { balanceOf, book } from '../rules/ledger'
import { room_categories, room_staff, rooms } from '../tables/rooms'
import type { User } from '../tables/users'
import { createWorld } from '../world'
import { roomSocket } from './roomSocket'
import { listenOn } from './testLines'

const room_num = 500

/** A room with its owner, and how people enter it. An open microphone costs 60 star coins a minute. */
async function room(template_id: number = RoomTemplate.base) {
  const world = createWorld()
  const { db } = world
  const { open } = await listenOn<RoomFrame>(roomSocket(db))
  const { id } = db
    .insert(room_categories)
    .values({ title: '聊天', image: '', template_id })
    .returning()
    .get()
  db.insert(rooms).values({ room_num, category_id: id, title: '晚安', pic: '', use_wheat_money: 6000 }).run()
  const owner = world.person({ nickname: '房主' })
  const money = { use_wheat_money: 6000, unit_price: 2000 }
  db.insert(room_staff)
    .values({ room_num, user_id: owner.id, group_id: RoomGroup.owner, ...money })
    .run()

  async function enter(user: User, after = 0) {
    const { token, call } = world.as(user)
    const { line, frames, settled } = await open({
      type: 'enterroom',
      roomid: `${room_num}`,
      after: `${after}`,
      token,
    })
    return {
      user,
      call,
      line,
      frames,
      settled,
      async send(frame: RoomFrameSent) {
        line.send(JSON.stringify(frame))
        await settled()
      },
      /** Who sits where, as this phone shows it. */
      seats() {
        const { get_wheat_data, get_manager_wheat_data } = frames.findLast(
          (frame) => 'get_wheat_data' in frame,
        ) as RoomSeats
        const seats = get_wheat_data.flatMap(({ isUse, name }, place) => (isUse ? [[place, name]] : []))
        return [...seats, ...(get_manager_wheat_data.isUse ? [[HOST_SEAT, get_manager_wheat_data.name]] : [])]
      },
      heard: (code: RoomFrame['code']) => frames.filter((frame) => frame.code === code),
    }
  }
  const enterAs = (nickname: string) => enter(world.person({ nickname }))
  const give = (user: User, cents: number) =>
    transact(db, (work) => book(work, { to: user, cents, reason: 'desk', memo: '' }))
  return { world, owner: await enter(owner), enter, enterAs, give }
}

it('seats one of two who want the same place, and shows a newcomer who sits where', async () => {
  const { enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  await Promise.all([mei, bo].map(({ send }) => send({ code: 'user_wheat', use_wheat: 3 })))
  expect(mei.seats()).toEqual(bo.seats())
  expect(mei.seats()).toHaveLength(1)
  expect([...mei.heard('refused'), ...bo.heard('refused')]).toHaveLength(1)

  const lin = await enterAs('小林')
  await lin.settled()
  expect(lin.seats()).toEqual(mei.seats())
})

it('lets only staff take others off their seats and put them out', async () => {
  const { owner, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  const { waste_id } = mei.user
  await bo.send({ code: 'down_wheat', waste_id })
  await bo.send({ code: 'kick_out_room', waste_id })
  await bo.send({ code: 'manage_wheat' })
  expect(bo.heard('refused')).toHaveLength(3)
  expect(bo.seats()).toEqual([[0, '小美']])

  await owner.send({ code: 'down_wheat', waste_id })
  await bo.settled()
  expect(bo.seats()).toEqual([])
  await owner.send({ code: 'kick_out_room', waste_id })
  await vi.waitFor(() => expect(mei.line.readyState).toBe(mei.line.CLOSED))
  await bo.settled()
  expect(bo.heard('comment')).toMatchObject([
    { text: '房主:小美被管理强制下麦!' },
    { text: '房主:小美被管理踢出房间!' },
  ])
})

it('charges a microphone by the second until its phone is gone, and frees the seat', async () => {
  const { world, enterAs, give } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const speak = () => mei.call('voice/startaudio', { scene: 1, room_num, sound_room_wheat: 0 })
  expect(await speak()).toMatchObject({ code: 0, msg: '请先上麦!' })
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  expect(await speak()).toMatchObject({ code: 2 })

  give(mei.user, 10_000)
  expect(await speak()).toEqual(await speak())
  world.wait(10)
  await bo.settled()
  expect(bo.seats()).toEqual([[0, '小美']])
  mei.line.terminate()
  await vi.waitFor(() => {
    world.wait(1)
    expect(bo.seats()).toEqual([])
  })
  const paid = 10_000 - balanceOf(world.db, mei.user)
  expect(paid).toBeGreaterThanOrEqual(1000)
  world.wait(60)
  expect(10_000 - balanceOf(world.db, mei.user)).toBe(paid)
})

it('brings a phone that was out of reach what it has missed', async () => {
  const { enter, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const say = (text: string) => bo.call('soundroom/addcomment', { room_num, text })
  await mei.send({ code: 'user_wheat', use_wheat: 2 })
  await say('一')
  await mei.settled()
  const { id } = mei.heard('comment')[0] as Extract<RoomFrame, { code: 'comment' }>
  mei.line.terminate()
  await say('二')

  const back = await enter(mei.user, id)
  await back.settled()
  expect(back.heard('enterroom')).toMatchObject([{ text: '', lines: [{ text: '阿波:二' }] }])
  expect(back.seats()).toEqual([[2, '小美']])
  expect(bo.heard('enterroom')).toHaveLength(1)
})

import { expect, it, vi } from 'vitest'
import { balanceOf } from '../rules/ledger'
import type { User } from '../tables/users'
import { worldOfRooms } from './testRooms'

const room_num = 500

/** A room with its owner. */
async function room() {
  const { world, addRoom, enter, give } = await worldOfRooms()
  const owner = world.person({ nickname: '房主' })
  addRoom(room_num, owner)
  return {
    world,
    give,
    owner: await enter(room_num, owner),
    enter: (user: User, after?: number) => enter(room_num, user, after),
    enterAs: (nickname: string) => enter(room_num, world.person({ nickname })),
  }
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
  const { id } = mei.heard('comment')[0]!
  mei.line.terminate()
  await say('二')

  const back = await enter(mei.user, id)
  await back.settled()
  expect(back.heard('enterroom')).toMatchObject([{ text: '', lines: [{ text: '阿波:二' }] }])
  expect(back.seats()).toEqual([[2, '小美']])
  expect(bo.heard('enterroom')).toHaveLength(1)
})

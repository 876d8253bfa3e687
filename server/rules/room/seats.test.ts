import { expect, it, vi } from 'vitest'
import { RoomGroup } from '#contract/roomRoles'
import { HOST_SEAT, RoomTemplate, SONG_SEATS } from '#contract/rooms'
import { worldOfRooms } from '../../worldOfRooms'
import { balanceOf } from '../money/ledger'
import { isSpeaking } from './microphones'

const room_num = 500

/** Somebody in a chat room, where a minute costs 60 star coins, and managers pay 5. */
async function speaker(group_id?: number) {
  const { world, addRoom, addStaff, enter, listen, give } = await worldOfRooms()
  addRoom(room_num, world.person(), RoomTemplate.chat)
  const user = world.person({ nickname: '小美' })
  if (group_id) addStaff(room_num, user, group_id)
  const phone = await enter(room_num, user)
  await listen(room_num, user)
  return {
    ...phone,
    world,
    earn: (cents: number) => give(user, cents),
    balance: () => balanceOf(world.db, user),
    sit: (use_wheat: number) => phone.send({ code: 'user_wheat', use_wheat }),
    speak: () => phone.call('voice/startaudio', { scene: 1, room_num, sound_room_wheat: 0 }),
    allowed: async () => (await phone.call('soundroom/allowtime', { room_num })).data,
  }
}

it.each([
  ['a guest', undefined, 2],
  ['an operator', RoomGroup.operator, 60],
  ['a manager', RoomGroup.manager, 5],
])('gives %s a seat who can pay for a minute', async (_, group_id, price) => {
  const { earn, sit, heard, seats, allowed } = await speaker(group_id)
  earn(price * 100 - 1)
  await sit(0)
  expect(heard('refused')).toMatchObject([{ msg: `用户余额不足,语音通话${price}星币/分钟!` }])
  earn(1)
  await sit(0)
  expect(seats()).toEqual([[0, '小美']])
  expect(await allowed()).toBe(60)
})

it("gives the host's seat in place of another one, to staff who can pay for a minute", async () => {
  const { earn, sit, send, heard, seats, speak } = await speaker(RoomGroup.manager)
  await send({ code: 'manage_wheat' })
  expect(heard('refused')).toMatchObject([{ msg: '用户余额不足,语音通话5星币/分钟!' }])
  earn(500)
  await sit(0)
  await send({ code: 'manage_wheat' })
  expect(seats()).toEqual([[HOST_SEAT, '小美']])
  expect((await speak()).data).toMatchObject({ wheat_num: HOST_SEAT })
  await sit(1)
  expect(seats()).toEqual([[1, '小美']])
})

it('charges by the second, also after a change of seats', async () => {
  const { world, earn, sit, speak, call, balance } = await speaker()
  earn(1000)
  await sit(1)
  const { data } = await speak()
  world.wait(4)
  await sit(4)
  world.wait(3)
  const end = () => call('voice/endaudio', { event: 0, scene: 1, voice_id: data!.id })
  await Promise.all([end(), end()])
  world.wait(60)
  expect(1000 - balance()).toBe(24)
})

it('takes whoever has used up the star coins off the seat, and leaves them in the room', async () => {
  const { world, earn, sit, speak, allowed, balance, seats, settled, call } = await speaker()
  earn(1900)
  await sit(0)
  await speak()
  world.wait(100)
  earn(100)
  expect(await allowed()).toBe(600)
  world.wait(499)
  await settled()
  expect(seats()).toEqual([[0, '小美']])
  world.wait(30)
  await settled()
  expect([seats(), balance(), await allowed()]).toEqual([[], 0, 0])
  expect(await call('soundroom/addcomment', { room_num, text: '还在' })).toMatchObject({ code: 1 })
})

it.each([
  ['song', '歌手', SONG_SEATS.singer, true],
  ['song', '嘉宾', SONG_SEATS.guest, true],
  ['song', '听众', 4, false],
  ['podcast', '听众', 4, false],
] as const)('in a %s room hears whoever may speak there: %s', async (kind, nickname, use_wheat, heard) => {
  const { world, addRoom, enter } = await worldOfRooms()
  addRoom(room_num, world.person(), RoomTemplate[kind])
  const mei = await enter(room_num, world.person({ nickname }))
  const speaks = () => isSpeaking(world.db, room_num, mei.user)
  await mei.send({ code: 'user_wheat', use_wheat })
  await mei.send({ code: 'user_open_wheat' })
  expect(speaks()).toBe(heard)
  // Nobody is told of a microphone that isn't there.
  expect(mei.heard('user_open_wheat')).toHaveLength(heard ? 1 : 0)

  await mei.send({ code: 'user_wheat', use_wheat: 1 })
  expect(mei.seats()).toEqual([[1, nickname]])
  expect(speaks()).toBe(false)
})

it('closes a free microphone with its phone, though another one of the user stays', async () => {
  const { world, addRoom, enter } = await worldOfRooms()
  addRoom(room_num, world.person(), RoomTemplate.song)
  const singer = world.person()
  const [first, second] = [await enter(room_num, singer), await enter(room_num, singer)]
  await first.send({ code: 'user_wheat', use_wheat: SONG_SEATS.singer })
  await first.send({ code: 'user_open_wheat' })
  first.line.terminate()
  await vi.waitFor(() => expect(second.heard('user_close_wheat')).toHaveLength(1))
  expect(isSpeaking(world.db, room_num, singer)).toBe(false)
})

it('closes a free microphone from which nothing comes, and says so once', async () => {
  const { world, addRoom, enter } = await worldOfRooms()
  const owner = world.person()
  addRoom(room_num, owner, RoomTemplate.song)
  const host = await enter(room_num, owner)
  await host.send({ code: 'manage_wheat' })
  await host.send({ code: 'user_wheat', use_wheat: SONG_SEATS.singer })
  await host.send({ code: 'user_open_wheat' })
  for (const [seconds, speaks] of [
    [1, true],
    [17, true],
    [1, false],
  ] as const) {
    world.wait(seconds)
    expect(isSpeaking(world.db, room_num, owner)).toBe(speaks)
  }
  await host.settled()
  expect(host.heard('refused')).toMatchObject([{ msg: '语音未接通，麦克风已关闭！' }])
})

it('hears a host who also sits among the listeners, until the microphone is closed', async () => {
  const { world, addRoom, enter } = await worldOfRooms()
  const owner = world.person({ nickname: '房主' })
  addRoom(room_num, owner, RoomTemplate.song)
  const host = await enter(room_num, owner)
  const speaks = () => isSpeaking(world.db, room_num, owner)
  await host.send({ code: 'manage_wheat' })
  await host.send({ code: 'user_open_wheat' })
  for (const use_wheat of [SONG_SEATS.singer, 0]) {
    await host.send({ code: 'user_wheat', use_wheat })
    expect(host.seats()).toEqual([
      [use_wheat, '房主'],
      [HOST_SEAT, '房主'],
    ])
    expect(speaks()).toBe(true)
  }
  await host.send({ code: 'user_wheat', use_wheat: SONG_SEATS.singer })
  await host.send({ code: 'user_close_wheat' })
  expect(speaks()).toBe(false)
})

it('silences a manager who is dismissed where only staff speaks', async () => {
  const { world, addRoom, addStaff, enter } = await worldOfRooms()
  const [owner, manager] = [world.person(), world.person()]
  addRoom(room_num, owner, RoomTemplate.solo)
  addStaff(room_num, manager)
  const anchor = await enter(room_num, owner)
  for (const phone of [anchor, await enter(room_num, manager)]) await phone.send({ code: 'user_open_wheat' })
  const speaking = () => [owner, manager].map((user) => isSpeaking(world.db, room_num, user))
  expect(speaking()).toEqual([true, true])
  await anchor.call('soundroom/cancelrole', { room_num, waste_id: manager.waste_id })
  expect(speaking()).toEqual([true, false])
})

import { once } from 'node:events'
import { expect, it, onTestFinished, vi } from 'vitest'
import { WebSocket } from 'ws'
import { RoomGroup } from '#contract/roomRoles'
import { HOST_SEAT } from '#contract/rooms'
import { moveClock } from '../clock'
import { transact } from '../database'
import { countOf } from '../queries'
import { closeAccount } from '../rules/account/closing'
import { encipher } from '../rules/account/passwords'
import { balanceOf } from '../rules/money/ledger'
import { isSpeaking } from '../rules/room/microphones'
import { openRooms, presentIn } from '../rules/room/presence'
import { missSitters } from '../rules/room/roomPeople'
import { seedGifts } from '../seed/gifts'
import { room_seats } from '../tables/rooms'
import type { User } from '../tables/users'
import { type RoomPhone, type Visit, worldOfRooms } from '../worldOfRooms'

const room_num = 500

/** A room with its owner. */
async function room() {
  const { world, addRoom, addStaff, enter, listen, network, give } = await worldOfRooms()
  const owner = world.person({ nickname: '房主' })
  addRoom(room_num, owner)
  return {
    world,
    addStaff,
    give,
    network,
    listen: (user: User) => listen(room_num, user),
    /** Lets somebody who has so many cents speak from the first seat. */
    async speak({ user, send, call }: RoomPhone, cents: number) {
      give(user, cents)
      const ears = await listen(room_num, user)
      await send({ code: 'user_wheat', use_wheat: 0 })
      await call('voice/startaudio', { scene: 1, room_num, sound_room_wheat: 0 })
      return ears
    },
    owner: await enter(room_num, owner),
    enter: (user: User, visit?: Visit) => enter(room_num, user, visit),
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

it('takes two taps on a seat for one', async () => {
  const { owner } = await room()
  for (const frame of [{ code: 'user_wheat', use_wheat: 3 } as const, { code: 'manage_wheat' } as const])
    for (const _ of [1, 2]) await owner.send(frame)
  expect(owner.heard('refused')).toEqual([])
  expect(owner.heard('user_wheat')).toHaveLength(1)
  expect(owner.heard('manage_wheat')).toHaveLength(1)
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

it("gives guests neither the host's seat nor a microphone that others pay for", async () => {
  const { world, enterAs } = await room()
  const mei = await enterAs('小美')
  for (const use_wheat of [HOST_SEAT, 8]) await mei.send({ code: 'user_wheat', use_wheat })
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  await mei.send({ code: 'user_open_wheat' })
  expect(mei.heard('refused').map(({ msg }) => msg)).toEqual(['麦位不存在', '麦位不存在', '请先付费开麦'])
  expect(mei.seats()).toEqual([[0, '小美']])
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(false)
})

it('keeps two rooms apart', async () => {
  const { world, addRoom, enter, give } = await worldOfRooms()
  const [mei, bo, owner] = ['小美', '阿波', '房主'].map((nickname) => world.person({ nickname }))
  for (const number of [room_num, room_num + 1]) addRoom(number, owner!)
  const [hers, his] = [await enter(room_num, mei!), await enter(room_num + 1, bo!)]
  for (const { send } of [hers, his]) await send({ code: 'user_wheat', use_wheat: 0 })
  expect([hers.seats(), his.seats()]).toEqual([[[0, '小美']], [[0, '阿波']]])

  const ban = { room_id: room_num, waste_id: bo!.waste_id }
  for (const path of ['soundroom/speak', 'soundroom/debar'] as const)
    await world.as(owner!).call(path, { ...ban, type: 0 })
  const say = (number: number) => his.call('soundroom/addcomment', { room_num: number, text: '你好' })
  expect([(await say(room_num)).code, (await say(room_num + 1)).code]).toEqual([0, 1])
  await his.send({ code: 'user_wheat', use_wheat: 1 })
  expect([hers.seats(), his.seats()]).toEqual([[[0, '小美']], [[1, '阿波']]])
  expect(his.heard('user_change_wheat')[0]!.get_wheat_data[1]!.allowSpeak).toBe(true)
  expect(hers.heard('comment').map(({ text }) => text)).toEqual(['房主:阿波被管理禁止发言!'])

  give(bo!, 100_000)
  await his.call('voice/startaudio', { scene: 1, room_num: room_num + 1, sound_room_wheat: 1 })
  const heard = [room_num, room_num + 1].map((number) => isSpeaking(world.db, number, bo!))
  expect(heard).toEqual([false, true])
})

it('puts out for good whom staff bans, and nobody whom a guest bans', async () => {
  const { world, owner, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const { waste_id } = mei.user
  const ban = ({ call }: RoomPhone, waste_id: number) =>
    call('soundroom/debar', { room_id: room_num, waste_id })
  for (const target of [waste_id, world.person().waste_id])
    expect(await ban(bo, target)).toMatchObject({ code: 0, msg: '用户权限不足!' })
  await bo.send({ code: 'kick_out_room', waste_id })
  // She has no seat that she could be taken off.
  expect(bo.heard('refused')).toHaveLength(1)
  await mei.send({ code: 'user_wheat', use_wheat: 0 })

  expect((await ban(owner, waste_id)).code).toBe(1)
  await vi.waitFor(() => expect(mei.line.readyState).toBe(mei.line.CLOSED))
  await bo.settled()
  expect(bo.seats()).toEqual([])
  expect(bo.heard('debar_room')).toMatchObject([{ waste_id, data: { room_num } }])
  // To speak is one thing, to enter another.
  await owner.call('soundroom/speak', { room_id: room_num, type: 1, waste_id })
  expect((await mei.call('soundroom/addcomment', { room_num, text: '喂' })).msg).toBe('你已被禁止进入该房间')
})

it('hears nobody whom staff has silenced, until they may speak again', async () => {
  const { world, owner, enterAs, speak } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const allow = (staff: RoomPhone, type: 0 | 1, { waste_id } = mei.user) =>
    staff.call('soundroom/speak', { room_id: room_num, type, waste_id })
  const open = () => mei.call('voice/startaudio', { scene: 1, room_num, sound_room_wheat: 0 })
  const say = () => mei.call('soundroom/addcomment', { room_num, text: '大家好' })
  await speak(mei, 100_000)
  expect((await allow(bo, 0)).code).toBe(0)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(true)

  await allow(owner, 0)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(false)
  for (const { code, msg } of [await open(), await say()])
    expect({ code, msg }).toEqual({ code: 0, msg: '你已被禁止发言' })
  const left = balanceOf(world.db, mei.user)
  world.wait(60)
  expect(balanceOf(world.db, mei.user)).toBe(left)

  expect((await allow(mei, 1)).code).toBe(0)
  await allow(owner, 0, bo.user)
  for (const _ of [1, 2]) await allow(owner, 1)
  expect(bo.heard('comment').filter(({ text }) => text.includes('允许发言'))).toHaveLength(1)
  for (const { code } of [await open(), await say()]) expect(code).toBe(1)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(true)
  expect((await bo.call('soundroom/addcomment', { room_num, text: '我呢' })).msg).toBe('你已被禁止发言')
})

it('charges a microphone by the second until its phone is gone, and frees the seat', async () => {
  const { world, enterAs, give, listen } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  await listen(mei.user)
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
  const writers = await Promise.all(Array.from({ length: 6 }, (_, place) => enterAs(`听众${place}`)))
  const say = (count: number) =>
    writers[count % 6]!.call('soundroom/addcomment', { room_num, text: `第${count}句` })
  await mei.send({ code: 'user_wheat', use_wheat: 2 })
  const { last_comment } = mei.heard('enterroom')[0]!
  mei.line.terminate()
  for (let count = 0; count < 120; count++) await say(count)

  const back = await enter(mei.user, { after: last_comment })
  await back.settled()
  const [entry] = back.heard('enterroom')
  expect(entry).toMatchObject({ text: '' })
  expect(entry!.comments.at(-1)).toMatchObject({ text: '听众5:第119句' })
  expect(back.seats()).toEqual([[2, '小美']])
  expect(bo.heard('join_room').filter(({ data }) => data.info.nickname === '小美')).toEqual([])
})

it('frees the seats of those who stay away after a restart, at the latest when somebody enters', async () => {
  const { world, addRoom, enter } = await worldOfRooms()
  const { db } = world
  const sitters = Array.from({ length: 60 }, () => world.person({ nickname: '小美' }))
  for (const [place, sitter] of sitters.entries()) {
    const room_num = place + 1
    addRoom(room_num, sitter)
    db.insert(room_seats).values({ room_num, place: 0, user_id: sitter.id }).run()
  }
  transact(db, missSitters)
  world.wait(5)
  expect((await enter(60, world.person())).seats()).toEqual([[0, '小美']])
  world.wait(1)
  expect(countOf(db, room_seats)).toBe(10)
  expect((await enter(60, world.person())).seats()).toEqual([])
  // Late, but still before the turn of that room.
  const back = await enter(59, sitters[58]!)
  world.wait(1)
  await back.settled()
  expect(back.line.readyState).toBe(WebSocket.OPEN)
  expect(countOf(db, room_seats)).toBe(1)
})

it('bills no time in which the server was stopped', async () => {
  const { world, enterAs, speak } = await room()
  const mei = await enterAs('小美')
  await speak(mei, 100_000)
  world.wait(10)
  // A server that has just started knows nobody.
  openRooms(world.db).clear()
  moveClock(600)
  world.wait(0)
  expect(balanceOf(world.db, mei.user)).toBe(99_000)
})

it('bills no time that the clock was moved on by, or for which the machine has slept', async () => {
  const { world, enterAs, speak } = await room()
  const mei = await enterAs('小美')
  await speak(mei, 100_000)
  world.wait(10)
  moveClock(86_400)
  world.wait(0)
  world.wait(10)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(true)
  await mei.send({ code: 'user_leave_wheat' })
  expect(balanceOf(world.db, mei.user)).toBe(98_000)
})

it('puts somebody out who is in youth mode from now on, and lets them in no more', async () => {
  const { world, owner, enter, enterAs, speak } = await room()
  transact(world.db, seedGifts)
  const mei = await enterAs('小美')
  await speak(mei, 100_000)
  world.wait(10)
  // This phone knows of it, and goes on as before.
  await mei.call('zuser/setyoung', { value: encipher('1234') })
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  world.wait(600)
  expect(balanceOf(world.db, mei.user)).toBe(99_000)
  expect(owner.seats()).toEqual([])
  await expect(enter(mei.user)).rejects.toThrow('401')
  const speaking = { scene: 1, room_num, sound_room_wheat: 0 }
  expect(await mei.call('voice/startaudio', speaking)).toMatchObject({ code: 0 })
  const gift = { gift_id: 'lollipop', number: 1, scene_id: room_num }
  expect((await mei.call('gift/roombrushgifts', gift)).msg).toContain('青少年模式')
})

it('bills each microphone once, however short, and closes none for an older one', async () => {
  const { world, enterAs, give } = await room()
  const mei = await enterAs('小美')
  give(mei.user, 100_000)
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  const speak = async () =>
    (await mei.call('voice/startaudio', { scene: 1, room_num, sound_room_wheat: 0 })).data!.id
  const end = (voice_id: number) => mei.call('voice/endaudio', { event: 0, scene: 1, voice_id })
  const first = await speak()
  await end(first)
  const second = await speak()
  await end(first)
  expect(await speak()).toBe(second)
  expect(balanceOf(world.db, mei.user)).toBe(99_900)
})

it('keeps one seat for a user with two phones until both have left', async () => {
  const { enter, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const second = await enter(mei.user)
  await mei.send({ code: 'user_wheat', use_wheat: 1 })
  await second.send({ code: 'user_wheat', use_wheat: 4 })
  await mei.send({ code: 'leave_room' })
  mei.line.close()
  await once(mei.line, 'close')
  await bo.settled()
  expect(bo.seats()).toEqual([[4, '小美']])
  await second.send({ code: 'leave_room' })
  await bo.settled()
  expect(bo.seats()).toEqual([])
})

it('closes the microphone of a phone that is gone, though another one of the user stays', async () => {
  const { world, enter, enterAs, speak } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const second = await enter(mei.user)
  await speak(mei, 100_000)
  // The other one only listens.
  second.line.terminate()
  await bo.settled()
  expect(bo.heard('user_close_wheat')).toEqual([])
  await enter(mei.user)
  mei.line.terminate()
  await vi.waitFor(() => expect(bo.heard('user_close_wheat')).toHaveLength(1))
  const left = balanceOf(world.db, mei.user)
  world.wait(60)
  expect(balanceOf(world.db, mei.user)).toBe(left)
})

it('tells whoever has used up the money that nobody hears them any longer', async () => {
  const { world, enterAs, speak } = await room()
  const mei = await enterAs('小美')
  await speak(mei, 6000)
  world.wait(61)
  await mei.settled()
  expect(mei.heard('refused')).toMatchObject([{ msg: '余额不足，麦克风已关闭！' }])
})

it('lets nobody take a seat who is being put out', async () => {
  const { owner, enter, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  const second = await enter(mei.user)
  await owner.send({ code: 'kick_out_room', waste_id: mei.user.waste_id })
  for (const { line } of [mei, second]) line.send(JSON.stringify({ code: 'user_wheat', use_wheat: 0 }))
  await Promise.all([mei, second].map(({ line }) => line.readyState === line.CLOSED || once(line, 'close')))
  await bo.settled()
  expect(bo.seats()).toEqual([])
})

it('frees the seat of an account that is closed', async () => {
  const { world, enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  await mei.send({ code: 'user_wheat', use_wheat: 0 })
  transact(world.db, (work) => closeAccount(work, mei.user))
  await bo.settled()
  expect(bo.seats()).toEqual([])
  expect(bo.heard('leave_room')).toHaveLength(1)
})

it.each([
  ['the owner', 'a manager', true],
  ['the owner', 'a guest', true],
  ['a manager', 'the owner', false],
  ['a manager', 'another manager', true],
  ['a manager', 'a guest', true],
  ['an operator', 'a guest', false],
  ['a guest', 'another guest', false],
])('has %s keep order over %s: %s', async (by, over, may) => {
  const { addStaff, owner, enterAs } = await room()
  async function person(role: string) {
    if (role === 'the owner') return owner
    const entered = await enterAs(role)
    if (role.includes('manager')) addStaff(room_num, entered.user)
    if (role.includes('operator')) addStaff(room_num, entered.user, RoomGroup.operator)
    return entered
  }
  const [one, other] = [await person(by), await person(over)]
  const { waste_id } = other.user
  const about = { room_id: room_num, waste_id }
  await other.send({ code: 'user_wheat', use_wheat: 0 })
  const silenced = await one.call('soundroom/speak', { ...about, type: 0 })
  await one.send({ code: 'down_wheat', waste_id })
  await one.send({ code: 'kick_out_room', waste_id })
  const banned = await one.call('soundroom/debar', about)
  expect([silenced.code, banned.code]).toEqual(may ? [1, 1] : [0, 0])
  expect(one.heard('refused')).toHaveLength(may ? 0 : 2)
  expect(one.seats()).toHaveLength(may ? 0 : 1)
})

it('tells those who are there only of whoever comes and goes', async () => {
  const { owner, enterAs } = await room()
  const mei = await enterAs('小美')
  await mei.settled()
  expect(mei.heard('enterroom')[0]!.data.map(({ info }) => info.nickname)).toEqual(['房主', '小美'])
  await mei.send({ code: 'leave_room' })
  await owner.settled()
  expect(owner.heard('join_room')).toMatchObject([
    { text: '小美进入房间', data: { info: { nickname: '小美' } } },
  ])
  expect(owner.heard('leave_room')).toMatchObject([{ waste_id: mei.user.waste_id }])
  expect(owner.heard('enterroom')).toHaveLength(1)
})

it('frees the seat of a phone that leaves after it has lost its line', async () => {
  const { world, enter, enterAs } = await room()
  const [bo, mei] = [await enterAs('阿波'), world.person()]
  const lost = await enter(mei, { page: 'a' })
  // The server can't know yet that nobody is there any more.
  lost.line.pause()
  const back = await enter(mei, { page: 'a', after: 0 })
  await back.send({ code: 'user_wheat', use_wheat: 2 })
  await back.send({ code: 'leave_room' })
  await bo.settled()
  expect(bo.heard('leave_room')).toHaveLength(1)
  expect(bo.seats()).toEqual([])
})

it('lets only those hear a room who are in it', async () => {
  const { world, owner, enter, listen } = await room()
  const mei = world.person({ nickname: '小美' })
  const closed = (line: WebSocket) => vi.waitFor(() => expect(line.readyState).toBe(WebSocket.CLOSED))

  await expect(listen(mei)).rejects.toThrow('401')
  const [first, second] = [await enter(mei), await enter(mei)]
  const heard = await listen(mei)
  await first.send({ code: 'leave_room' })
  first.line.close()
  await second.settled()
  expect(heard.readyState).toBe(WebSocket.OPEN)
  await second.send({ code: 'leave_room' })
  await closed(second.line)
  await closed(heard)
  await expect(listen(mei)).rejects.toThrow('401')
  await expect(enter(mei, { after: 'x' })).rejects.toThrow('401')

  const back = await enter(mei)
  const again = await listen(mei)
  await owner.send({ code: 'kick_out_room', waste_id: mei.waste_id })
  await closed(back.line)
  await closed(again)
  await expect(listen(mei)).rejects.toThrow('401')
  await owner.call('soundroom/debar', { room_id: room_num, waste_id: mei.waste_id })
  await expect(enter(mei)).rejects.toThrow('401')
})

it.each([
  ['bills no time in which a phone was out of reach', false, 99_000],
  ['bills whoever is heard while the page has no line', true, 98_400],
])('%s', async (_, isHeard, left) => {
  const { world, enterAs, speak, network } = await room()
  const mei = await enterAs('小美')
  await speak(mei, 100_000)
  world.wait(10)
  network.carriesSound = isHeard
  mei.line.terminate()
  await vi.waitFor(() => expect(presentIn(world.db, room_num).get(mei.user.id)?.gone_at).toBeDefined())
  world.wait(6)
  expect(balanceOf(world.db, mei.user)).toBe(left)
})

it('bills no time without sound, and closes a microphone that nobody hears', async () => {
  const { world, enterAs, speak, network } = await room()
  const mei = await enterAs('小美')
  const pass = (seconds: number) => Array.from({ length: seconds }, () => world.wait(1))
  network.carriesSound = false
  await speak(mei, 100_000)
  pass(5)
  network.carriesSound = true
  pass(10)
  network.carriesSound = false
  pass(15)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(true)
  pass(3)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(false)
  await mei.settled()
  expect(mei.heard('refused')).toMatchObject([{ msg: '语音未接通，麦克风已关闭！' }])
  // Each of eight seconds has cost a star coin: the server looks once a second, and misses nobody before two.
  expect(balanceOf(world.db, mei.user)).toBe(99_200)
})

it('bills nobody here for what they say in another room, on another phone', async () => {
  const { world, addRoom, enter, listen, give } = await worldOfRooms()
  const mei = world.person()
  give(mei, 10_000)
  const phones = []
  for (const here of [1, 2]) {
    addRoom(here, world.person())
    phones.push(await enter(here, mei))
  }
  await listen(2, mei)
  await phones[0]!.send({ code: 'user_wheat', use_wheat: 0 })
  await phones[0]!.call('voice/startaudio', { scene: 1, room_num: 1, sound_room_wheat: 0 })
  for (let second = 0; second < 18; second++) world.wait(1)
  expect(isSpeaking(world.db, 1, mei)).toBe(false)
  // A second is the least that an open microphone costs.
  expect(balanceOf(world.db, mei)).toBe(9900)
})

it.each([
  ['alone', false],
  ['while another one of the user stays', true],
])('bills no time in which a phone was gone without a word, %s', async (_, hasOther) => {
  vi.useFakeTimers({ toFake: ['setInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { world, owner, enter, enterAs, speak, network } = await room()
  const mei = await enterAs('小美')
  const other = hasOther ? await enter(mei.user) : owner
  const ears = await speak(mei, 100_000)
  async function pass(seconds: number) {
    for (let second = 0; second < seconds; second++) {
      world.wait(1)
      vi.advanceTimersByTime(1000)
      await other.settled()
    }
  }
  await pass(10)
  for (const line of [mei.line, ears]) {
    line.ping()
    await once(line, 'pong')
    line.pause()
  }
  network.carriesSound = false
  await pass(40)
  expect(isSpeaking(world.db, room_num, mei.user)).toBe(false)
  // Whoever is missed has sent nothing for two seconds.
  expect(balanceOf(world.db, mei.user)).toBe(99_100)
})

it('closes the microphone of a page that its user has loaded anew', async () => {
  const { world, enter, enterAs, speak } = await room()
  const mei = await enterAs('小美')
  const ears = await speak(mei, 100_000)
  world.wait(10)
  for (const line of [ears, mei.line]) line.terminate()
  await vi.waitFor(() => expect(presentIn(world.db, room_num).get(mei.user.id)?.gone_at).toBeDefined())
  world.wait(3)
  const anew = await enter(mei.user)
  expect(anew.seats()).toEqual([[0, '小美']])
  world.wait(60)
  expect(balanceOf(world.db, mei.user)).toBe(99_000)
})

it('bears somebody who never rests', async () => {
  const { enterAs } = await room()
  const [mei, bo] = [await enterAs('小美'), await enterAs('阿波')]
  for (let count = 0; count < 40; count++)
    mei.line.send(JSON.stringify({ code: 'user_wheat', use_wheat: count % 8 }))
  await mei.settled()
  await bo.settled()
  expect(bo.heard('user_change_wheat').length).toBeLessThan(30)
  expect(mei.heard('refused').at(-1)!.msg).toContain('操作太频繁')
  expect(mei.seats()).toEqual(bo.seats())
  expect(await mei.call('soundroom/addcomment', { room_num, text: '刷屏' })).toMatchObject({ code: 0 })
})

it('shows everybody at once what staff changes', async () => {
  const { addStaff, owner, enter, enterAs } = await room()
  const [manager, mei] = [await enterAs('管理员'), await enterAs('小美')]
  const { waste_id } = manager.user
  addStaff(room_num, manager.user)
  await manager.send({ code: 'user_wheat', use_wheat: 2 })

  await owner.call('soundroom/changeprice', { room_num, waste_id, unit_price: 12.5 })
  const background = { type: 'image', url: 'avatar/1.jpg', toppic: 'avatar/1.jpg', isUse: 1 } as const
  await owner.call('soundroom/useroombj', { room_num, room_bj: [background] })
  await owner.call('soundroom/cancelrole', { room_num, waste_id })
  await Promise.all([manager, mei].map(({ settled }) => settled()))

  const heard = mei.heard('room_changed')
  expect(heard.map(({ get_wheat_data }) => get_wheat_data[2]!.unit_price)).toEqual([12.5, 12.5, 0])
  expect(heard.map(({ room }) => room.room_bj.includes('avatar/1.jpg'))).toEqual([false, true, true])
  expect(heard.map(({ role }) => role)).toEqual([{}, {}, {}])
  expect(manager.heard('room_changed').map(({ role }) => role.unit_price)).toEqual([12.5, 12.5, undefined])
  // Who was out of reach learns it on the way back.
  const back = await enter(owner.user, { after: 0 })
  await back.settled()
  expect(back.heard('enterroom')[0]).toMatchObject({ role: { group_id: 7 }, room: heard.at(-1)!.room })
})

it('lets a manager hear the room whose phone could not learn the role', async () => {
  const { owner, enterAs } = await room()
  const mei = await enterAs('小美')
  const ask = (phone: RoomPhone, role: string, name = `${room_num}`) =>
    phone.call('voice/usersig', { user_id: `${role}_${phone.user.waste_id}`, room_num: name })
  for (const role of ['owner', 'common']) expect(await ask(owner, role)).toMatchObject({ code: 1 })
  expect(await ask(mei, 'owner')).toMatchObject({ code: 0 })
  expect(await ask(mei, 'common', `0${room_num}`)).toMatchObject({ code: 0 })
})

it('shows nobody a comment without content', async () => {
  const { owner } = await room()
  expect(await owner.call('soundroom/addcomment', { room_num, text: '' })).toMatchObject({ code: 0 })
  expect(owner.heard('comment')).toEqual([])
})

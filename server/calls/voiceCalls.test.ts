import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterEach, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { ChatFrame } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import { CallState } from '#contract/voiceCalls'
import type { Phone } from '../audio/hub'
import { moveClock } from '../clock'
import { transact } from '../database'
import { encipher } from '../rules/account/passwords'
import { book, startMeter } from '../rules/money/ledger'
import { admitToAudio } from '../sockets/audio'
import { chatSocket } from '../sockets/chatSocket'
import { acceptLines } from '../sockets/lines'
import { calls } from '../tables/voiceCalls'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const NO_SOUND = '语音未接通,本次通话不收费!'

const closing: (() => unknown)[] = []
afterEach(() => Promise.all(closing.splice(0).map((close) => close())))

const recordOf = ({ voice_chat_msg }: ChatLetter) => voice_chat_msg && JSON.parse(voice_chat_msg)

/** Lets seconds pass one by one, in which phones answer. */
async function pass(world: ReturnType<typeof createWorld>, seconds: number) {
  for (let second = 0; second < seconds; second++) {
    world.wait(1)
    await nextTurn()
  }
}

/** Two who have written to each other, with their chat open. A minute with 阿波 costs a star coin. */
async function pair(coins = 10) {
  const world = createWorld()
  const heard = new Map<string, Phone>()
  /** Only his voice ever gets lost: one that is missing is enough. */
  const network = { carriesSound: true }
  const hub = {
    admit(phone: Phone) {
      heard.set(phone.userId, phone)
      return {
        answered: () => {},
        isConnected: () => true,
        isHeard: () => network.carriesSound || phone.userId.startsWith('initiate'),
        leave: () => void heard.delete(phone.userId),
      }
    },
  }
  const servers = [
    chatSocket(world.db),
    acceptLines(world.db, (caller) => admitToAudio(world.db, hub, caller)),
  ]
  const [chatPort, audioPort] = await Promise.all(
    servers.map(async (server) => {
      await once(server.listen(0), 'listening')
      closing.push(() => new Promise((resolve) => server.close(resolve)))
      return (server.address() as AddressInfo).port
    }),
  )

  async function open(port: number, query: Record<string, string>) {
    const line = new WebSocket(`ws://localhost:${port}/audio?${new URLSearchParams(query)}`)
    closing.push(() => line.terminate())
    const frames: ChatFrame[] = []
    line.on('message', (data) => String(data) && frames.push(JSON.parse(String(data)) as ChatFrame))
    await Promise.race([once(line, 'open'), once(line, 'error').then(([failure]) => Promise.reject(failure))])
    return { line, frames }
  }

  async function phone(user: User, peer: User) {
    const { call, token } = world.as(user)
    const { waste_id } = user
    const chat = await open(chatPort!, { token, chat_obj_waste_id: String(peer.waste_id) })
    return {
      waste_id,
      call,
      chat,
      codes: () => chat.frames.map(({ code }) => code),
      write: (sent: object) =>
        call('letter/chatadd', { obj_waste_id: peer.waste_id, session_code: 0, memo: '', ...sent }),
      /** The calls that the conversation tells of, the oldest first. */
      async records() {
        const fields = { obj_waste_id: peer.waste_id, session_code: 0 }
        const { data } = await call('letter/chatinfo', fields)
        return data!.data.map(recordOf).filter(Boolean).reverse()
      },
      async enter(role: string, room_num: string) {
        const user_id = `${role}_${waste_id}`
        const { data, msg } = await call('voice/usersig', { user_id, room_num })
        if (!data) throw new Error(msg)
        return open(audioPort!, { token, roomId: room_num, userId: user_id, userSig: data.userSig })
      },
      balance: async () => (await call('ucenter/account', {})).data!.account_money,
    }
  }

  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  const earn = (amount: number) => world.desk.call('coins', { waste_id: mei.waste_id, amount })
  if (coins) await earn(coins)
  const [hers, his] = [await phone(mei, bo), await phone(bo, mei)]
  await hers.write({ memo: '你好' })

  /** She calls him, and he finds the letter. */
  async function invite() {
    const { data } = await hers.call('voice/createvoiceroom', {
      accept_waste_id: bo.waste_id,
      session_code: 1,
    })
    const voice_chat_id = data!.id
    const letter = await hers.write({ voice_chat_msg: { voice_chat_id, type: CallState.invited }, state: 1 })
    return { room_num: data!.room_num, voice_chat_id, letter_id: letter.data!.id }
  }

  /** He answers, and both hear each other. */
  async function talk() {
    const invitation = await invite()
    const { data } = await his.call('voice/answer', invitation)
    const lines = await Promise.all([
      hers.enter('initiate', invitation.room_num),
      his.enter('accept', invitation.room_num),
    ])
    await vi.waitFor(() => expect(heard.size).toBe(2))
    world.wait(0)
    return { ...invitation, ...data!, hers: lines[0].line, his: lines[1].line }
  }

  return { world, mei, bo, hers, his, heard, network, earn, invite, talk }
}

it.each(['hers', 'his'] as const)('ends with youth mode on %s phone, and no other begins', async (name) => {
  const { world, talk, ...phones } = await pair()
  const { hers, his } = phones
  await talk()
  world.wait(90)
  await phones[name].call('zuser/setyoung', { value: encipher('1234') })
  for (const { codes } of [hers, his])
    await vi.waitFor(() => expect(codes()).toContain('hangup_personal_voice'))
  world.wait(600)
  expect(await hers.balance()).toBe(8.5)
  const again = { accept_waste_id: his.waste_id, session_code: 1 }
  expect((await hers.call('voice/createvoiceroom', again)).msg).toContain('青少年模式')
})

it('lets nobody answer in youth mode', async () => {
  const { his, invite } = await pair()
  const invitation = await invite()
  await his.call('zuser/setyoung', { value: encipher('1234') })
  expect((await his.call('voice/answer', invitation)).msg).toContain('青少年模式')
})

it('charges a talk once, by the second, to whoever has called', async () => {
  const { world, hers, his, talk } = await pair()
  const { id: voice_chat_id, allowtime } = await talk()
  expect(allowtime).toBe(600)
  expect(hers.chat.frames.at(-1)).toMatchObject({
    sign: 'has_session_receive',
    voice_id: voice_chat_id,
    allowtime,
  })

  world.wait(65)
  const ends = await Promise.all([hers, his].map(({ call }) => call('voice/hangup', { voice_chat_id })))
  expect(ends.map(({ code }) => code).sort()).toEqual([1, 2])
  // 65 seconds cost 1.0833.
  expect([await hers.balance(), await his.balance()]).toEqual([8.91, 0])

  const finished = { voice_chat_msg: { voice_chat_id, type: CallState.finished } }
  expect((await hers.write(finished)).code).toBe(1)
  expect((await his.write(finished)).code).toBe(0)
  world.wait(60)
  const records = await his.records()
  expect(records).toMatchObject([{ overdue: 0 }, { type: CallState.finished }])
  expect(records[1].end_time - records[1].start_time).toBe(65)
  await vi.waitFor(() => expect(his.codes()).toContain('hangup_personal_voice'))
})

it('ends a talk when the money is used up, which nothing else can be bought with', async () => {
  const { world, mei, hers, his, earn, talk } = await pair(1)
  const { id } = await talk()
  world.wait(30)
  expect(await hers.balance()).toBe(0.5)
  await earn(1)
  expect((await hers.call('voice/allowtime', { obj_waste_id: mei.waste_id })).data).toBe(120)
  world.wait(89)
  expect((await hers.records()).at(-1).type).toBe(CallState.talking)
  world.wait(10)
  expect(await hers.balance()).toBe(0)
  expect((await his.records()).slice(1)).toMatchObject([{ voice_chat_id: id, type: CallState.finished }])
  await vi.waitFor(() => expect(hers.codes()).toContain('hangup_personal_voice'))
  expect((await hers.call('voice/hangup', { voice_chat_id: id })).code).toBe(2)
})

it.each(['hers', 'his'] as const)('ends a talk when %s has gone, and charges until then', async (gone) => {
  const { world, hers, heard, talk } = await pair()
  const call = await talk()
  world.wait(60)
  call[gone].terminate()
  await vi.waitFor(() => expect(heard.size).toBe(1))
  await pass(world, 16)
  expect((await hers.records()).at(-1)).toMatchObject({ type: CallState.finished })
  expect(await hers.balance()).toBeCloseTo(9, 1)
  expect([...heard.values()].some(({ mayTalk }) => mayTalk())).toBe(false)
})

it('ends a talk in which one is heard no more, though both lines are open, and charges until then', async () => {
  const { world, hers, heard, network, talk } = await pair()
  await talk()
  world.wait(60)
  network.carriesSound = false
  await pass(world, 15)
  expect((await hers.records()).at(-1)).toMatchObject({ type: CallState.talking })
  await pass(world, 1)
  expect((await hers.records()).at(-1)).toMatchObject({ type: CallState.finished })
  expect(heard.size).toBe(2)
  // Whoever is missed has sent nothing for two seconds.
  expect(await hers.balance()).toBe(9.01)
  const ended = { code: 'hangup_personal_voice', msg: '连接已断开,通话已结束' }
  await vi.waitFor(() => expect(hers.chat.frames).toContainEqual(expect.objectContaining(ended)))
})

it('takes nothing for a call without sound, and says so on both phones', async () => {
  const { world, hers, his, network, talk } = await pair()
  network.carriesSound = false
  await talk()
  await pass(world, 20)
  expect(await hers.balance()).toBe(10)
  expect((await his.records()).slice(1)).toMatchObject([{ type: CallState.broken }])
  for (const { chat } of [hers, his])
    await vi.waitFor(() => expect(chat.frames).toContainEqual(expect.objectContaining({ msg: NO_SOUND })))

  const { id: voice_chat_id } = await talk()
  world.wait(5)
  expect((await his.call('voice/hangup', { voice_chat_id })).code).toBe(1)
  expect(await hers.balance()).toBe(10)
})

it('goes on after a moment without sound, and charges only for the time with it, as both phones count', async () => {
  const { world, hers, heard, network, talk } = await pair()
  network.carriesSound = false
  const { id: voice_chat_id, ...lines } = await talk()
  const counted = [lines.hers, lines.his].map((line) => {
    const seconds: number[] = []
    line.on('message', (data) => String(data) && seconds.push(JSON.parse(String(data)).talked as number))
    return seconds
  })
  for (const [carriesSound, seconds] of [
    [false, 4],
    [true, 30],
    [false, 14],
    [true, 30],
  ] as const) {
    network.carriesSound = carriesSound
    await pass(world, seconds)
    // Nobody hears for nothing.
    for (const { mayTalk } of heard.values()) expect(mayTalk()).toBe(carriesSound)
  }
  const { data } = await hers.call('voice/hangup', { voice_chat_id })
  expect(await hers.balance()).toBeCloseTo(9.05, 1)
  const paid = data!.end_time - data!.start_time
  expect(paid).toBeCloseTo(60, -1)
  for (const seconds of counted) await vi.waitFor(() => expect(seconds.at(-1)).toBe(paid))
  expect(counted[0]).toHaveLength(60)
  expect(hers.chat.frames.some((frame) => 'msg' in frame)).toBe(false)
})

it('charges for what is heard though one of the two falls silent again and again', async () => {
  const { world, hers, heard, network, talk } = await pair()
  await talk()
  let talked = 0
  for (let second = 1; second <= 200; second++) {
    network.carriesSound = second % 4 > 0
    await pass(world, 1)
    if ([...heard.values()].every(({ mayTalk }) => mayTalk())) talked++
  }
  expect(talked).toBeGreaterThan(100)
  expect((10 - (await hers.balance())) * 60).toBeGreaterThan(talked * 0.9)
})

it.each([
  ['goes on', 60],
  ['is over before the server has looked', 0],
])('charges nobody for a day that the clock is moved on by, whether the talk %s', async (_, seconds) => {
  const { world, hers, talk } = await pair()
  const { id: voice_chat_id } = await talk()
  world.wait(60)
  await world.desk.call('clock', { forward: 86_400 })
  if (seconds) {
    world.wait(0)
    world.wait(seconds)
  }
  const { data } = await hers.call('voice/hangup', { voice_chat_id })
  expect(data!.end_time - data!.start_time).toBe(60 + seconds)
  expect(await hers.balance()).toBe(9 - seconds / 60)
})

it('goes on after a restart, however long it took, when both come back in time', async () => {
  const { world, hers, his, heard, talk } = await pair()
  const call = await talk()
  world.wait(6)
  for (const line of [call.hers, call.his]) line.terminate()
  await vi.waitFor(() => expect(heard.size).toBe(0))
  moveClock(60)
  world.wait(0)
  await pass(world, 5)

  await Promise.all([hers.enter('initiate', call.room_num), his.enter('accept', call.room_num)])
  await vi.waitFor(() => expect(heard.size).toBe(2))
  world.wait(0)
  world.wait(6)
  const { data } = await hers.call('voice/hangup', { voice_chat_id: call.id })
  expect(await hers.balance()).toBe(9.8)
  expect(data!.end_time - data!.start_time).toBe(12)
})

it('closes an invitation that nobody answers, once', async () => {
  const { world, hers, his, invite } = await pair()
  const { letter_id, ...step } = await invite()
  world.wait(59)
  await hers.call('voice/overtime', { letter_id })
  expect(await his.records()).toMatchObject([{ overdue: 1 }])
  world.wait(1)
  await Promise.all([hers, his].map(({ call }) => call('voice/overtime', { letter_id })))
  world.wait(60)
  expect(await his.records()).toMatchObject([{ overdue: 0 }, { type: CallState.timedOut }])
  expect((await his.call('voice/answer', { ...step, letter_id })).msg).toBe('语音邀请已过期!')
})

it('stops ringing for a caller who stays out of reach', async () => {
  const { world, hers, his, invite } = await pair()
  await invite()
  hers.chat.line.terminate()
  await once(hers.chat.line, 'close')
  await pass(world, 16)
  expect(his.codes()).not.toContain('cancel_personal_voice')
  await pass(world, 3)
  await vi.waitFor(() => expect(his.codes()).toContain('cancel_personal_voice'))
  expect(await his.records()).toMatchObject([{ overdue: 0 }, { type: CallState.cancelled }])
})

it('takes each step once, from whom it belongs to', async () => {
  const { world, hers, his, invite } = await pair()
  const stranger = world.as(world.person())
  const refusedFirst = await invite()
  expect((await stranger.call('voice/answer', refusedFirst)).msg).toBe('通话不存在')
  expect((await hers.call('voice/answer', refusedFirst)).code).toBe(0)
  expect((await his.call('voice/cancel', refusedFirst)).code).toBe(0)
  const steps = ['voice/refuse', 'voice/answer', 'voice/refuse'] as const
  const answers = await Promise.all(steps.map((step) => his.call(step, refusedFirst)))
  expect(answers.map(({ code }) => code)).toEqual([1, 0, 0])

  const { voice_chat_id } = refusedFirst
  const saying = (type: number) => ({ voice_chat_msg: { voice_chat_id, type } })
  expect((await hers.write(saying(CallState.refused))).code).toBe(0)
  expect((await his.write(saying(CallState.finished))).code).toBe(0)
  expect((await his.write(saying(CallState.refused))).data!.initiate_user.nickname).toBe('阿波')

  await hers.call('voice/cancel', await invite())
  // A phone that has gone before it could write.
  world.wait(10)
  expect((await his.records()).map(({ type }) => type)).toEqual([
    CallState.invited,
    CallState.refused,
    CallState.invited,
    CallState.cancelled,
  ])
})

it('keeps only the latest of the calls that somebody makes without inviting anybody', async () => {
  const { world, hers, his, mei, bo } = await pair()
  await world.desk.call('coins', { waste_id: bo.waste_id, amount: 10 })
  const make = ({ call }: typeof hers, { waste_id }: User) =>
    call('voice/createvoiceroom', { accept_waste_id: waste_id, session_code: 1 })
  const made = [await make(hers, bo), await make(his, mei), await make(hers, bo)]
  const kept = () => world.db.select().from(calls).all()
  expect(kept().map(({ id }) => id)).toEqual(made.slice(1).map(({ data }) => data!.id))
  world.wait(61)
  expect(kept()).toEqual([])
})

it('calls nobody in vain', async () => {
  const { world, mei, bo, hers, his, invite, earn } = await pair(0)
  const fields = { accept_waste_id: bo.waste_id, session_code: 1 }
  expect(await hers.call('voice/createvoiceroom', fields)).toMatchObject({ code: 2 })
  await earn(1)
  const other = world.person()
  const stranger = { accept_waste_id: other.waste_id, session_code: 0 }
  expect((await hers.call('voice/createvoiceroom', stranger)).msg).toBe('请先和对方打个招呼!')

  const invitation = await invite()
  await world.desk.call('coins', { waste_id: bo.waste_id, amount: 1 })
  const back = await his.call('voice/createvoiceroom', { accept_waste_id: mei.waste_id, session_code: 1 })
  expect(back.msg).toBe('通话状态或等待接通状态，不允许发起通话')
  hers.chat.line.close()
  await once(hers.chat.line, 'close')
  expect((await his.call('voice/answer', invitation)).msg).toBe('对方暂时无法接通，请稍后再试')
})

it('rings nobody who is talking, or refuses letters of the caller', async () => {
  const { world, mei, bo, hers, his, talk } = await pair()
  const lin = world.person()
  const { call } = world.as(lin)
  await world.desk.call('coins', { waste_id: lin.waste_id, amount: 10 })
  const write = (to: User, sent: object) =>
    call('letter/chatadd', { obj_waste_id: to.waste_id, session_code: 0, memo: '', ...sent })
  const make = (callee: User) =>
    call('voice/createvoiceroom', { accept_waste_id: callee.waste_id, session_code: 1 })
  for (const callee of [mei, bo]) await write(callee, { memo: '你好' })

  // Two call him at once, and he can't talk to both.
  const { id: voice_chat_id, room_num } = (await make(bo)).data!
  const invitation = { voice_chat_msg: { voice_chat_id, type: CallState.invited }, state: 1 }
  const { id: letter_id, session_code } = (await write(bo, invitation)).data!
  const waiting = { voice_chat_id, room_num, letter_id }
  const talking = await talk()
  expect((await his.call('voice/answer', waiting)).msg).toBe('你或对方正在通话中')
  await call('voice/cancel', waiting)
  for (const callee of [mei, bo]) expect((await make(callee)).msg).toBe('对方正在通话中，请稍后再拨')

  await hers.call('voice/hangup', { voice_chat_id: talking.id })
  await his.call('letter/joinblack', { obj_waste_id: lin.waste_id, session_code })
  expect((await make(bo)).msg).toContain('不接受你的来电')
})

it.each([
  ['closes or reloads the page', 1001, [CallState.invited, CallState.cancelled]],
  ['has lost the line, and may be back', 1000, [CallState.invited]],
])('knows whether a caller %s', async (_, code, told) => {
  const { hers, his, invite } = await pair()
  const invitation = await invite()
  hers.chat.line.close(code)
  await once(hers.chat.line, 'close')
  await vi.waitFor(async () => expect((await his.records()).map(({ type }) => type)).toEqual(told))
  expect((await his.call('voice/answer', invitation)).code).toBe(0)
})

it('answers a phone again that has lost the answer, until the call is over', async () => {
  const { hers, his, invite } = await pair()
  const invitation = await invite()
  const answer = (purchase_id: string) => his.call('voice/answer', { ...invitation, purchase_id })
  const first = await answer('this phone')
  expect(first.code).toBe(1)
  expect(await answer('this phone')).toEqual({ ...first, repeat: true })
  expect((await answer('another phone')).code).toBe(0)
  await hers.call('voice/hangup', invitation)
  expect((await answer('this phone')).msg).toBe('通话已结束!')
})

it('tells each of the two that the caller already pays for speaking in a room', async () => {
  const { world, mei, bo, hers, his, invite } = await pair()
  const invitation = await invite()
  transact(world.db, (work) => startMeter(work, mei, 100))
  expect((await his.call('voice/answer', invitation)).msg).toBe('对方正在语音室发言，请稍后再试')
  await hers.call('voice/cancel', invitation)
  const again = await hers.call('voice/createvoiceroom', { accept_waste_id: bo.waste_id, session_code: 1 })
  expect(again.msg).toBe('你正在进行其他语音通话')
})

it('lets nobody talk who has spent the money since the call was made', async () => {
  const { world, mei, hers, his, invite } = await pair(1)
  const invitation = await invite()
  transact(world.db, (work) => book(work, { from: mei, cents: 1, reason: 'gift', memo: '' }))
  expect((await his.call('voice/answer', invitation)).msg).toBe('对方余额不足，无法接通')
  expect(await hers.balance()).toBe(0.99)
})

it('lets only the two of a call hear it, under their own names, while it lasts', async () => {
  const { hers, his, world, talk } = await pair()
  const { room_num, id: voice_chat_id } = await talk()
  const other = world.person()
  const stranger = world.as(other)
  for (const [{ call }, user_id] of [
    [stranger, `initiate_${hers.waste_id}`],
    [his, `initiate_${hers.waste_id}`],
    [stranger, `accept_${other.waste_id}`],
    [stranger, `common_${other.waste_id}`],
  ] as const)
    expect((await call('voice/usersig', { user_id, room_num })).code).toBe(0)
  // There the two would talk for nothing.
  const aside = { user_id: `initiate_${hers.waste_id}`, room_num: room_num.replace('call', 'call0') }
  expect((await hers.call('voice/usersig', aside)).code).toBe(0)
  // It would tell how much money she has.
  expect((await stranger.call('voice/allowtime', { obj_waste_id: hers.waste_id })).code).toBe(0)
  await hers.call('voice/hangup', { voice_chat_id })
  await expect(hers.enter('initiate', room_num)).rejects.toThrow('没有权限进入语音通话!')
})

it('rings once on the phone of somebody who is elsewhere, and not when it is back too late', async () => {
  const { world, hers, his, invite } = await pair()
  await his.call('user/savecid', { cid: 'phone of bo' })
  his.chat.line.close()
  await once(his.chat.line, 'close')
  const invitation = await invite()
  const { voice_chat_id: voice_id } = invitation
  for (const code of [1, 0]) expect((await hers.call('notice/pushinfo', { voice_id })).code).toBe(code)
  const [, ...rings] = world.pushes('phone of bo')
  expect(rings).toMatchObject([{ title: '小美', content: '邀请你语音通话..' }])
  await hers.call('voice/cancel', invitation)
  expect(world.pushes('phone of bo')).not.toContainEqual(rings[0])
})

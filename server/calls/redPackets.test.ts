import { expect, it } from 'vitest'
import type { LetterPacket } from '#contract/letter'
import { transact } from '../database'
import { memberIds, openConversation } from '../rules/chat/conversations'
import { createGroup } from '../rules/groups'
import { wrapPacket } from '../rules/chat/redPackets'
import { members } from '../tables/conversations'
import type { User } from '../tables/users'
import { createWorld } from '../world'

/** A red packet, usually of 10 star coins, that Mei has sent to Bo. Guests have joined their chat, as in a group. */
async function sentPacket(number: number, guests = 0, cents = 1000) {
  const world = createWorld()
  const [mei, bo, stranger] = [world.person(), world.person(), world.person()]
  const others = Array.from({ length: guests }, () => world.person())
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const red_packet_id = transact(world.db, (work) => {
    const talk = openConversation(work, mei, bo)
    for (const { id: user_id } of others)
      world.db.insert(members).values({ session_code: talk.session_code, user_id }).run()
    return wrapPacket(work, mei, talk, { cents, number, luckwords: '恭喜发财' })
  })

  const phoneOf = (user: User) => {
    const { call } = world.as(user)
    return {
      write: (to: User, red_packet_id: number) =>
        call('letter/chatadd', {
          obj_waste_id: to.waste_id,
          session_code: 0,
          memo: '',
          red_packet_id: red_packet_id!,
        }),
      open: (more = {}) => call('letter/openredpacket', { ...named, ...more }),
      claim: (more = {}) => call('letter/receiveredpacket', { ...named, session_code: 0, ...more }),
      balance: async () => (await call('ucenter/account', {})).data!.account_money,
    }
  }
  const named = { redpacket_id: red_packet_id, secret_code: '' }
  const phones = { mei: phoneOf(mei), bo: phoneOf(bo), stranger: phoneOf(stranger) }
  const letter = (await phones.mei.write(bo, red_packet_id)).data!
  named.secret_code = (letter.redpacketinfo as LetterPacket).secret_code
  return { world, mei, bo, stranger, phones, guests: others.map(phoneOf), letter }
}

it('shares all of the money, once to each of those who come first', async () => {
  const { phones, guests } = await sentPacket(4, 4)
  const everybody = [phones.mei, phones.bo, ...guests]
  const codes: number[] = []
  for (const { claim } of everybody) codes.push((await claim()).code)
  expect(codes).toEqual([0, 1, 1, 1, 1, 0])
  expect((await phones.bo.claim()).msg).toBe('你已经领取过这个红包了')
  expect((await guests.at(-1)!.claim()).msg).toBe('手慢了，红包已被领完')

  const { data } = await phones.mei.open()
  expect(data).toMatchObject({ total_money: '10.00', residue_number: 0 })
  const shares = await Promise.all([phones.bo, ...guests].map(({ balance }) => balance()))
  expect(shares.reduce((sum, share) => sum + Math.round(share * 100), 0)).toBe(1000)
  expect(shares.slice(0, 4).every((share) => share > 0)).toBe(true)
  const record = data!.record as { obtain_money: string }[]
  expect(record.map(({ obtain_money }) => Number(obtain_money))).toEqual(shares.slice(0, 4).reverse())
})

it('stays in an emptied chat until its money is taken', async () => {
  const { world, mei, bo, phones, letter } = await sentPacket(1)
  const { session_code, id } = letter
  const { call } = world.as(bo)
  async function emptied() {
    await call('letter/emptychat', { session_code })
    const { data } = await call('letter/chatinfo', { obj_waste_id: mei.waste_id, session_code })
    return data!.data.map(({ id }) => id)
  }
  expect(await emptied()).toEqual([id])
  // Its card goes on changing on open pages.
  expect(memberIds(world.db, session_code, id)).toContain(bo.id)
  await phones.bo.write(mei, (await phones.bo.claim()).data!)
  expect(await emptied()).toEqual([])
})

it('leaves a cent for each of those who share as few', async () => {
  const { phones, guests } = await sentPacket(20, 19, 20)
  const everybody = [phones.bo, ...guests]
  for (const { claim } of everybody) expect((await claim()).code).toBe(1)
  for (const { balance } of everybody) expect(await balance()).toBe(0.01)
})

it('opens to whoever has taken from others, and may then give one', async () => {
  const { world, mei, bo, phones } = await sentPacket(1)
  const giveAnother = async (from: User, to: User, phone = phones.mei) => {
    const id = transact(world.db, (work) =>
      wrapPacket(work, from, openConversation(work, from, to), { cents: 500, number: 1, luckwords: '' }),
    )
    // Only its giver can bring it.
    const receiver = phone === phones.mei ? phones.bo : phones.mei
    expect((await receiver.write(from, id)).msg).toBe('没有找到这个红包')
    const { data } = await phone.write(to, id)
    const { secret_code } = data!.redpacketinfo as LetterPacket
    return { redpacket_id: id, secret_code }
  }
  await phones.bo.claim()
  expect((await phones.bo.claim(await giveAnother(mei, bo))).code).toBe(1)
  expect(await phones.bo.balance()).toBe(15)
  expect((await phones.mei.claim(await giveAnother(bo, mei, phones.bo))).code).toBe(1)
  expect(await phones.mei.balance()).toBe(90)
})

it('returns what nobody has claimed after a day, once', async () => {
  const { world, mei, phones } = await sentPacket(2)
  await phones.bo.claim()
  const share = await phones.bo.balance()
  world.wait(86_399)
  expect(await phones.mei.balance()).toBe(90)
  world.wait(1)
  world.wait(86_400)
  expect(await phones.mei.balance()).toBeCloseTo(100 - share, 2)
  expect((await phones.mei.open()).data).toMatchObject({ expire_day: 1, residue_number: 1 })
  const { data } = await world.as(mei).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toBe(
    `你的红包已过期，没有领完的${(1000 - Math.round(share * 100)) / 100}星币已退回。`,
  )
})

it('gives a share once when its answer got lost', async () => {
  const { phones } = await sentPacket(2)
  const purchase = { purchase_id: 'one' }
  const [first, again] = [await phones.bo.claim(purchase), await phones.bo.claim(purchase)]
  expect(again).toEqual({ ...first, repeat: true })
  expect((await phones.mei.open()).data!.residue_number).toBe(1)
})

it('opens for nobody else, nor without its code', async () => {
  const { phones } = await sentPacket(2)
  expect((await phones.stranger.open()).code).toBe(0)
  expect((await phones.stranger.claim()).code).toBe(0)
  expect((await phones.bo.claim({ secret_code: 'guessed' })).msg).toBe('红包不存在')
})

it('lets letters tell of packets and claims once, where they happened and by whom', async () => {
  const { mei, bo, stranger, phones, letter } = await sentPacket(2)
  expect(letter).toMatchObject({ red_packet_type: 0, redpacketinfo: { residue_number: 2, expire_day: 0 } })
  const claim = (await phones.bo.claim()).data!
  expect(claim).not.toBe(letter.red_packet_id)

  const refused = { code: 0, msg: '没有找到这个红包' }
  expect(await phones.mei.write(bo, Number(letter.red_packet_id))).toMatchObject(refused)
  expect(await phones.mei.write(bo, claim)).toMatchObject(refused)
  expect(await phones.bo.write(stranger, claim)).toMatchObject(refused)
  expect((await phones.bo.write(mei, claim)).data).toMatchObject({
    red_packet_id: claim,
    red_packet_type: 1,
    redpacketinfo: { id: letter.red_packet_id, residue_number: 1 },
  })
  expect(await phones.bo.write(mei, claim)).toMatchObject(refused)
})

it.each([
  [100_001, 3, '红包金额超出!'],
  [2, 3, '每份红包至少0.01星币'],
  [10_001, 3, '星币余额不足'],
])('wraps no packet of %i cents for %i', async (cents, number, msg) => {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const wrap = () =>
    transact(world.db, (work) =>
      wrapPacket(work, mei, openConversation(work, mei, bo), { cents, number, luckwords: '' }),
    )
  expect(wrap).toThrow(msg)
  expect((await world.as(mei).call('ucenter/account', {})).data!.account_money).toBe(100)
})

async function groupOfMei() {
  const world = createWorld()
  const [mei, stranger] = [world.person(), world.person()]
  const group = { crowd_name: '周末爬山', crowd_logo: '' }
  const { session_code } = transact(world.db, (work) => createGroup(work, mei, group))
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const { call } = world.as(mei)
  const packet = { send_money: 10, number: 3, session_code, luckwords: '恭喜发财' }
  return {
    call,
    send: (given = {}) => call('letter/sendredpacket', { ...packet, ...given }),
    sendAsStranger: () => world.as(stranger).call('letter/sendredpacket', packet),
    balance: async () => (await call('ucenter/account', {})).data!.account_money,
    session_code,
  }
}

it('puts money for a group into a packet once, with the cover that opens with it', async () => {
  const { call, send, balance, session_code } = await groupOfMei()
  const url = 'http://localhost/assets/play/gifs/cheers.webp'
  const packet = { purchase_id: 'one', face_gif: { url, width: 50, height: 50, type: 1 } }
  const { data: red_packet_id } = await send(packet)
  expect((await send(packet)).data).toBe(red_packet_id)
  expect(await balance()).toBe(90)

  const { data: letter } = await call('letter/crowdchatadd', {
    session_code,
    memo: '',
    red_packet_id: red_packet_id!,
  })
  const { id: redpacket_id, secret_code } = letter!.redpacketinfo as LetterPacket
  const { data: opened } = await call('letter/openredpacket', { redpacket_id, secret_code })
  expect(opened).toMatchObject({ residue_number: 3, total_money: '10.00', luckwords: '恭喜发财' })
  expect(JSON.parse(opened!.face_gif)).toEqual(packet.face_gif)
})

it('wraps a packet anew that was changed before any letter has carried it', async () => {
  const { call, send, balance, session_code } = await groupOfMei()
  const purchase_id = 'one'
  const { data: first } = await send({ purchase_id })
  expect(await send({ purchase_id, send_money: 200 })).toMatchObject({ code: 2 })
  const second = await send({ purchase_id, send_money: 25 })
  expect(second.data).not.toBe(first)
  expect(await balance()).toBe(75)

  await call('letter/crowdchatadd', { session_code, memo: '', red_packet_id: second.data! })
  expect(await send({ purchase_id, send_money: 30 })).toEqual({ ...second, repeat: true })
  expect(await balance()).toBe(75)
})

it.each([
  [{ number: 2 }, '数量最小3'],
  [{ number: 21 }, '数量最大20'],
  [{ send_money: 0 }, '红包金额不正确!'],
  [{ send_money: 0.02 }, '每份红包至少0.01星币'],
  [{ send_money: 100.01 }, '星币余额不足'],
  [{ session_code: 999 }, '该群聊不存在'],
  [
    { face_gif: { url: 'http://elsewhere/a.gif', width: 50, height: 50, type: 1 } },
    '只能发送从相册或表情中选择的文件',
  ],
])('puts nothing into a packet for a group with %o', async (given, msg) => {
  const { send, balance } = await groupOfMei()
  expect((await send(given)).msg).toBe(msg)
  expect(await balance()).toBe(100)
})

it('takes no packets for groups of others', async () => {
  const { sendAsStranger } = await groupOfMei()
  expect(await sendAsStranger()).toMatchObject({ code: 0, msg: '你不在该群聊中' })
})

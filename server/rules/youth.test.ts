import { eq } from 'drizzle-orm'
import { beforeEach, expect, it } from 'vitest'
import { transact, type Work } from '../database'
import { countOf } from '../queries'
import { articles, topics } from '../tables/posts'
import { calls } from '../tables/voiceCalls'
import { recharges } from '../tables/recharges'
import { red_packets } from '../tables/redPackets'
import { type User, users } from '../tables/users'
import { createWorld } from '../world'
import { SERVICE } from './account/accounts'
import { createGroup } from './groups'
import { balanceOf, book, giveBack, hold, settle, startMeter, stopMeter } from './money/ledger'
import { encipher } from './account/passwords'

let world: ReturnType<typeof createWorld>
let mei: User
beforeEach(() => {
  world = createWorld()
  mei = world.person()
})

it('lets nobody out of youth mode without its password, and slows guesses down', async () => {
  const { call } = world.as(mei)
  const value = encipher('1234')
  const isOn = async () => (await call('user/review', {})).data!.userinfo.young_type
  expect((await call('zuser/setyoung', { value: encipher('12a4') })).msg).toBe('密码输入不是数字')
  await call('zuser/setyoung', { value })
  expect((await call('zuser/setyoung', { value })).code).toBe(1)
  // To set another one is a guess, too.
  expect((await call('zuser/setyoung', { value: encipher('1111') })).code).toBe(0)
  for (let i = 0; i < 4; i++)
    expect((await call('zuser/closeyoung', { value: encipher('1235') })).msg).toBe('保护密码输入不正确')
  for (const path of ['zuser/setyoung', 'zuser/closeyoung'] as const)
    expect((await call(path, { value })).msg).toContain('操作太频繁')
  expect(await isOn()).toBe(1)
  world.wait(3600)
  await call('zuser/closeyoung', { value })
  expect(await isOn()).toBe(0)
})

it('tells no phone the password, however enciphered', async () => {
  const { call } = world.as(mei)
  const value = encipher('1234')
  await call('zuser/setyoung', { value })
  await call('zuser/hidecard', { hide_card: 1 })
  const [own, settings] = [await call('user/review', {}), await call('zuser/getstting', {})]
  expect([own.data!.userinfo.sets, settings.data]).toMatchObject(Array(2).fill({ is_hide_card: 1 }))
  expect(JSON.stringify([own, settings])).not.toContain(value)
  expect(await call('zuser/closeyoung', { value })).toMatchObject({ code: 1 })
})

it('lets those in who have forgotten the password, by one that the operator renews', async () => {
  const { call } = world.as(mei)
  const renew = () => world.desk.call('youth', { waste_id: mei.waste_id })
  expect((await renew()).msg).toBe('This user is not in youth mode.')
  await call('zuser/setyoung', { value: encipher('1234') })
  for (let i = 0; i < 6; i++) await call('zuser/closeyoung', { value: encipher('12345') })
  const { data } = await renew()
  expect(await call('zuser/closeyoung', { value: encipher(data!) })).toMatchObject({ code: 1 })
})

const refusal = { code: 0, msg: '青少年模式下不能付款或提现' }

it('takes no money of minors for anything, and leaves nothing half done', async () => {
  const bo = world.person({ personal_voice_price: 100 })
  const { call } = world.as(mei)
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  await world.as(bo).call('letter/chatadd', { obj_waste_id: mei.waste_id, session_code: 0, memo: '你好' })
  const group = { crowd_name: '周末爬山', crowd_logo: '' }
  const { session_code } = transact(world.db, (work) => createGroup(work, mei, group))
  await call('zuser/setyoung', { value: encipher('1234') })

  const packet = { session_code, send_money: 10, number: 3, luckwords: '' }
  const coins = { title: '', memo: '', money: 10, pay_type: 1, classify: 0 } as const
  for (const answer of [
    await call('ucenter/goonrefresh', {}),
    await call('games/xxlbuytime', { number: 3, price: 1 }),
    await call('letter/sendredpacket', packet),
    await call('voice/createvoiceroom', { accept_waste_id: bo.waste_id, session_code: 0 }),
    await call('account/order', coins),
  ])
    expect(answer).toMatchObject(refusal)
  expect(balanceOf(world.db, mei)).toBe(10_000)
  for (const table of [red_packets, calls, recharges]) expect(countOf(world.db, table)).toBe(0)
})

it('takes no payment for an order that was signed before', async () => {
  const { call } = world.as(mei)
  const coins = { title: '', memo: '', money: 10, pay_type: 1, classify: 0 } as const
  const { data: trade } = await call('account/order', coins)
  const { data: order } = await call('alipay/alipay', { out_trade_no: trade! })
  await call('zuser/setyoung', { value: encipher('1234') })
  for (const path of ['look', 'pay'] as const)
    expect(await world.payment.call(path, { order: order! })).toMatchObject(refusal)
  expect(balanceOf(world.db, mei)).toBe(0)
})

it('settles what minors owe, and brings them what is theirs', () => {
  const [bo, order] = [world.person(), { reason: 'mentor_order', subject: 7 } as const]
  const inTurn = (...steps: ((work: Work) => void)[]) => steps.forEach((step) => transact(world.db, step))
  inTurn(
    (work) => book(work, { to: mei, cents: 1000, reason: 'desk', memo: '' }),
    (work) => hold(work, { ...order, from: mei, cents: 500, memo: '' }),
    (work) => startMeter(work, mei, 60),
    ({ db }) => db.update(users).set({ young_type: 1 }).where(eq(users.id, mei.id)).run(),
  )
  world.wait(100)
  inTurn(
    (work) => stopMeter(work, { from: mei, to: bo, reason: 'call', memo: '' }),
    (work) => settle(work, order, { to: bo, cents: 200 }),
    (work) => giveBack(work, order, ''),
    (work) => book(work, { to: mei, cents: 50, reason: 'gift', memo: '' }),
  )
  expect([balanceOf(world.db, mei), balanceOf(world.db, bo)]).toEqual([750, 300])
  const start = (price: number) => () => transact(world.db, (work) => startMeter(work, mei, price))
  expect(start(60)).toThrow(expect.objectContaining({ message: refusal.msg }))
  expect(start(0)).not.toThrow()
})

it('brings minors no words of strangers, whatever a letter carries, but those of customer service', async () => {
  const [bo, service] = [world.person(), world.person({ waste_id: SERVICE })]
  await world.as(mei).call('user/savecid', { cid: 'phone' })
  const group = { crowd_name: '加我微信', crowd_logo: '' }
  const crowd = transact(world.db, (work) => createGroup(work, bo, group))
  await world.as(mei).call('zuser/setyoung', { value: encipher('1234') })
  const place = { address: '来我家玩，加我微信', longitude: '120.1', latitude: '30.2', covers: [] }
  const to = { obj_waste_id: mei.waste_id, session_code: 0, memo: '' }
  const { call } = world.as(bo)
  const { id: article_id } = world.db
    .insert(articles)
    .values({ user_id: mei.id, createtime: 1 })
    .returning()
    .get()
  const describe = [{ name: 'div' as const, children: [{ name: 'text' as const, text: '加我微信' }] }]
  for (const answer of [
    await call('comment/add', { article_id, describe }),
    await call('letter/chatadd', { ...to, memo: '你好' }),
    await call('letter/chatadd', { ...to, location: place }),
    await call('letter/invitecrowd', { session_code: crowd.session_code, ids: [mei.waste_id] }),
  ])
    expect(answer).toMatchObject({ code: 0, msg: '对方已设置未成年保护,不允许发送内容!' })
  // Others who are invited with a minor get their invitation.
  const lin = world.person()
  const ids = [mei.waste_id, lin.waste_id]
  expect(await call('letter/invitecrowd', { session_code: crowd.session_code, ids })).toMatchObject({
    code: 1,
  })
  const talks = async (user: User) => (await world.as(user).call('letter/index', {})).data!.total
  expect([await talks(mei), await talks(lin)]).toEqual([0, 1])

  expect(
    await call('letter/chatadd', { ...to, images: 'http://localhost/assets/play/gifs/cheers.webp' }),
  ).toMatchObject({ code: 1 })
  expect(await world.as(service).call('letter/chatadd', { ...to, memo: '你好' })).toMatchObject({ code: 1 })
  // A name is a word, too.
  expect(world.pushes('phone').map(({ title }) => title)).toEqual(['有人', service.nickname])
})

it('lists minors for nobody but those who follow them', async () => {
  const [bo, lin] = [world.person(), world.person()]
  const child = world.person({ nickname: '小小', young_type: 1 })
  const follow = { target_id: String(child.waste_id), classify: 1, type: 4 }
  await world.as(lin).call('favorite/create', follow)
  const searches = [
    {},
    { code: 1 },
    { code: 1, keywords: '小小' },
    { code: 1, keywords: `${child.waste_id}` },
    { code: 3, stay: [child.waste_id] },
  ]
  const listing = async (user: User) => {
    const answers = await Promise.all(searches.map((search) => world.as(user).call('ucenter/same', search)))
    return answers.map(({ data }) => data!.data.some(({ waste_id }) => waste_id === child.waste_id))
  }
  expect(await listing(bo)).toEqual(searches.map(() => false))
  expect(await listing(lin)).toEqual([false, false, true, true, true])
})

it('brings minors no notices of what is said in their groups', async () => {
  const [bo, lin] = [world.person(), world.person()]
  const group = { crowd_name: '周末爬山', crowd_logo: '' }
  const { session_code } = transact(world.db, (work) => createGroup(work, bo, group))
  for (const user of [mei, lin]) {
    await world.as(user).call('user/savecid', { cid: `phone ${user.id}` })
    await world.as(user).call('letter/joincrowd', { session_code })
  }
  await world.as(mei).call('zuser/setyoung', { value: encipher('1234') })
  await world.as(bo).call('letter/crowdchatadd', { session_code, memo: '加我微信' })
  expect([mei, lin].map(({ id }) => world.pushes(`phone ${id}`).length)).toEqual([0, 1])
})

it('shows minors only posts that an operator has found fit for them', async () => {
  const { call } = world.as(mei)
  const post = {
    is_talk: 1,
    is_share: 1,
    is_download: 1,
    is_copyright: 0,
    pic: [],
    longitude: 0,
    latitude: 0,
  }
  const place = { city: '', citycode: '', address: '' }
  const { id } = world.db.insert(topics).values({ title: '今晚的天空' }).returning().get()
  for (const [describe, say_ids, is_all] of [
    ['银河', `${id}`, 1],
    ['没有话题', '', 1],
    ['给自己', `${id}`, 7],
  ] as const)
    await call('article/createsay', { ...post, ...place, describe, say_ids, is_all })
  const waiting = (await world.desk.call('decisions', {})).data!
  expect(waiting.map(({ lines }) => lines)).toEqual([['银河']])
  const feed = async () => (await call('article/youngsquare', {})).data!.data.map(({ describe }) => describe)
  expect(await feed()).toEqual([])
  await world.desk.call('decisions', { id: waiting[0]!.id, accept: true })
  expect(await feed()).toEqual(['银河'])
})

import { beforeEach, expect, it } from 'vitest'
import { fromJson } from '#contract/jsonText'
import { MentorState } from '#contract/mentors'
import { OrderState } from '#contract/orderStates'
import { transact } from '../database'
import { closeAccount } from '../rules/account/closing'
import { book, startMeter } from '../rules/money/ledger'
import { blocks } from '../tables/blocks'
import { game_cards, games } from '../tables/games'
import { holds } from '../tables/ledger'
import { mentors, rating_tags } from '../tables/mentors'
import type { User } from '../tables/users'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let mentor: ReturnType<typeof phoneOf>
let buyer: ReturnType<typeof phoneOf>
let card_id: number

function phoneOf(user: User) {
  const { call } = world.as(user)
  return {
    user,
    call,
    balance: async () => (await call('ucenter/account', {})).data!.account_money,
    order: (more = {}) =>
      call('ucenter/payedmentor', { card_id, type: 0, number: 3, pay_type: 0, remark: '带我飞', ...more }),
    /** The orders that letters have brought, the newest first. */
    async orders() {
      const obj_waste_id = (user === mentor.user ? buyer : mentor).user.waste_id
      const { data } = await call('letter/chatinfo', { obj_waste_id, session_code: 0 })
      return data!.data.flatMap(({ mentor_order }) => fromJson(mentor_order) ?? [])
    },
    /** The newest notice. */
    told: async () => (await call('notice/mynotice', {})).data!.data[0]!.memo,
    rate: (order_code: string, more = {}) =>
      call('ucenter/evaluate', {
        order_code,
        technical_average_score: '4.5',
        service_average_score: '5.0',
        sound_average_score: 4,
        ...more,
      }),
  }
}

beforeEach(async () => {
  world = createWorld()
  mentor = phoneOf(world.person({ nickname: '大雷' }))
  buyer = phoneOf(world.person())
  const game = { title: '街头扣篮', group_title: '竞技', cate_logo: '/hoops.jpg', card_bj: '' }
  const category_id = world.db.insert(games).values(game).returning().get().id
  const card = { user_id: mentor.user.id, category_id, game_nickname: '空心入网' }
  card_id = world.db.insert(game_cards).values(card).returning().get().id
  world.db.insert(mentors).values({ card_id, state: MentorState.offered, price: 1000, day_price: 5050 }).run()
  await world.desk.call('coins', { waste_id: buyer.user.waste_id, amount: 100 })
})

/** An order that waits for the mentor, or has gone on from there. */
async function ordered(...steps: ('accept' | 'complete')[]) {
  await buyer.order()
  const { order_code } = (await buyer.orders())[0]!
  if (steps.includes('accept')) await mentor.call('ucenter/acceptorder', { order_code })
  if (steps.includes('complete')) await buyer.call('ucenter/completeorder', { order_code })
  return order_code
}

it('pays the mentor once the buyer says that the order is completed', async () => {
  const order_code = await ordered()
  const card = {
    order_code,
    type: 0,
    number: 3,
    price: 10,
    money: 30,
    game_name: '街头扣篮',
    game_logo: '/hoops.jpg',
  }
  expect(await mentor.orders()).toEqual([{ ...card, state: OrderState.waiting }])
  expect([await buyer.balance(), await mentor.balance()]).toEqual([70, 0])

  await mentor.call('ucenter/acceptorder', { order_code })
  expect(await mentor.balance()).toBe(0)
  const both = await Promise.all([1, 2].map(() => buyer.call('ucenter/completeorder', { order_code })))
  expect(both).toMatchObject([{ code: 1 }, { code: 0, msg: '订单已完成' }])
  expect([await buyer.balance(), await mentor.balance()]).toEqual([70, 30])
  expect(await mentor.told()).toBe(`订单${order_code}已完成，30星币已付给你。`)

  expect(await buyer.rate(order_code)).toMatchObject({ code: 1 })
  expect(await buyer.rate(order_code)).toMatchObject({ code: 0, msg: '订单已评价' })
  expect(await buyer.orders()).toEqual([{ ...card, state: OrderState.rated }])
  expect((await buyer.call('ucenter/cardinfo', { card_id })).data).toMatchObject({
    score_count: 1,
    technical_average_score: 4.5,
    service_average_score: 5,
    sound_average_score: 4,
  })
})

it.each([
  ['ucenter/acceptorder', () => [mentor, buyer], /^大雷接受了你的订单/],
  ['ucenter/refuseorder', () => [mentor, buyer], /^大雷拒绝了你的订单：.*30星币已退回你的余额。$/],
  ['ucenter/cancelorder', () => [buyer, mentor], /取消了订单/],
] as const)('tells the other one of %s without the help of a phone', async (step, people, told) => {
  const order_code = await ordered()
  const [one, other] = people()
  await one!.call(step, { order_code })
  expect(await other!.told()).toMatch(told)
})

it('outlives a deleted chat until it has ended, and goes when the chat is deleted then', async () => {
  const order_code = await ordered('accept')
  const obj_waste_id = mentor.user.waste_id
  const write = (memo: string) =>
    mentor.call('letter/chatadd', { obj_waste_id: buyer.user.waste_id, session_code: 0, memo })
  const rows = async () => (await buyer.call('letter/index', {})).data!.data
  const history = async () =>
    (await buyer.call('letter/chatinfo', { obj_waste_id, session_code: 0 })).data!.data
  async function remove() {
    const { id, session_code } = (await rows())[0]!
    await buyer.call('letter/emptychat', { event: 4, letter_id: id, session_code })
  }

  await write('马上来')
  await remove()
  expect(await history()).toMatchObject([{ mentor_order: expect.stringContaining(order_code) }])
  expect(await rows()).toMatchObject([{ id: (await history())[0]!.id, empty_show: [], no_read_number: 0 }])
  expect(await mentor.call('letter/index', {})).toMatchObject({ data: { data: [{ memo: '马上来' }] } })

  await buyer.call('ucenter/completeorder', { order_code })
  await write('下次再约')
  expect((await buyer.orders()).map(({ state }) => state)).toEqual([OrderState.completed])
  expect(await history()).toMatchObject([{ memo: '下次再约' }, { memo: '' }])
  await remove()
  expect([await rows(), await history()]).toEqual([[], []])
})

it.each([
  ['buyer', 'ucenter/cancelorder', OrderState.cancelled],
  ['mentor', 'ucenter/refuseorder', OrderState.refused],
] as const)('repays an order when the %s ends it', async (who, path, state) => {
  const order_code = await ordered()
  const [one, other] = who === 'buyer' ? [buyer, mentor] : [mentor, buyer]
  const stranger = phoneOf(world.person())
  expect(await other.call(path, { order_code })).toMatchObject({ code: 0 })
  expect(await stranger.call(path, { order_code })).toMatchObject({ code: 0 })
  expect(await stranger.call('ucenter/orderinfo', { order_code })).toMatchObject({ code: 0 })

  expect(await one.call(path, { order_code })).toMatchObject({ code: 1 })
  expect(await one.call(path, { order_code })).toMatchObject({ code: 0 })
  expect(await buyer.balance()).toBe(100)
  expect(await buyer.orders()).toMatchObject([{ state }])
  expect(await mentor.call('ucenter/acceptorder', { order_code })).toMatchObject({ code: 0 })
})

it('orders a day as one, at its own price', async () => {
  await buyer.order({ type: '1', number: 5 })
  expect(await buyer.orders()).toMatchObject([{ type: 1, number: 1, price: 50.5, money: 50.5 }])
})

it('orders once when the answer was lost', async () => {
  for (const _ of [1, 2]) expect(await buyer.order({ purchase_id: 'a' })).toMatchObject({ code: 1, data: '' })
  expect(await buyer.balance()).toBe(70)
})

it('takes no order that is not paid, or that the mentor does not want', async () => {
  expect(await buyer.order({ number: 11 })).toMatchObject({ code: 2, msg: '星币余额不足' })
  expect(await mentor.order()).toMatchObject({ code: 0, msg: '不能给自己下单' })
  expect(await buyer.order({ remark: '字'.repeat(81) })).toMatchObject({ code: 0, msg: '备注最多80个字' })
  for (const number of [0, 1.5, 1000]) expect(await buyer.order({ number })).toMatchObject({ code: 0 })

  const order_code = await ordered()
  await mentor.call('ucenter/refuseorder', { order_code, refuse_order_resion: '4', refuse_user: 1 })
  expect(await buyer.order()).toMatchObject({ code: 0, msg: '该导师已拒绝你下单' })
  expect(await buyer.told()).toContain('本神水平有限')

  const friend = phoneOf(world.person())
  world.db.insert(blocks).values({ user_id: mentor.user.id, blocked_id: friend.user.id, created_at: 0 }).run()
  expect(await friend.order()).toMatchObject({ code: 0, msg: '大雷不接受你的订单' })

  world.db.update(mentors).set({ state: MentorState.refused }).run()
  expect(await phoneOf(world.person()).order()).toMatchObject({ code: 0, msg: '该导师暂不接单' })
  expect(await buyer.balance()).toBe(100)
})

it('brings an order to the mentor once a payment app has paid it', async () => {
  const pay = async (trade_no: string) => {
    const { data } = await buyer.call('alipay/alipay', { out_trade_no: trade_no })
    return world.payment.call('pay', { order: data! })
  }
  const wish = { pay_type: 2, purchase_id: 'a' }
  const { data: trade_no } = await buyer.order(wish)
  expect(await buyer.order(wish)).toEqual({ code: 1, msg: '', data: trade_no, repeat: true })
  expect(await buyer.orders()).toEqual([])
  expect((await buyer.call('ucenter/orderinfo', { order_code: trade_no! })).data!.state).toBe(
    OrderState.unpaid,
  )

  const later = { pay_type: 2, purchase_id: 'b' }
  const second = await buyer.order(later)
  await pay(trade_no!)
  expect(await buyer.order(wish)).toMatchObject({ code: 1, data: '' })
  expect(await buyer.balance()).toBe(100)
  expect(await mentor.orders()).toMatchObject([{ order_code: trade_no, state: OrderState.waiting }])

  // Refused for good, while the second order is still in the payment app: what is paid there stays with the buyer.
  await mentor.call('ucenter/refuseorder', { order_code: trade_no!, refuse_user: 1 })
  expect(await pay(second.data!)).toMatchObject({ code: 1 })
  expect(await buyer.order(later)).toMatchObject({ code: 0, msg: '订单已取消，金额在你的星币余额里' })
  expect(await buyer.balance()).toBe(160)
  expect(await buyer.told()).toContain('该导师已拒绝你下单。30星币已存入你的余额')
})

it('forgets an order that waits for its payment when the buyer wants another one', async () => {
  const purchase_id = 'a'
  const { data: first } = await buyer.order({ purchase_id, pay_type: 2 })
  const { data: second } = await buyer.order({ purchase_id, pay_type: 2, number: 5 })
  expect(second).not.toBe(first)
  expect((await buyer.call('ucenter/orderinfo', { order_code: second! })).data).toMatchObject({
    pay_money: 50,
  })

  expect(await buyer.order({ purchase_id })).toMatchObject({ code: 1, data: '' })
  expect(await buyer.order({ purchase_id, number: 5 })).toMatchObject({ repeat: true })
  expect(await buyer.balance()).toBe(70)
  expect(await mentor.orders()).toHaveLength(1)
})

const media = [
  { type: 'image', value: 'http://localhost/oss/a.jpg' },
  {
    type: 'video',
    value: 'http://localhost/oss/b.mp4',
    seconds: '00:00:09',
    toppic: 'http://localhost/oss/b.jpg',
    original: 'http://localhost/oss/b.jpg',
  },
] as const
const complaint = { complaint: 1, discribe: '一直挂机', multi_media: media }

it.each([
  ['accepted', true, [100, 0]],
  ['accepted', false, [70, 30]],
  ['completed', true, [100, 0]],
  ['completed', false, [70, 30]],
  ['spent', true, [100, 0]],
  ['talking', true, [100, 0]],
] as const)(
  'lets the operator settle a complaint of an order that is %s: %s',
  async (stage, accept, balances) => {
    const order_code = await ordered('accept', ...(stage === 'accepted' ? [] : (['complete'] as const)))
    if (stage === 'spent')
      transact(world.db, (work) =>
        book(work, { from: mentor.user, cents: 2000, reason: 'withdrawal', memo: '' }),
      )
    if (stage === 'talking') {
      transact(world.db, (work) => startMeter(work, mentor.user, 1000))
      world.wait(60)
    }
    expect(await mentor.rate(order_code, complaint)).toMatchObject({ code: 0, msg: '只有下单的用户可以操作' })
    expect(await buyer.rate(order_code, complaint)).toMatchObject({ code: 1 })
    const { data } = await buyer.call('ucenter/orderinfo', { order_code })
    expect(data).toMatchObject({ state: OrderState.complained, discribe: '一直挂机' })
    expect(fromJson(data!.multi_media)).toEqual(media)

    const [decision] = (await world.desk.call('decisions', {})).data!
    expect(decision).toMatchObject({ pictures: ['/oss/a.jpg'], videos: ['/oss/b.mp4'] })
    expect(await buyer.orders()).toMatchObject([{ state: OrderState.examined }])
    await world.desk.call('decisions', { id: decision!.id, accept })
    expect([await buyer.balance(), await mentor.balance()]).toEqual(balances)
    expect(await buyer.orders()).toMatchObject([{ state: OrderState.settled }])
  },
)

it.each([
  [{ discribe: ' ' }, '请填写投诉内容！'],
  [{ discribe: '字'.repeat(131) }, '投诉内容最多130个字'],
  [
    { multi_media: [{ type: 'image', value: 'https://elsewhere.example/a.jpg' }] },
    '只能发送从相册或表情中选择的文件',
  ],
])('files no complaint with %o', async (wrong, msg) => {
  const order_code = await ordered('accept')
  expect(await buyer.rate(order_code, { ...complaint, ...wrong })).toMatchObject({ code: 0, msg })
  expect(await buyer.orders()).toMatchObject([{ state: OrderState.accepted }])
})

it('lets buyers add tags, and delete only their own', async () => {
  const order_code = await ordered('accept', 'complete')
  const { category_id } = (await buyer.call('ucenter/cardinfo', { card_id })).data!
  const tags = async () => (await buyer.call('ucenter/attrinfo', { category_id, type: 0 })).data!.data
  const add = (attrValue: string, phone = buyer) =>
    phone.call('ucenter/addattr', { attrValue, order_code, type: 0 })
  expect(await add('  ')).toMatchObject({ code: 0, msg: '请输入评价内容！' })
  expect(await add('六个字不可以')).toMatchObject({ code: 0, msg: '字数不能超过5个!' })
  expect(await add('我很厉害', mentor)).toMatchObject({ code: 0 })
  expect(await add('五个字可以')).toMatchObject({ code: 1 })
  expect(await add('五个字可以')).toMatchObject({ code: 0, msg: '已经有这个评价标签了' })

  const [tag] = await tags()
  expect(tag).toMatchObject({ title: '五个字可以', add_waste_id: buyer.user.waste_id })
  expect(await mentor.call('ucenter/delattr', { attr_id: tag!.id })).toMatchObject({ code: 0 })
  expect(await buyer.call('ucenter/delattr', { attr_id: tag!.id })).toMatchObject({ code: 1 })
  expect(await tags()).toEqual([])
  expect(await add('五个字可以')).toMatchObject({ code: 1 })
  expect(await tags()).toHaveLength(1)
})

it('rates with tags of the game and with whole scores only', async () => {
  const order_code = await ordered('accept', 'complete')
  const game = { title: '自走棋盘', group_title: '桌游', cate_logo: '', card_bj: '' }
  const other = world.db.insert(games).values(game).returning().get().id
  const tag = (category_id: number) =>
    world.db.insert(rating_tags).values({ category_id, type: 0, title: '准时' }).returning().get().id
  const own = tag((await buyer.call('ucenter/cardinfo', { card_id })).data!.category_id)

  for (const wrong of [
    { evaluate: [own, tag(other)] },
    { evaluate: [1, 2, 3, 4] },
    { sound_average_score: 0 },
    { sound_average_score: '4.7' },
    { sound_average_score: 5.5 },
  ])
    expect(await buyer.rate(order_code, wrong)).toMatchObject({ code: 0 })
  expect(await buyer.rate(order_code, { evaluate: [own, own] })).toMatchObject({ code: 1 })
  expect((await buyer.call('ucenter/cardinfo', { card_id })).data!.evaluate).toBe(`[${own}]`)
})

it('lets a letter say of an order only what its writer has done', async () => {
  const order_code = await ordered('accept')
  const write = (from: typeof buyer, to: typeof buyer, word: string) =>
    from.call('letter/chatadd', {
      obj_waste_id: to.user.waste_id,
      session_code: 0,
      memo: '',
      mentor_order_msg: `单号:${order_code}${word}~`,
    })
  expect((await write(mentor, buyer, '已接单')).data!.mentor_order_msg).toBe(`单号:${order_code}已接单~`)
  expect(await write(buyer, mentor, '已接单')).toMatchObject({ code: 0 })
  expect(await write(buyer, mentor, '已完成')).toMatchObject({ code: 0 })
  expect(await write(mentor, phoneOf(world.person()), '已接单')).toMatchObject({ code: 0 })
  await buyer.call('ucenter/completeorder', { order_code })
  expect(await write(buyer, mentor, '已完成')).toMatchObject({ code: 1 })
})

it.each([
  ['returns the money of an order that nobody answers', [], 3, OrderState.cancelled, [70, 0]],
  ['completes an order that was accepted', ['accept'], 10, OrderState.completed, [40, 30]],
] as const)(
  '%s in time, also after a broken one, and tells both',
  async (_, steps, days, state, balances) => {
    await ordered(...steps)
    world.db.delete(holds).run()
    const order_code = await ordered(...steps)
    const balancesNow = async () => [await buyer.balance(), await mentor.balance()]

    world.wait(days * 86_400 - 1)
    expect(await balancesNow()).toEqual([40, 0])
    world.wait(3600)
    expect(await balancesNow()).toEqual(balances)
    expect((await buyer.call('ucenter/orderinfo', { order_code })).data!.state).toBe(state)
    for (const { told } of [buyer, mentor]) expect(await told()).toContain(order_code)
  },
)

it('leaves an order to the operator once there is a complaint', async () => {
  await buyer.rate(await ordered('accept'), complaint)
  world.wait(30 * 86_400)
  expect([await buyer.balance(), await mentor.balance()]).toEqual([70, 0])
})

it('repays an order whose mentor closes the account', async () => {
  const order_code = await ordered('accept')
  expect((await mentor.call('zuser/losses', {})).data).toEqual(['未到账的订单收入30星币'])
  transact(world.db, (work) => closeAccount(work, mentor.user))
  expect(await buyer.balance()).toBe(100)
  expect(await buyer.told()).toBe(`导师已注销账号，订单${order_code}已取消，30星币已退回。`)
})

it('repays the buyer also when the mentor is right, but has closed the account', async () => {
  await buyer.rate(await ordered('accept'), complaint)
  transact(world.db, (work) => closeAccount(work, mentor.user))
  const [decision] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: decision!.id, accept: false })
  expect(await buyer.balance()).toBe(100)
  const { data } = await buyer.call('notice/mynotice', {})
  expect(data!.data.map(({ memo }) => memo)).toEqual(
    expect.arrayContaining([
      expect.stringContaining('投诉不成立。'),
      '收款人已注销账号，已退回30星币（导师服务：街头扣篮）。',
    ]),
  )
})

it.each([
  [[], 0, '已取消'],
  [['accept'], 30, '30星币已付给你'],
] as const)('after %j, a buyer who closes the account has paid %i', async (steps, paid, told) => {
  await ordered(...steps)
  transact(world.db, (work) => closeAccount(work, buyer.user))
  expect(await mentor.balance()).toBe(paid)
  expect(await mentor.told()).toContain(told)
})

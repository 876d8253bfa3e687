import { beforeEach, expect, it } from 'vitest'
import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { OrderState } from '#contract/orderStates'
import { MentorState } from '#contract/mentors'
import { transact } from '../database'
import { book } from '../rules/money/ledger'
import { block } from '../rules/people/blocks'
import { game_cards, games } from '../tables/games'
import { mentor_orders, mentors } from '../tables/mentors'
import { room_categories } from '../tables/rooms'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const mobile = '13912345678'
const event = 'verification'

let world: ReturnType<typeof createWorld>
let [mei, bo]: User[] = []
let [chess, racing]: number[] = []

beforeEach(() => {
  world = createWorld()
  mei = world.person({ nickname: '小美' })
  bo = world.person()
  const game = (title: string) =>
    world.db
      .insert(games)
      .values({ title, group_title: '休闲', cate_logo: '', card_bj: '', use_column: ['game_level'] })
      .returning()
      .get().id
  chess = game('自走棋盘')
  racing = game('极速弯道')
})

function cardOf({ id: user_id }: User, category_id = chess!) {
  const card = { user_id, category_id, game_nickname: '不悔棋' }
  return world.db.insert(game_cards).values(card).returning().get().id
}

const give = (to: User, cents: number) =>
  transact(world.db, (work) => book(work, { to, cents, reason: 'desk', memo: '' }))

/** What somebody at a phone can do with a card. */
function phoneOf(user: User, card_id: number) {
  const { call } = world.as(user)
  const mentor_sound = { type: 'audio', seconds: '00:00:05', audioPlay: true } as const
  const profile = (value = 'http://localhost/oss/sound/a.m4a') => ({
    card_id,
    mentor_sound: { ...mentor_sound, value },
    mentor_describe: '稳',
  })
  return {
    call,
    profile,
    balance: async () => (await call('ucenter/account', {})).data!.account_money,
    card: async () => (await call('ucenter/cardinfo', { card_id })).data!,
    pay: () => call('ucenter/applymentorpayed', { card_id }),
    apply: (sound?: string) => call('ucenter/applymentor', profile(sound)),
    async prove() {
      world.wait(60)
      await call('user/sendcaptcha', { mobile, event, card_id })
      return call('user/phoneright', { mobile, event, card_id, captcha: world.sms(mobile)[0]!.code })
    },
  }
}

async function decide(accept: boolean, amounts: number[] = []) {
  const [decision] = (await world.desk.call('decisions', {})).data!
  return world.desk.call('decisions', { id: decision!.id, accept, amounts })
}

it('takes the fee once, and again only after a refusal, which returns the deposit', async () => {
  const { call, pay, balance, card, prove, apply } = phoneOf(mei!, cardOf(mei!))
  give(mei!, 299_99)
  expect((await pay()).code).toBe(2)
  expect(await balance()).toBe(299.99)
  expect((await apply()).msg).toBe('请先支付认证费用')

  give(mei!, 300_01)
  await pay()
  expect(await pay()).toMatchObject({ code: 1, msg: '支付成功' })
  expect(await balance()).toBe(300)

  expect((await apply()).msg).toBe('请先完成手机验证')
  await prove()
  await apply()
  await apply()
  expect((await world.desk.call('decisions', {})).data).toHaveLength(1)
  await decide(false)
  expect(await card()).toMatchObject({ state: MentorState.refused, is_mentor: 0 })
  expect(await balance()).toBe(500)
  const { data } = await call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toContain('未通过，保证金已退还')

  await pay()
  expect(await balance()).toBe(200)
  expect((await apply()).code).toBe(1)
})

it('offers a service at the prices that the operator names', async () => {
  const prices = { price: 12.5, day_price: 100 }
  const own = phoneOf(mei!, cardOf(mei!))
  const other = world.as(bo!)
  const { card_id } = own.profile()
  give(mei!, 300_00)
  await own.pay()
  await own.prove()
  expect((await own.apply('http://evil.example/oss/sound/a.m4a')).code).toBe(0)
  await own.apply()
  expect(await own.card()).toMatchObject({ is_mentor: 3 })
  expect((await other.call('ucenter/cardinfo', { card_id })).code).toBe(0)

  expect((await decide(true, [12.5])).code).toBe(0)
  expect((await decide(true, [12.5, 100])).data).toEqual([])
  const { data: seen } = await other.call('ucenter/cardinfo', { card_id })
  expect(seen).toMatchObject({ ...prices, is_mentor: 1, mentor_describe: '稳', mentor_phone: '' })
  expect(JSON.parse(seen!.mentor_sound)).toMatchObject({ value: 'http://localhost/oss/sound/a.m4a' })
  expect((await other.call('zuser/mymentor', {})).data!.data).toEqual([])
  expect((await own.call('zuser/mymentor', {})).data).toMatchObject({ total: 1, data: [{ id: card_id }] })

  await own.call('ucenter/editmentor', { ...own.profile(), mentor_describe: '更稳' })
  expect(await own.card()).toMatchObject({ ...prices, state: MentorState.offered, mentor_describe: '更稳' })
})

it('proves a phone number for one card only', async () => {
  const [first, second] = [cardOf(mei!), cardOf(mei!, racing)]
  const { call } = world.as(mei!)
  await call('user/sendcaptcha', { mobile, event, card_id: first })
  const proof = { mobile, event, captcha: world.sms(mobile)[0]!.code }
  expect((await call('user/phoneright', { ...proof, card_id: second })).code).toBe(0)
  expect((await call('user/phoneright', { ...proof, card_id: first })).code).toBe(1)
})

it.each([
  ['waits for the mentor', OrderState.waiting, 0],
  ['was complained of', OrderState.complained, 0],
  ['is rated', OrderState.rated, 200],
])('deletes a card with its deposit, unless an order is open: one that %s', async (_, state, returned) => {
  const card_id = cardOf(mei!)
  const { call, pay, balance } = phoneOf(mei!, card_id)
  give(mei!, 300_00)
  await pay()
  const people = { buyer_id: bo!.id, mentor_id: mei!.id }
  const order = { order_code: 'A7', type: 0, number: 1, price: 1, pay_money: 1, pay_type: 0, createtime: 0 }
  world.db
    .insert(mentor_orders)
    .values({ ...order, ...people, card_id, category_id: chess!, state })
    .run()

  expect((await call('ucenter/delcard', { card_id })).code).toBe(returned ? 1 : 0)
  expect(await balance()).toBe(returned)
  expect((await call('ucenter/cardlist', {})).data).toHaveLength(returned ? 0 : 1)
})

it.each<keyof AppCalls>([
  'ucenter/delcard',
  'ucenter/applymentorpayed',
  'ucenter/checkphone',
  'user/phoneright',
  'ucenter/applymentor',
  'ucenter/editmentor',
])('refuses %s for a card of somebody else', async (path) => {
  const { call, profile } = phoneOf(bo!, cardOf(mei!))
  give(bo!, 300_00)
  const fields = { ...profile(), mobile, captcha: '1234' } as Sent<AppCalls[typeof path]>
  expect(await call(path, fields)).toMatchObject({ code: 0, msg: '游戏卡片不存在' })
})

it('lists the mentors of the game that a category of rooms is about', async () => {
  const { db } = world
  const [category, talks] = [chess, null].map((game_id) => {
    const category = { title: '棋友', image: '', template_id: 1, game_id }
    return db.insert(room_categories).values(category).returning().get().id
  })
  const offer = (card_id: number, state: number = MentorState.offered) => {
    db.insert(mentors).values({ card_id, state, price: 800 }).run()
    return card_id
  }
  const offers = [offer(cardOf(mei!)), offer(cardOf(bo!))]
  offer(cardOf(mei!, racing))
  offer(cardOf(mei!), MentorState.applied)

  const list = (category_id = category!, page = 1) =>
    world.as(bo!).call('mentor/homecatelist', { category_id, page, pagesize: 1 })
  const pages = [await list(), await list(category, 2)].map(({ data }) => data!)
  expect(pages.map(({ total, data }) => [total, data[0]!.id])).toEqual([
    [2, offers[1]],
    [2, offers[0]],
  ])
  expect(pages[1]!.data[0]).toMatchObject({ price: 8, score_count: 0, userinfo: { nickname: '小美' } })
  expect(await list(talks)).toMatchObject({ code: 0 })
})

it('offers the services of a mentor only to whoever can order them', async () => {
  const { db } = world
  db.insert(mentors)
    .values({ card_id: cardOf(mei!), state: MentorState.offered, price: 800 })
    .run()
  const cards = async () =>
    (await world.as(bo!).call('letter/objuser', { waste_id: mei!.waste_id })).data!.card.length
  expect(await cards()).toBe(1)
  transact(db, (work) => block(work, mei!, bo!))
  expect(await cards()).toBe(0)
})

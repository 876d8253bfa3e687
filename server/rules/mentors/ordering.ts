import { and, eq } from 'drizzle-orm'
import { MentorState } from '#contract/mentors'
import { NoticeKind } from '#contract/notice'
import { OrderState } from '#contract/orderStates'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { countOf } from '../../queries'
import { game_cards } from '../../tables/games'
import { type MentorOrder, mentor_orders, refused_buyers } from '../../tables/mentors'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { cardsWithGames } from '../gameCards'
import { openConversation } from '../chat/conversations'
import { coins, expectPayment, hold, newTradeNumber } from '../money/ledger'
import { changeOrder, moneyOf, orderByCode } from './mentorOrders'
import { notify } from '../notices'
import { orderPayment } from '../money/recharges'
import { writeLetter } from '../chat/writing'

/** What somebody offers with a game card, as long as this buyer may order it. */
function expectOffer(db: Database, buyer: User, card_id: number | null) {
  const found = cardsWithGames(db)
    .where(eq(game_cards.id, card_id ?? 0))
    .get()
  if (found?.service?.state !== MentorState.offered) throw new Refusal('该导师暂不接单')
  const mentor = userById(db, found.card.user_id)
  if (mentor.id === buyer.id) throw new Refusal('不能给自己下单')
  const refused = and(eq(refused_buyers.mentor_id, mentor.id), eq(refused_buyers.buyer_id, buyer.id))
  if (countOf(db, refused_buyers, refused)) throw new Refusal('该导师已拒绝你下单')
  expectPayment(db, { from: buyer, to: mentor, reason: 'mentor_order' })
  return { mentor, category: found.category, service: found.service }
}

/** How recharges name the payment apps, by the `pay_type` of an order. */
const paymentApps: Record<number, number | undefined> = { 1: 2, 2: 1 }

interface Wish extends Pick<MentorOrder, 'type' | 'number' | 'remark' | 'pay_type'> {
  card_id: number
}

/**
 * Orders a service at the server's own price and answers the order's code. Star coins are taken at once. For a payment
 * app the code is the trade number to pay, and the mentor hears of the order once that is done.
 */
export function orderService(work: Work, buyer: User, wish: Wish) {
  const { mentor, category, service } = expectOffer(work.db, buyer, wish.card_id)
  const price = wish.type ? service.day_price : service.price
  const number = wish.type ? 1 : wish.number
  const pay_money = price * number
  const pay_type = paymentApps[wish.pay_type]
  const title = titleOf(category)
  const order_code = pay_type
    ? orderPayment(work, buyer, { goods: 'mentor_order', title, memo: title, cents: pay_money, pay_type })
    : newTradeNumber(work)
  work.db
    .insert(mentor_orders)
    .values({
      ...wish,
      order_code,
      number,
      price,
      pay_money,
      buyer_id: buyer.id,
      mentor_id: mentor.id,
      category_id: category.id,
      state: OrderState.unpaid,
      createtime: work.now,
    })
    .run()
  if (!pay_type) placeOrder(work, order_code)
  // One that is refused, such as for too little money, rings nobody.
  countUse({ orders: buyer.id })
  return order_code
}

/** Whether an order still waits for its payment while the buyer wants something else by now. Nobody has to pay it. */
export function isOutdated(db: Database, order_code: string, wish: Wish) {
  const order = orderByCode(db, order_code)
  const fields = ['card_id', 'type', 'number', 'remark', 'pay_type'] as const
  return order?.state === OrderState.unpaid && fields.some((field) => order[field] !== wish[field])
}

/** Keeps the money of an order, which is on the buyer's balance by now, and brings the order to the mentor. */
function placeOrder(work: Work, order_code: string) {
  const order = orderByCode(work.db, order_code)!
  const buyer = userById(work.db, order.buyer_id)
  const { mentor, category } = expectOffer(work.db, buyer, order.card_id)
  hold(work, {
    ...moneyOf(order),
    from: buyer,
    other: mentor,
    cents: order.pay_money,
    memo: titleOf(category),
  })
  // The mentor's time to answer begins now.
  const placed = { state: OrderState.waiting, createtime: work.now }
  work.db.update(mentor_orders).set(placed).where(eq(mentor_orders.id, order.id)).run()
  notify(work, mentor.id, {
    classify: NoticeKind.soldService,
    by: buyer,
    memo: `预约了你的${category.title}导师服务，请及时接单。`,
  })
  writeLetter(work, buyer, openConversation(work, buyer, mentor), { order_id: order.id })
}

/**
 * The same for an order that a payment app has been paid for. The mentor may have changed their mind meanwhile: then its
 * coins stay on the buyer's balance.
 */
export function placePaidOrder(work: Work, order_code: string) {
  try {
    placeOrder(work, order_code)
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
    // It came before anything was written.
    const order = orderByCode(work.db, order_code)!
    changeOrder(work, order, { state: OrderState.cancelled })
    notify(work, order.buyer_id, {
      classify: NoticeKind.boughtService,
      memo: `你付款的订单没有成功：${refusal.message}。${coins(order.pay_money)}已存入你的余额。`,
    })
  }
}

const titleOf = (game: { title: string }) => `导师服务：${game.title}`

import { and, eq, isNull } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { type Recharge, recharges } from '../../tables/recharges'
import type { User } from '../../tables/users'
import { expectUser, userById } from '../account/accounts'
import { notify } from '../notices'
import { book, coins, expectPayment, newTradeNumber } from './ledger'

const LEAST = 10_00
const MOST = 999_999_00

interface Payment extends Pick<Recharge, 'title' | 'memo' | 'pay_type' | 'goods'> {
  cents: number
  /** Who gets the coins, if not the payer. */
  receiver?: User
}

/**
 * Makes an order that a payment app can pay, and answers its trade number. Whatever is paid for, the payment brings
 * star coins, which the goods cost as soon as they are there: see `payments.ts`.
 */
export function orderPayment(work: Work, payer: User, { cents, receiver = payer, ...order }: Payment) {
  expectPayment(work.db, { from: payer, to: receiver, reason: 'recharge' })
  countUse({ payments: payer.id })
  const trade_no = newTradeNumber(work)
  const people = { user_id: payer.id, receiver_id: receiver.id }
  work.db
    .insert(recharges)
    .values({ ...order, ...people, trade_no, money: cents, created_at: work.now })
    .run()
  return trade_no
}

interface CoinOrder extends Pick<Payment, 'title' | 'memo' | 'pay_type'> {
  /** Yuan. */
  money: number
  /** The number of the user whom the coins are for, if not the payer. */
  ta?: number
}

export function orderCoins(work: Work, payer: User, { money, ta, ...order }: CoinOrder) {
  const cents = Math.round(money * 100)
  if (cents / 100 !== money) throw new Refusal('充值金额最多两位小数！')
  if (cents < LEAST) throw new Refusal('充值金额最低10元!')
  if (cents > MOST) throw new Refusal('单笔最多充值999999元')
  const receiver = ta ? expectUser(work.db, ta) : payer
  return orderPayment(work, payer, { ...order, goods: 'coins', cents, receiver })
}

/** An order that still waits for its payment, whose payer may pay it and whose receiver can get the coins. */
export function unpaidOrder(db: Database, trade_no: string) {
  const order = db
    .select()
    .from(recharges)
    .where(and(eq(recharges.trade_no, trade_no), isNull(recharges.paid_at)))
    .get()
  if (!order) throw new Refusal('订单不存在或已支付')
  const people = { from: { id: order.user_id }, to: { id: order.receiver_id } }
  expectPayment(db, { ...people, reason: 'recharge' })
  return order
}

export function bookCoins(work: Work, { trade_no, user_id, receiver_id, money: cents, memo }: Recharge) {
  const people = { to: { id: receiver_id }, other: { id: user_id } }
  book(work, { ...people, cents, reason: 'recharge', subject: trade_no, memo })
  if (receiver_id === user_id) return
  const by = userById(work.db, user_id)
  notify(work, receiver_id, { classify: NoticeKind.system, by, memo: `给你充值了${coins(cents)}。` })
}

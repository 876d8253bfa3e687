import { randomInt } from 'node:crypto'
import { and, eq, getTableColumns, isNotNull, isNull } from 'drizzle-orm'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countOf } from '../queries'
import { recharges } from '../tables/recharges'
import { type User, users } from '../tables/users'
import { expectUser } from './accounts'
import { book } from './ledger'

const LEAST = 10_00
const MOST = 999_999_00

interface Order {
  title: string
  memo: string
  /** Yuan. */
  money: number
  pay_type: number
  /** The number of the user whom the coins are for, if not the payer. */
  ta?: number
}

/** Orders star coins and answers the trade number, under which they can be paid. */
export function orderCoins({ db, now }: Work, user: User, { money, ta, ...order }: Order) {
  const cents = Math.round(money * 100)
  if (cents / 100 !== money) throw new Refusal('充值金额最多两位小数!')
  if (cents < LEAST) throw new Refusal('充值金额最低10元!')
  if (cents > MOST) throw new Refusal('充值金额超出!')
  const receiver = ta ? expectUser(db, ta) : user

  const trade_no = `${now}${randomInt(1e8, 1e9)}`
  db.insert(recharges)
    .values({ ...order, trade_no, user_id: user.id, receiver_id: receiver.id, money: cents, created_at: now })
    .run()
  return trade_no
}

/** An order that still waits for its payment, and whose receiver can still get the coins. */
export function unpaidRecharge(db: Database, trade_no: string) {
  const order = db
    .select(getTableColumns(recharges))
    .from(recharges)
    .innerJoin(users, and(eq(users.id, recharges.receiver_id), eq(users.closed_at, 0)))
    .where(and(eq(recharges.trade_no, trade_no), isNull(recharges.paid_at)))
    .get()
  if (!order) throw new Refusal('订单不存在或已支付')
  return order
}

/**
 * Books the coins of an order once; only the payment service may say that it was paid. It says so again when our
 * answer was lost.
 */
export function confirmRecharge(work: Work, trade_no: string) {
  if (countOf(work.db, recharges, and(eq(recharges.trade_no, trade_no), isNotNull(recharges.paid_at)))) return
  const order = unpaidRecharge(work.db, trade_no)
  work.db.update(recharges).set({ paid_at: work.now }).where(eq(recharges.trade_no, trade_no)).run()
  const { user_id, receiver_id, money: cents, memo } = order
  const people = { to: { id: receiver_id }, other: { id: user_id } }
  book(work, { ...people, cents, reason: 'recharge', subject: trade_no, memo })
}

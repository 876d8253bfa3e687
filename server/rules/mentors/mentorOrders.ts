import { and, eq, inArray, lte, or } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { OrderState, orderStateTexts, refuseArray } from '#contract/orderStates'
import { Refusal } from '../../answer'
import { type Database, withEach, type Work } from '../../database'
import { readFact, writeFact } from '../../facts'
import { type MentorOrder, mentor_orders, refused_buyers } from '../../tables/mentors'
import type { User } from '../../tables/users'
import { announceChange } from '../chat/announcing'
import type { Talk } from '../chat/conversations'
import { coins, giveBack, settle } from '../money/ledger'
import { lettersOfOrder } from '../chat/letters'
import { notify } from '../notices'
import { tellOfMatter } from '../push'

/** What the money of an order is held for. */
export const moneyOf = ({ order_code }: Pick<MentorOrder, 'order_code'>) =>
  ({ reason: 'mentor_order', subject: order_code }) as const

export const orderByCode = (db: Database, order_code: string) =>
  db.select().from(mentor_orders).where(eq(mentor_orders.order_code, order_code)).get()

/** An order by its code, for the two whom it concerns. */
export function expectOrder(db: Database, user: User, order_code: string) {
  const order = orderByCode(db, order_code)
  if (!order || ![order.buyer_id, order.mentor_id].includes(user.id))
    throw new Refusal('只有订单双方可以查看')
  return order
}

const onlyFor = { buyer_id: '只有下单的用户可以操作', mentor_id: '只有接单的导师可以操作' }

/** The same for what only one of the two may do, and only in some states. */
export function expectOrderOf(
  by: keyof typeof onlyFor,
  { db, user, order_code, states }: { db: Database; user: User; order_code: string; states: number[] },
) {
  const order = orderByCode(db, order_code)
  // Everybody in a group sees the orders there.
  if (order?.[by] !== user.id) throw new Refusal(onlyFor[by])
  if (!states.includes(order.state)) throw new Refusal(`订单${orderStateTexts[order.state]}`)
  return order
}

const tellBuyer = (work: Work, { buyer_id }: MentorOrder, memo: string, by?: User) =>
  notify(work, buyer_id, { classify: NoticeKind.boughtService, by, memo })
const tellMentor = (work: Work, { mentor_id }: MentorOrder, memo: string, by?: User) =>
  notify(work, mentor_id, { classify: NoticeKind.soldService, by, memo })

/** Changes an order, also on the open pages that show it. */
export function changeOrder(
  work: Work,
  { id, buyer_id, mentor_id }: MentorOrder,
  changed: Partial<MentorOrder>,
) {
  work.db.update(mentor_orders).set(changed).where(eq(mentor_orders.id, id)).run()
  for (const letter of lettersOfOrder(work.db, id)) announceChange(work, letter)
  tellOfMatter(work, [buyer_id, mentor_id])
}

/** Pays the mentor what is still held. */
export const payMentor = (work: Work, order: MentorOrder) =>
  settle(work, moneyOf(order), { to: { id: order.mentor_id }, memo: '导师服务收入' })

/** What the two can do with an order, and who of them. */
const steps = {
  accept: { by: 'mentor_id', from: OrderState.waiting, to: OrderState.accepted },
  refuse: { by: 'mentor_id', from: OrderState.waiting, to: OrderState.refused },
  cancel: { by: 'buyer_id', from: OrderState.waiting, to: OrderState.cancelled },
  complete: { by: 'buyer_id', from: OrderState.accepted, to: OrderState.completed },
} as const
type Step = (typeof steps)[keyof typeof steps]

export function takeStep(work: Work, user: User, order_code: string, step: keyof typeof steps) {
  const { by, from, to } = steps[step]
  const order = expectOrderOf(by, { db: work.db, user, order_code, states: [from] })
  goOn(work, order, to)
  // The phone writes a letter of each step, too, unless the answer gets lost.
  if (to === OrderState.accepted) tellBuyer(work, order, `接受了你的订单${order_code}。`, user)
  if (to === OrderState.cancelled) tellMentor(work, order, `取消了订单${order_code}。`, user)
  if (to === OrderState.completed)
    tellMentor(work, order, `订单${order_code}已完成，${coins(order.pay_money)}已付给你。`)
  return order
}

function goOn(work: Work, order: MentorOrder, to: Step['to']) {
  if (to === OrderState.completed) payMentor(work, order)
  else if (to !== OrderState.accepted)
    giveBack(work, moneyOf(order), `导师订单${orderStateTexts[to]}，金额已退回`)
  changeOrder(work, order, { state: to })
}

interface Answer {
  /** The place of the reason in `refuseArray`, counted from 1. */
  reason: number
  /** The mentor takes no orders from this buyer any more. */
  forever: boolean
}

export function refuseOrder(work: Work, mentor: User, order_code: string, { reason, forever }: Answer) {
  const order = takeStep(work, mentor, order_code, 'refuse')
  const memo = `拒绝了你的订单：${refuseArray[reason - 1]}${coins(order.pay_money)}已退回你的余额。`
  tellBuyer(work, order, memo, mentor)
  if (!forever) return
  work.db
    .insert(refused_buyers)
    .values({ mentor_id: mentor.id, buyer_id: order.buyer_id, created_at: work.now })
    .onConflictDoNothing()
    .run()
}

/**
 * Whether somebody has brought about what a letter says of an order: "单号:1767226009已接单~". Only a conversation that
 * shows the order hears of it.
 */
export function isTrueOfOrder(db: Database, from: User, { session_code }: Talk, note: string) {
  const [, order_code = '', word] = /^单号:(\d+)(\D+)~$/.exec(note) ?? []
  const step = Object.values(steps).find(({ to }) => orderStateTexts[to] === word)
  const order = orderByCode(db, order_code)
  if (!step || order?.[step.by] !== from.id) return false
  if (!lettersOfOrder(db, order.id).some(({ letter }) => letter.session_code === session_code)) return false
  // By the time that the letter comes, an accepted order may have gone on.
  const { state } = order
  return state === step.to || (step.to > 0 && (state > step.to || state <= OrderState.complained))
}

const HOUR = 3600
const DAY = 24 * HOUR
/** So many days after it was placed an order ends by itself, or its money would wait for good. */
const LASTS = { waiting: 3, accepted: 10 }

/**
 * Returns the money of orders that their mentors haven't answered, and completes those whose buyers have said nothing
 * since. To be called as time passes.
 */
export function endOldOrders(work: Work) {
  const { db, now } = work
  // It takes a look at all orders.
  if (now < readFact(db, 'mentor_orders_seen_at', 0) + HOUR) return
  writeFact(db, 'mentor_orders_seen_at', now)
  const isOld = (state: 'waiting' | 'accepted') =>
    and(eq(mentor_orders.state, OrderState[state]), lte(mentor_orders.createtime, now - LASTS[state] * DAY))
  const old = db
    .select()
    .from(mentor_orders)
    .where(or(isOld('waiting'), isOld('accepted')))
    .all()
  withEach(work, old, endOldOrder)
}

function endOldOrder(work: Work, order: MentorOrder) {
  const { order_code, state, pay_money } = order
  const isAccepted = state === OrderState.accepted
  goOn(work, order, isAccepted ? OrderState.completed : OrderState.cancelled)
  const memo = isAccepted
    ? `订单${order_code}已自动完成，${coins(pay_money)}已付给导师。`
    : `导师${LASTS.waiting}天内没有接单，订单${order_code}已自动取消，${coins(pay_money)}已退回给用户。`
  tellBuyer(work, order, memo)
  tellMentor(work, order, memo)
}

/** What a mentor would get for accepted orders, in cents. Those with a complaint may still be paid. */
export function awaitedIncome(db: Database, { id }: User) {
  const { accepted, complained, examined } = OrderState
  const open = inArray(mentor_orders.state, [accepted, complained, examined])
  return db
    .select({ pay_money: mentor_orders.pay_money })
    .from(mentor_orders)
    .where(and(eq(mentor_orders.mentor_id, id), open))
    .all()
    .reduce((sum, { pay_money }) => sum + pay_money, 0)
}

/** Ends the orders of somebody who closes the account. A mentor's are repaid; a buyer pays for those in progress. */
export function endOrders(work: Work, user: User) {
  const open = work.db
    .select()
    .from(mentor_orders)
    .where(
      and(
        or(eq(mentor_orders.buyer_id, user.id), eq(mentor_orders.mentor_id, user.id)),
        inArray(mentor_orders.state, [OrderState.waiting, OrderState.accepted]),
      ),
    )
    .all()
  for (const order of open) {
    const { order_code, mentor_id, state } = order
    if (mentor_id === user.id) {
      goOn(work, order, OrderState.refused)
      tellBuyer(work, order, `导师已注销账号，订单${order_code}已取消，${coins(order.pay_money)}已退回。`)
    } else if (state === OrderState.accepted) {
      goOn(work, order, OrderState.completed)
      tellMentor(work, order, `用户已注销账号，订单${order_code}已完成，${coins(order.pay_money)}已付给你。`)
    } else {
      goOn(work, order, OrderState.cancelled)
      tellMentor(work, order, `用户已注销账号，订单${order_code}已取消。`)
    }
  }
}

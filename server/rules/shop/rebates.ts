import { and, desc, eq, ne, notInArray, sum } from 'drizzle-orm'
import {
  commissionOf,
  isPayout,
  LEAST_PAYOUT,
  PayoutState,
  rebateOf,
  RebateState,
} from '#contract/shop/rebateRules'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { type Goods, type ShopKey, shopNames } from '../../shop/goods'
import type { PendingDecision } from '../../tables/decisions'
import { payment_codes, rebate_payouts, shop_orders, type ShopOrder } from '../../tables/shop'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { book, giveBack, hold, settle, yuan } from '../money/ledger'
import { askOperator, because, namedLines, tellOutcome } from '../operator'
import { push } from '../push'

const services = { pdd: 'pdd_order', tb: 'tb_order', jtt: 'jd_order' } as const
const ORDERS_PAGE = '/pages/order/userorder'
export const PAYOUTS_PAGE = '/pages/user/tixian'
const rebate = ({ shop, commission }: ShopOrder) => rebateOf(services[shop], commission)

/** Places an order in an outside shop, by the number that the shop has given it. The same number is ordered once. */
export function placeShopOrder(work: Work, user_id: number, shop: ShopKey, goods: Goods, order_sn: string) {
  const { title, finalPrice: paid, commissionRate, pictures } = goods
  const commission = commissionOf(paid, commissionRate)
  const order = work.db
    .insert(shop_orders)
    .values({
      order_sn,
      user_id,
      shop,
      title,
      paid,
      commission,
      picture: pictures[0]!,
      state: RebateState.review,
      created_at: work.now,
    })
    .onConflictDoNothing()
    .returning()
    .get()
  if (!order) return
  askOperator(work, { kind: 'shop_order', user_id, target_id: order.id })
  push(work, userById(work.db, user_id), {
    title: '购物返佣',
    content: `“${title}”已下单，结算后约返${yuan(rebate(order))}。`,
    payload: { event: 2, url: ORDERS_PAGE },
  })
}

const orderOf = (db: Database, { target_id }: PendingDecision) =>
  db.select().from(shop_orders).where(eq(shop_orders.id, target_id!)).get()!

/** Tells of rebates that have arrived: "￥6.32已存入返佣余额，满20元可以提现。" */
export const stored = (cents: number) => `${yuan(cents)}已存入返佣余额，满${LEAST_PAYOUT}元可以提现。`

/** The operator says what the outside shop reports: first that an order is valid, then that it is settled. */
export const orderCheck = {
  title: 'Shopping order, step 1 of 2',
  accepting: 'confirm it',

  /** One that is confirmed comes back. */
  show(db: Database, decision: PendingDecision) {
    const order = orderOf(db, decision)
    const { shop, order_sn, title, paid, commission, state, picture } = order
    return {
      ...(state === RebateState.confirmed && {
        title: 'Shopping order, back for step 2 of 2',
        accepting: 'settle it and pay the rebate',
      }),
      lines: [
        `${shopNames[shop]} ${order_sn}`,
        title,
        `付款${yuan(paid)}，佣金${yuan(commission)}，返给用户${yuan(rebate(order))}`,
      ],
      pictures: [picture],
    }
  },

  decide(work: Work, decision: PendingDecision, accept: boolean, reason: string) {
    const order = orderOf(work.db, decision)
    const { id, user_id, title, state } = order
    const next = accept ? (state === RebateState.review ? 'confirmed' : 'settled') : 'failed'
    work.db
      .update(shop_orders)
      .set({ state: RebateState[next], fail_reason: accept ? '' : reason })
      .where(eq(shop_orders.id, id))
      .run()
    if (next === 'confirmed') return void askOperator(work, { kind: 'shop_order', user_id, target_id: id })

    const cents = rebate(order)
    if (accept && cents) {
      const booking = { reason: 'rebate', currency: 'rebates', subject: id } as const
      book(work, { ...booking, to: { id: user_id }, cents, memo: `购物返佣：${title}` })
    }
    const memo = accept
      ? `你购买的“${title}”已结算，${stored(cents)}`
      : `你购买的“${title}”没有通过审核，不能返佣。${because(reason)}`
    tellOutcome(work, user_id, { title: '购物返佣', memo, url: ORDERS_PAGE })
  },
}

/** More of them no page needs. */
const ORDERS = 500

/** The orders of a user, the newest first. */
export const shopOrders = (db: Database, { id }: User) =>
  db
    .select()
    .from(shop_orders)
    .where(eq(shop_orders.user_id, id))
    .orderBy(desc(shop_orders.id))
    .limit(ORDERS)
    .all()

const payoutsOf = ({ id }: User) => eq(rebate_payouts.user_id, id)

/** What a user would get for orders that aren't settled yet, in cents. */
export const awaitedRebates = (db: Database, user: User) =>
  shopOrders(db, user)
    .filter(({ state }) => state === RebateState.review || state === RebateState.confirmed)
    .reduce((sum, order) => sum + rebate(order), 0)

/** What a user has applied for, in cents, all but what was rejected. */
export function appliedFor(db: Database, user: User) {
  const { money, status } = rebate_payouts
  const counting = and(payoutsOf(user), ne(status, PayoutState.rejected))
  const found = db
    .select({ total: sum(money).mapWith(Number) })
    .from(rebate_payouts)
    .where(counting)
    .get()
  return found?.total ?? 0
}

/** The newest applications of a state, the oldest of them first. The first state stands for all that aren't decided. */
export function payoutsIn(db: Database, user: User, status: number) {
  const decided = [PayoutState.rejected, PayoutState.paid]
  const wanted =
    status === PayoutState.review
      ? notInArray(rebate_payouts.status, decided)
      : eq(rebate_payouts.status, status)
  return db
    .select()
    .from(rebate_payouts)
    .where(and(payoutsOf(user), wanted))
    .orderBy(desc(rebate_payouts.id))
    .limit(100)
    .all()
    .toReversed()
}

/** Takes rebates from the purse until an operator has paid them; answers the number of the application. */
export function applyForPayout(work: Work, user: User, typed: string) {
  if (!isPayout(typed)) throw new Refusal('金额不符合规则，请重新填写！')
  const money = Math.round(Number(typed) * 100)
  const { id } = work.db
    .insert(rebate_payouts)
    .values({ user_id: user.id, money, status: PayoutState.review, created_at: work.now })
    .returning()
    .get()
  const booking = { reason: 'rebate_payout', currency: 'rebates', subject: id } as const
  hold(work, { ...booking, from: user, cents: money, memo: '返佣提现' })
  // Whoever has too little needs none yet.
  if (!paymentCode(work.db, user.id)?.picture) throw new Refusal('请先上传微信收款码，返佣会付到那里')
  askOperator(work, { kind: 'rebate_payout', user_id: user.id, target_id: id })
  return id
}

const payoutOf = (db: Database, { target_id }: PendingDecision) =>
  db.select().from(rebate_payouts).where(eq(rebate_payouts.id, target_id!)).get()!

/** By what the operator can pay a user. A new code takes the place of the old one. */
export function savePaymentCode(
  db: Database,
  { id: user_id }: User,
  code: Omit<typeof payment_codes.$inferInsert, 'user_id'>,
) {
  db.insert(payment_codes)
    .values({ ...code, user_id })
    .onConflictDoUpdate({ target: payment_codes.user_id, set: code })
    .run()
}

export const paymentCode = (db: Database, user_id: number) =>
  db.select().from(payment_codes).where(eq(payment_codes.user_id, user_id)).get()

export const payoutCheck = {
  title: 'Withdrawal of rebates',
  accepting: 'pay it out',

  /** The payment code as it is now: users may change it. */
  show(db: Database, decision: PendingDecision) {
    const { money } = payoutOf(db, decision)
    const code = paymentCode(db, decision.user_id)
    const payee = code ? namedLines({ 微信号: code.wechat, 手机号: code.mobile }) : ['用户还没有上传收款码']
    return {
      lines: [`申请${yuan(money)}`, ...payee],
      pictures: code?.picture ? [code.picture] : [],
    }
  },

  decide(work: Work, decision: PendingDecision, accept: boolean, reason: string) {
    const { id, user_id, money } = payoutOf(work.db, decision)
    if (accept && !paymentCode(work.db, user_id)?.picture)
      throw new Refusal('The user has no payment code to pay to.')
    const matter = { reason: 'rebate_payout', subject: id } as const
    if (accept) settle(work, matter)
    else giveBack(work, matter, '提现未通过，返佣已退回')
    work.db
      .update(rebate_payouts)
      .set({ status: accept ? PayoutState.paid : PayoutState.rejected })
      .where(eq(rebate_payouts.id, id))
      .run()
    const memo = accept
      ? `你申请的返佣提现${yuan(money)}已支付。`
      : `你申请的返佣提现${yuan(money)}未通过，金额已退回返佣余额。${because(reason)}`
    tellOutcome(work, user_id, { title: '返佣提现', memo, url: PAYOUTS_PAGE })
  },
}

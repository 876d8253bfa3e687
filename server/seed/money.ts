/*
 * Builds the money side of the sample past: recharges, gifts paid for and a withdrawal. `payments`
 * does not touch the ledger itself but returns happenings, which `relive` sorts by age and runs
 * with the clock set back. The gift records have to exist when `payments` is called, since it
 * reads them at once to work out how much each giver must have recharged.
 */
import { asc, desc, eq } from 'drizzle-orm'
import { PayoutType } from '#contract/withdrawals'
import { now } from '../clock'
import type { Database, Work } from '../database'
import { decide } from '../rules/decisions'
import { chargeGift } from '../rules/gifts'
import { book } from '../rules/money/ledger'
import { confirmPayment } from '../rules/money/payments'
import { orderPayment } from '../rules/money/recharges'
import { addPayoutAccount, payoutAccounts, withdraw } from '../rules/money/withdrawals'
import { decisions } from '../tables/decisions'
import { gift_records, gifts } from '../tables/gifts'
import { type User, users } from '../tables/users'
import type { Happening } from './past'
import { peopleByName } from './people'

const order = { title: '用户充值!', memo: '用户充值!', goods: 'coins', pay_type: 1 } as const
/**
 * `orderPayment` makes the order and its result goes straight to `confirmPayment`, so it is paid
 * in the same moment. Unless a receiver is named, the payer gets the coins.
 */
export const recharge = (work: Work, payer: User, cents: number, receiver = payer) =>
  confirmPayment(work, orderPayment(work, payer, { ...order, cents, receiver }))

/** Lets an operator answer what was asked for last. */
export function answer(work: Work, accept: boolean, reason = '') {
  // The newest request is the one with the highest id. Call this before anybody asks for something
  // else, or the wrong request is answered; with no request at all it throws.
  const { id } = work.db.select().from(decisions).orderBy(desc(decisions.id)).limit(1).get()!
  decide(work, String(id), accept, reason, [])
}

/**
 * Happenings count in minutes: `days(2)` is 2880.
 */
const days = (count: number) => count * 24 * 60

/** What people have paid and withdrawn. */
export function payments(db: Database): Happening[] {
  const people = peopleByName(db)
  return [
    ...[...people.values()].flatMap((giver) => paidGifts(db, giver)),
    {
      minutes: days(2),
      // Only ordered and not confirmed, which leaves one recharge unpaid in the sample world.
      happen: (work) => orderPayment(work, people.get('linxiaoxi')!, { ...order, cents: 50_00 }),
    },
    ...withdrawal(people.get('chenmo')!),
  ]
}

/** Buys just the star coins for the gifts that somebody has given, and spends them. */
function paidGifts(db: Database, giver: User): Happening[] {
  // Oldest first, because `given[0]` below has to be the earliest gift.
  const given = db
    .select({ record: gift_records, title: gifts.title })
    .from(gift_records)
    .innerJoin(gifts, eq(gifts.gift_id, gift_records.gift_id))
    .where(eq(gift_records.giver_id, giver.id))
    .orderBy(asc(gift_records.created_at))
    .all()
    .map(({ record, title }) => ({
      minutes: (now() - record.created_at) / 60,
      cents: record.total,
      happen: (work: Work) => chargeGift(work, record, title),
    }))
  const cents = given.reduce((sum, gift) => sum + gift.cents, 0)
  // One recharge covers all gifts and comes ten minutes before the oldest. Gifts of 300 cents 500
  // minutes ago and 200 cents 100 minutes ago lead to 500 cents at 510 minutes.
  const first = {
    minutes: (given[0]?.minutes ?? 0) + 10,
    happen: (work: Work) => recharge(work, giver, cents),
  }
  // Without gifts the recharge is dropped as well, so no order over zero cents is made.
  return given.length ? [first, ...given] : []
}

/** Somebody who has withdrawn, and may do so again at once. */
function withdrawal(earner: User): Happening[] {
  const card = { type: PayoutType.bank, wechat_name: '陈默', account_number: '6299990000001234567' }
  return [
    {
      minutes: days(3),
      // Comes a day before the withdrawal, so that there is something to withdraw.
      happen: (work) => book(work, { to: earner, cents: 100_00, reason: 'desk', memo: '平台赠送' }),
    },
    {
      minutes: days(2),
      happen(work) {
        const own = eq(users.id, earner.id)
        // `earner` was read earlier and still holds the old `real_authentication`. The calls below
        // get the row that the update returns.
        const proven = work.db.update(users).set({ real_authentication: 2 }).where(own).returning().get()!
        addPayoutAccount(work, proven, { ...card, bankinfo: '示例银行北京分行' })
        // The account has to be added first, as its id is looked up here.
        withdraw(work, proven, { oid: payoutAccounts(work.db, proven)[0]!.id, money: 50 })
      },
    },
    {
      minutes: days(1),
      // Answers the newest request, so no other happening may ask for a decision in the day
      // between.
      happen: (work) => answer(work, true),
    },
  ]
}

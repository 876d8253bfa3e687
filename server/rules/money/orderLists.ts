import { and, desc, eq, gt, inArray, lt, type SQL, sql } from 'drizzle-orm'
import { currencies, type Currency } from '#contract/money'
import { type CoinLedgerRow, OrderList, type OrderListRow } from '#contract/orderLists'
import type { Database } from '../../database'
import { pageOf, type Paging } from '../../queries'
import { holds, ledger } from '../../tables/ledger'
import { recharges } from '../../tables/recharges'
import type { User } from '../../tables/users'
import { withdrawals } from '../../tables/withdrawals'
import { isTradeNumber, reasonsIn } from './ledger'

interface Wanted {
  /** One of `OrderList`. */
  code: number
  /** Whether the user pays or is paid. */
  outgoing: boolean
}

/** The movements of a user's balances that a list shows. Rebates have pages of their own. */
const movements = ({ id }: User, { code, outgoing }: Wanted) =>
  and(
    eq(ledger.user_id, id),
    inArray(ledger.reason, reasonsIn(code)),
    inArray(ledger.currency, currencies),
    (outgoing ? lt : gt)(ledger.after, ledger.before),
  )

/** Star coins before and after each movement, the newest first. */
export function coinMovements(db: Database, user: User, wanted: Wanted, paging: Paging) {
  const rows = db.select().from(ledger).where(movements(user, wanted)).orderBy(desc(ledger.id))
  const page = pageOf(db, rows, paging)
  const data = page.data.map(({ id, created_at, before, after, memo }): CoinLedgerRow => ({
    id: String(id),
    createtime: created_at,
    memo,
    before: before / 100,
    after: after / 100,
  }))
  return { ...page, data }
}

/**
 * What a list shows beside the movements: what isn't paid yet. Recharges and withdrawals are all here, also when they
 * are paid, since a recharge may move the balance of somebody else.
 */
function orders({ id }: User, { code, outgoing }: Wanted): SQL {
  const reasons = reasonsIn(code)
  if (code === OrderList.recharge)
    return outgoing
      ? sql`select trade_no, trade_no, state, title || iif(state = 2, '（未通过，已退回）', ''), money, 'account_money', created_at
          from ${withdrawals} where user_id = ${id}`
      : sql`select trade_no, trade_no, paid_at is not null, title, money, 'account_money', created_at
          from ${recharges} where user_id = ${id}`
  return outgoing
    ? sql`select trade_no, trade_no, 0, title, money, 'account_money', created_at
        from ${recharges} where user_id = ${id} and paid_at is null and goods in ${reasons}`
    : // What is in a red packet shows once it is opened.
      sql`select subject, subject, 0, memo, "left", currency, created_at
        from ${holds} where other_id = ${id} and "left" > 0 and reason in ${reasons} and reason <> 'red_packet'`
}

/** What a user has paid or was paid, and what is still to be paid; the newest first. `state` narrows it down. */
export function orderList(
  db: Database,
  user: User,
  { state, ...wanted }: Wanted & { state?: number },
  paging: Paging,
) {
  // Those of the first list stand among the orders.
  const others =
    wanted.code === OrderList.recharge
      ? sql`${ledger.reason} <> 'withdrawal' and ${ledger.other_id} is not ${user.id}`
      : undefined
  const all = sql`(
    select cast(id as text) as id, subject as trade_no, 1 as state, memo as title, abs(after - before) as cents,
      currency, created_at
    from ${ledger} where ${and(movements(user, wanted), others)}
    union all ${orders(user, wanted)})`
  const rows = db
    .select({
      id: sql<string>`id`,
      trade_no: sql<string>`trade_no`,
      state: sql<number>`state`,
      title: sql<string>`title`,
      cents: sql<number>`cents`,
      currency: sql<Currency>`currency`,
      createtime: sql<number>`created_at`,
    })
    .from(all)
    .where(state === undefined ? undefined : sql`state = ${state}`)
    .orderBy(sql`created_at desc, id desc`)
  const page = pageOf(db, rows, paging)
  const data = page.data.map(({ cents, trade_no, ...row }): OrderListRow => ({
    ...row,
    trade_no: isTradeNumber(trade_no) ? trade_no : `${row.createtime}${row.id.padStart(9, '0')}`,
    money: cents / 100,
  }))
  return { ...page, data }
}

import { sql } from 'drizzle-orm'
import { check, index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { currencies } from '#contract/money'
import { userId, users } from './users'

const reason = (category: 0 | 1 | 2 | 3 | 4 | 5, event = 0) => ({ category, event })

/**
 * What money moves for, with the order list that shows it (1 recharges and withdrawals, 2 calls and rooms,
 * 3 gifts and red packets, 4 tasks, 5 others, 0 none) and the code by which balance histories name it, if they do.
 */
export const reasons = {
  recharge: reason(1),
  withdrawal: reason(1),
  /** A present of the operator. */
  desk: reason(1),
  call: reason(2),
  room: reason(2),
  gift: reason(3),
  red_packet: reason(3),
  task: reason(4),
  sign_in: reason(4, 50),
  daily_task: reason(4, 53),
  mentor_order: reason(5),
  mentor_fee: reason(5),
  star_shop: reason(5, 70),
  /** More people on the photo wall. */
  photo_wall: reason(5),
  /** Time in the match-three game. */
  match_three: reason(5),
  reward_task: reason(4),
  /** Star coins for a purse that once paid for reward tasks. */
  task_money: reason(4),
  rebate: reason(0),
  rebate_payout: reason(0),
}
export type Reason = keyof typeof reasons

/** Rebates have a purse of their own beside the balances that the wallet shows. */
export const purses = [...currencies, 'rebates'] as const
export type Purse = (typeof purses)[number]

/** Each change of a balance, in cents. Only `book` writes here. */
export const ledger = sqliteTable(
  'ledger',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    currency: text({ enum: purses }).notNull(),
    before: integer().notNull(),
    /** In a user's newest row this is the balance. */
    after: integer().notNull(),
    reason: text().$type<Reason>().notNull(),
    /** What exactly it was for: the number of the order, gift record, red packet… that the reason speaks of. */
    subject: text().notNull().default(''),
    /** Whom the money came from or was meant for. */
    other_id: integer().references(() => users.id),
    memo: text().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [
    index('ledger_balance').on(table.user_id, table.currency, table.id),
    check('ledger_without_debts', sql`${table.after} >= 0`),
  ],
)

/**
 * Time that somebody is paying for, such as a call: one at most. What it has cost so far is still in the balance, but
 * can't be spent on anything else.
 */
export const meters = sqliteTable('meters', {
  user_id: userId().primaryKey(),
  /** Cents a minute. */
  price: integer().notNull(),
  started_at: integer().notNull(),
})

/** Money that has left its payer's balance and waits for a result. */
export const holds = sqliteTable(
  'holds',
  {
    reason: text().$type<Reason>().notNull(),
    subject: text().notNull(),
    user_id: userId(),
    other_id: integer().references(() => users.id),
    currency: text({ enum: purses }).notNull(),
    /** Cents that are still waiting. */
    left: integer().notNull(),
    memo: text().notNull().default(''),
    created_at: integer().notNull().default(0),
  },
  (table) => [
    primaryKey({ columns: [table.reason, table.subject] }),
    index('holds_other').on(table.other_id, table.left),
  ],
)

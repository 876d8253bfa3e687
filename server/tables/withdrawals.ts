import { index, integer, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Where users have their money sent. */
export const payout_accounts = sqliteTable(
  'payout_accounts',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    /** One of `PayoutType`. */
    type: integer().notNull(),
    /** Whose account it is. */
    wechat_name: text().notNull(),
    /** The number of the bank card, or by what the payment app knows its user; enciphered. */
    account_number: text().notNull(),
    /** Bank and branch. */
    bankinfo: text().notNull().default(''),
    /** When it was added or last paid to. */
    used_at: integer().notNull(),
  },
  (table) => [uniqueIndex('payout_accounts_number').on(table.user_id, table.type, table.account_number)],
)

/** Star coins that users turn back into money. */
export const withdrawals = sqliteTable(
  'withdrawals',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    trade_no: text().notNull().unique(),
    user_id: userId(),
    title: text().notNull(),
    /** Cents that have left the balance, and how many of them the service keeps. */
    money: integer().notNull(),
    fee: integer().notNull(),
    /** Whom the operator pays, in readable lines, enciphered. It outlives the payout account. */
    payee: text().notNull(),
    /** 0 waits for the operator, 1 paid out, 2 refused. */
    state: integer().notNull().default(0),
    created_at: integer().notNull(),
  },
  (table) => [index('withdrawals_user').on(table.user_id, table.created_at)],
)

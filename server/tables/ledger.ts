import { sql } from 'drizzle-orm'
import { check, index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { users } from './users'

/** Star coins, star diamonds and stars, by their names in the account record. */
const currencies = ['account_money', 'account_diamond_currency', 'account_common_virtual_price'] as const
export type Currency = (typeof currencies)[number]

/** What a movement of money was for. */
const reasons = ['recharge', 'gift', 'desk'] as const
export type Reason = (typeof reasons)[number]

/** Each change of a balance, in cents. Only `book` writes here. */
export const ledger = sqliteTable(
  'ledger',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    currency: text({ enum: currencies }).notNull(),
    before: integer().notNull(),
    /** In a user's newest row this is the balance. */
    after: integer().notNull(),
    reason: text({ enum: reasons }).notNull(),
    memo: text().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [
    index('ledger_balance').on(table.user_id, table.currency, table.id),
    check('ledger_without_debts', sql`${table.after} >= 0`),
  ],
)

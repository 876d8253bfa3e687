import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Orders that a payment app pays: star coins, or what is bought with them as soon as they are there. */
export const recharges = sqliteTable(
  'recharges',
  {
    trade_no: text().primaryKey(),
    /** Who pays, and who gets the coins. */
    user_id: userId(),
    receiver_id: userId(),
    /** What follows from the payment, see `server/rules/money/payments.ts`. */
    goods: text({ enum: ['coins', 'mentor_order'] })
      .notNull()
      .default('coins'),
    title: text().notNull(),
    memo: text().notNull(),
    /** Cents. */
    money: integer().notNull(),
    /** 1 Alipay, 2 WeChat Pay. */
    pay_type: integer().notNull(),
    created_at: integer().notNull(),
    /** The coins were booked then. */
    paid_at: integer(),
  },
  (table) => [index('recharges_user').on(table.user_id, table.created_at)],
)

export type Recharge = typeof recharges.$inferSelect

import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** What was answered to purchases, by the names that the phones gave them. */
export const purchases = sqliteTable(
  'purchases',
  {
    user_id: userId(),
    purchase_id: text().notNull(),
    answer: text({ mode: 'json' }).notNull(),
    created_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.user_id, table.purchase_id] }),
    index('purchases_age').on(table.created_at),
  ],
)

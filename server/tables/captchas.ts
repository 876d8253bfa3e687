import { integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'

/** The SMS code that a number may use for one purpose. A newer one takes its place. */
export const captchas = sqliteTable(
  'captchas',
  {
    mobile: text().notNull(),
    event: text().notNull(),
    code: text().notNull(),
    expires_at: integer().notNull(),
  },
  (table) => [primaryKey({ columns: [table.mobile, table.event] })],
)

import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'

/** The texts that phones have received, for the desk to show beside them. */
export const sms = sqliteTable(
  'sms',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    mobile: text().notNull(),
    /** The name of the phone that has asked for it. */
    phone: text().notNull().default(''),
    text: text().notNull(),
    code: text().notNull(),
    at: integer().notNull(),
  },
  (table) => [index('sms_mobile').on(table.mobile)],
)

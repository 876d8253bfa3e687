import { sqliteTable, text } from 'drizzle-orm/sqlite-core'

/** Single values that the desk sets and a restart must not forget. */
export const facts = sqliteTable('facts', {
  name: text().primaryKey(),
  value: text({ mode: 'json' }).notNull(),
})

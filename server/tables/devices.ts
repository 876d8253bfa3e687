import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { users } from './users'

/** A phone that takes push messages. It belongs to whoever signed in on it last. */
export const devices = sqliteTable(
  'devices',
  {
    cid: text().primaryKey(),
    user_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    registered_at: integer().notNull(),
  },
  (table) => [index('devices_user').on(table.user_id)],
)

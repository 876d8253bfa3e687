import { integer, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { users } from './users'

/** Where a user was last, in GCJ-02. */
export const positions = sqliteTable('positions', {
  user_id: integer()
    .primaryKey()
    .references(() => users.id, { onDelete: 'cascade' }),
  address: text().notNull().default(''),
  longitude: real().notNull(),
  latitude: real().notNull(),
  updated_at: integer().notNull(),
})

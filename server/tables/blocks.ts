import { integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { users } from './users'

/** Whose letters a user refuses. */
export const blocks = sqliteTable(
  'blocks',
  {
    user_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    blocked_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    created_at: integer().notNull(),
  },
  (table) => [primaryKey({ columns: [table.user_id, table.blocked_id] })],
)

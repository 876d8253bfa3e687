import { integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Whose letters a user refuses. */
export const blocks = sqliteTable(
  'blocks',
  {
    user_id: userId(),
    blocked_id: userId(),
    created_at: integer().notNull(),
  },
  (table) => [primaryKey({ columns: [table.user_id, table.blocked_id] })],
)

import { index, integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Who has looked at whose profile, and when last. */
export const visits = sqliteTable(
  'visits',
  {
    user_id: userId(),
    visitor_id: userId(),
    visited_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.user_id, table.visitor_id] }),
    index('visits_visitor').on(table.visitor_id),
  ],
)

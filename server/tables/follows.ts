import { index, integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

export const follows = sqliteTable(
  'follows',
  {
    user_id: userId(),
    followed_id: userId(),
    created_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.user_id, table.followed_id] }),
    index('follows_followed').on(table.followed_id),
  ],
)

import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** One row for each phone that is signed in. Deleting it revokes the token. */
export const sessions = sqliteTable(
  'sessions',
  {
    token_hash: text().primaryKey(),
    user_id: userId(),
    created_at: integer().notNull(),
  },
  (table) => [index('sessions_user').on(table.user_id)],
)

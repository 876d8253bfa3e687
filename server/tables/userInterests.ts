import { index, integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Who has which of the interests that `interest_arr` of a user lists. `triggers` write here. */
export const user_interests = sqliteTable(
  'user_interests',
  {
    interest_id: integer().notNull(),
    user_id: userId(),
  },
  (table) => [
    primaryKey({ columns: [table.interest_id, table.user_id] }),
    index('user_interests_user').on(table.user_id),
  ],
)

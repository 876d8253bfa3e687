import { index, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/**
 * The names of all users in small letters, from each of their characters on: "林小溪", "小溪", "溪". So an index finds
 * any part of a name. `triggers` write here.
 */
export const name_endings = sqliteTable(
  'name_endings',
  {
    ending: text().notNull(),
    user_id: userId(),
  },
  (table) => [
    primaryKey({ columns: [table.ending, table.user_id] }),
    index('name_endings_user').on(table.user_id),
  ],
)

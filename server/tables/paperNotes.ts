import { index, integer, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** When users have thrown paper notes, which they may do a few times a day. */
export const paper_notes = sqliteTable(
  'paper_notes',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    created_at: integer().notNull(),
  },
  (table) => [index('paper_notes_user').on(table.user_id, table.created_at)],
)

import { index, integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Likes and collections of what users publish. */
export const marks = sqliteTable(
  'marks',
  {
    user_id: userId(),
    /** One of `Mark`, which also tells what `target_id` is the id of. */
    classify: integer().notNull(),
    target_id: integer().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.user_id, table.classify, table.target_id] }),
    index('marks_target').on(table.classify, table.target_id),
  ],
)

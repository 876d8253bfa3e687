import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** When users have changed what may be changed a few times a month only. */
export const profile_changes = sqliteTable(
  'profile_changes',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    field: text({ enum: ['bio', 'mobile'] }).notNull(),
    changed_at: integer().notNull(),
  },
  (table) => [index('profile_changes_user').on(table.user_id, table.field, table.changed_at)],
)

import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId, users } from './users'

/** What has happened to a user, as the message centre lists it. */
export const notices = sqliteTable(
  'notices',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    /** One of `NoticeKind`. */
    classify: integer().notNull(),
    /** Whose name of now stands before the text. */
    by_id: integer().references(() => users.id),
    memo: text().notNull(),
    /** How often it was opened; 0 is unread. */
    click_num: integer().notNull().default(0),
    /** Names what can happen again but is told once, such as a follow. */
    event: text().unique(),
    createtime: integer().notNull(),
  },
  (table) => [index('notices_user').on(table.user_id, table.id)],
)

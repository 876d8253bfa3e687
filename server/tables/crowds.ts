import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { conversations } from './conversations'
import { users } from './users'

/** What a group shows of itself. Its conversation is that of all members. */
export const crowds = sqliteTable('crowds', {
  session_code: integer()
    .primaryKey()
    .references(() => conversations.session_code, { onDelete: 'cascade' }),
  crowd_name: text().notNull(),
  /** A path in the bucket. */
  crowd_logo: text().notNull(),
  /** JSON text of a list of labels, each with its `title`. */
  crowd_labels: text().notNull().default(''),
  crowd_describe: text().notNull().default(''),
  /** Where its members mostly are: the code of a district. */
  area_code: text().notNull().default(''),
  /** Who runs it: whoever has opened it, until they leave. */
  creator_id: integer()
    .notNull()
    .references(() => users.id),
})

export type Crowd = typeof crowds.$inferSelect

import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Everything that letters are written in. Its number is the `session_code` of all records. */
export const conversations = sqliteTable('conversations', {
  session_code: integer().primaryKey({ autoIncrement: true }),
  /** The two users of a private conversation as "3:17", so that a pair never has a second one; none of a group. */
  pair: text().unique(),
  created_at: integer().notNull(),
})

/** Who takes part in a conversation, with what each has settled for themselves alone. */
export const members = sqliteTable(
  'members',
  {
    session_code: integer()
      .notNull()
      .references(() => conversations.session_code, { onDelete: 'cascade' }),
    user_id: userId(),
    /** The last letter that the member may see. */
    newest: integer().notNull().default(0),
    // Each holds the id of a letter, which it covers with all older ones.
    read_up_to: integer().notNull().default(0),
    /** The history before it is gone for this member. */
    emptied_up_to: integer().notNull().default(0),
    /** Letters that have stayed all the same, since their order or red packet was open. */
    kept: text({ mode: 'json' }).$type<number[]>().notNull().default([]),
    /** The row is gone from the conversation list until there is a newer letter. */
    removed_up_to: integer().notNull().default(0),
    /** Of members of groups: Unix seconds. */
    joined_at: integer().notNull().default(0),
    muted: integer({ mode: 'boolean' }).notNull().default(false),
    pinned: integer({ mode: 'boolean' }).notNull().default(false),
  },
  (table) => [
    primaryKey({ columns: [table.session_code, table.user_id] }),
    index('members_user').on(table.user_id),
  ],
)

export type Member = typeof members.$inferSelect

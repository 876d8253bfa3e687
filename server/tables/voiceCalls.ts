import { index, integer, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Voice calls between two users. */
export const calls = sqliteTable(
  'calls',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    caller_id: userId(),
    callee_id: userId(),
    /** One of `CallState`; none until the letter is there that invites to it. */
    type: integer(),
    /** When it was made, and then when the invitation was written. */
    begin_time: integer().notNull(),
    /** When the two began to talk, later by all pauses since, and when that or the invitation ended. */
    start_time: integer().notNull().default(0),
    end_time: integer().notNull().default(0),
    /** Since when not both of them can be heard: from the start, until the sound has come. */
    alone_since: integer(),
    /** Everything has happened, and a letter tells how it ended. */
    settled: integer({ mode: 'boolean' }).notNull().default(false),
  },
  (table) => [index('calls_open').on(table.settled)],
)

export type Call = typeof calls.$inferSelect

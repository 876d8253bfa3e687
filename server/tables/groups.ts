import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { conversations } from './conversations'
import { users } from './users'

/** What a group shows of itself. Its conversation is that of all members. */
export const crowds = sqliteTable(
  'crowds',
  {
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
    /** The last letter that was written there, and how many were; `triggers` count. */
    newest: integer().notNull().default(0),
    written: integer().notNull().default(0),
  },
  (table) => [
    index('crowds_area').on(table.area_code),
    index('crowds_newest').on(table.newest),
    index('crowds_written').on(table.written),
  ],
)

const session_code = () =>
  integer()
    .notNull()
    .references(() => crowds.session_code, { onDelete: 'cascade' })

// Groups are found by these. `triggers` write them.

/** The titles of their labels. */
export const crowd_labels = sqliteTable(
  'crowd_labels',
  { title: text().notNull(), session_code: session_code() },
  (table) => [
    primaryKey({ columns: [table.title, table.session_code] }),
    index('crowd_labels_crowd').on(table.session_code),
  ],
)

/** Their names, in the way of `name_endings`. */
export const crowd_endings = sqliteTable(
  'crowd_endings',
  { ending: text().notNull(), session_code: session_code() },
  (table) => [
    primaryKey({ columns: [table.ending, table.session_code] }),
    index('crowd_endings_crowd').on(table.session_code),
  ],
)

export type Crowd = typeof crowds.$inferSelect

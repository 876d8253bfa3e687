import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { devices } from './devices'

/** What the push service keeps for phones that may be offline. It goes when the phone changes hands. */
export const pushes = sqliteTable(
  'pushes',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    cid: text()
      .notNull()
      .references(() => devices.cid, { onDelete: 'cascade' }),
    title: text().notNull(),
    content: text().notNull(),
    payload: text().notNull(),
    expires_at: integer().notNull(),
  },
  (table) => [index('pushes_cid').on(table.cid), index('pushes_expires').on(table.expires_at)],
)

import { primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'

/** Events that phones have asked to announce, so that each is announced once. */
export const announcements = sqliteTable(
  'announcements',
  {
    /** What happened: "user_get_gift". */
    code: text().notNull(),
    event_id: text().notNull(),
  },
  (table) => [primaryKey({ columns: [table.code, table.event_id] })],
)

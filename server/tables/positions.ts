import { index, integer, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** About where a user was last, in GCJ-02. */
export const positions = sqliteTable(
  'positions',
  {
    user_id: userId().primaryKey(),
    address: text().notNull().default(''),
    longitude: real().notNull(),
    latitude: real().notNull(),
    /** In which cell of the map that is, see `server/rules/people/positions.ts`. */
    cell: text().notNull().default(''),
    updated_at: integer().notNull(),
  },
  // Thousands of people may be near a place: it holds all that is asked of them.
  (table) => [index('positions_cell').on(table.cell, table.updated_at, table.longitude, table.latitude)],
)

import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** How users present themselves to those who look for a partner. */
export const matchmaking = sqliteTable(
  'matchmaking',
  {
    user_id: userId().primaryKey(),
    delisting_portrait: text().notNull(),
    delisting_name: text().notNull(),
    delisting_duties: text().notNull(),
    delisting_bio: text().notNull(),
    delisting_describe: text().notNull(),
    delisting_marriage: integer().notNull(),
    delisting_height: integer().notNull(),
    delisting_education: integer().notNull(),
    delisting_income: integer().notNull(),
    delisting_sound: text().notNull(),
    delisting_area_code: text().notNull(),
    delisting_address: text().notNull(),
    delisting_province_name: text().notNull(),
    delisting_city_name: text().notNull(),
    delisting_area_name: text().notNull(),
    /** When the profile was begun. */
    created_at: integer().notNull().default(0),
  },
  (table) => [index('matchmaking_newest').on(table.created_at, table.user_id)],
)

import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** How far users have looked through the photo wall. */
export const photo_walls = sqliteTable('photo_walls', {
  user_id: userId().primaryKey(),
  /** When the day began that the next four are about. */
  day: integer().notNull(),
  refreshes: integer().notNull().default(0),
  /** Behind which users the people of the day begin, and the next ones. */
  first: integer().notNull(),
  next: integer().notNull(),
  /** Who was shown, by their internal numbers. */
  shown: text({ mode: 'json' }).$type<number[]>().notNull().default([]),
  /** Refreshes that were bought and have brought nobody yet. */
  bought: integer().notNull().default(0),
})

import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { StarTaskCode } from '#contract/stars'
import { userId } from './users'

/** When a user last did what a task asks for, and last collected its stars. Either may be 0. */
export const star_tasks = sqliteTable(
  'star_tasks',
  {
    user_id: userId(),
    task: text().$type<StarTaskCode>().notNull(),
    finished_at: integer().notNull().default(0),
    collected_at: integer().notNull().default(0),
  },
  (table) => [primaryKey({ columns: [table.user_id, table.task] })],
)

/** Coupons that users hold. */
export const coupons = sqliteTable(
  'coupons',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    /** What it is, by its number in the star shop. */
    item_id: integer().notNull(),
    createtime: integer().notNull(),
    endtime: integer().notNull(),
  },
  (table) => [index('coupons_user').on(table.user_id, table.endtime)],
)

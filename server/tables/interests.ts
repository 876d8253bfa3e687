import { index, integer, sqliteTable, text, unique } from 'drizzle-orm/sqlite-core'

export const interest_groups = sqliteTable('interest_groups', {
  id: integer().primaryKey({ autoIncrement: true }),
  title: text().notNull(),
  remark: text().notNull(),
  icon: text().notNull(),
})

/** What users can be interested in. `interest_arr` of a user holds copies. */
export const interests = sqliteTable(
  'interests',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    group_id: integer()
      .notNull()
      .references(() => interest_groups.id),
    title: text().notNull(),
    /** When a user last added it; 0 for those that everybody finds in any case. */
    added_at: integer().notNull().default(0),
  },
  (table) => [unique().on(table.group_id, table.title), index('interests_added').on(table.added_at)],
)

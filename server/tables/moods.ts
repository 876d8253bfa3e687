import { sql } from 'drizzle-orm'
import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** The tags that users can show their mood with, and label groups. `use_label` of a user names one by its title. */
export const moods = sqliteTable(
  'moods',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    title: text().notNull().unique(),
    /** How many users and groups carry it; `triggers` count. */
    use_number: integer().notNull().default(0),
    /** 1: it stays, even if nobody has it. */
    lasting: integer().notNull().default(0),
  },
  (table) => [index('moods_rank').on(sql`${table.use_number} desc`, table.id)],
)

/** Which tags stand in a user's own list. */
export const own_moods = sqliteTable(
  'own_moods',
  {
    user_id: userId(),
    mood_id: integer()
      .notNull()
      .references(() => moods.id, { onDelete: 'cascade' }),
    created_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.user_id, table.mood_id] }),
    index('own_moods_mood').on(table.mood_id),
  ],
)

import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { rooms } from './rooms'
import { userId } from './users'

/** What can be ordered in song rooms. */
export const songs = sqliteTable('songs', {
  id: integer().primaryKey({ autoIncrement: true }),
  /** Its list. */
  category: text().notNull(),
  title: text().notNull(),
  /** Who made it known. */
  nickname: text().notNull(),
  /** Cents for one. */
  skill_price: integer().notNull(),
  skill_number: integer().notNull().default(1),
  skill_unit: text().notNull().default('首'),
})

export const song_orders = sqliteTable(
  'song_orders',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    room_num: integer()
      .notNull()
      .references(() => rooms.room_num, { onDelete: 'cascade' }),
    user_id: userId(),
    /** How many songs it is. */
    number: integer().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [
    index('song_orders_room').on(table.room_num, table.created_at),
    index('song_orders_user').on(table.user_id),
  ],
)

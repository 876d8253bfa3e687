import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { users } from './users'

export const games = sqliteTable('games', {
  id: integer().primaryKey({ autoIncrement: true }),
  /** The group of games that it is listed in. */
  group_title: text().notNull(),
  title: text().notNull(),
  /** Pictures that ship with the server. */
  cate_logo: text().notNull(),
  card_bj: text().notNull(),
})

/** What a user tells others about the way they play a game. */
export const game_cards = sqliteTable(
  'game_cards',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    category_id: integer()
      .notNull()
      .references(() => games.id),
    game_nickname: text().notNull(),
    game_platform_name: text().notNull().default(''),
    game_server_name: text().notNull().default(''),
    game_area_name: text().notNull().default(''),
    game_level_name: text().notNull().default(''),
    /** 0 no mentor, 1 mentor, 3 applied for it. */
    is_mentor: integer().notNull().default(0),
  },
  (table) => [index('game_cards_user').on(table.user_id)],
)

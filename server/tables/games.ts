import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { type CardColumn, cardColumns } from '#contract/gameCards'
import { userId } from './users'

export const games = sqliteTable('games', {
  id: integer().primaryKey({ autoIncrement: true }),
  /** The group of games that it is listed in. */
  group_title: text().notNull(),
  title: text().notNull(),
  /** Pictures that ship with the server. */
  cate_logo: text().notNull(),
  card_bj: text().notNull(),
  /** What a card of this game tells, besides the player's name. */
  use_column: text({ mode: 'json' }).$type<CardColumn[]>().notNull().default([]),
})

/** What players of a game can choose for a column of their card. */
export const game_values = sqliteTable(
  'game_values',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    game_id: integer()
      .notNull()
      .references(() => games.id, { onDelete: 'cascade' }),
    column: text({ enum: cardColumns }).notNull(),
    title: text().notNull(),
  },
  (table) => [index('game_values_game').on(table.game_id)],
)

/** What a user tells others about the way they play a game. A column that the game doesn't use is 0 and empty. */
export const game_cards = sqliteTable(
  'game_cards',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    category_id: integer()
      .notNull()
      .references(() => games.id),
    game_nickname: text().notNull(),
    game_platform: integer().notNull().default(0),
    game_platform_name: text().notNull().default(''),
    game_server: integer().notNull().default(0),
    game_server_name: text().notNull().default(''),
    game_area: integer().notNull().default(0),
    game_area_name: text().notNull().default(''),
    game_level: integer().notNull().default(0),
    game_level_name: text().notNull().default(''),
    game_require: integer().notNull().default(0),
    game_require_name: text().notNull().default(''),
  },
  (table) => [
    index('game_cards_user').on(table.user_id),
    index('game_cards_category').on(table.category_id, table.id),
  ],
)

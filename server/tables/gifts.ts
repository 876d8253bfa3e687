import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { users } from './users'

export const gifts = sqliteTable('gifts', {
  gift_id: text().primaryKey(),
  /** The list it stands in: 0 orders in rooms, 1 gift sheet, 2 greetings, 10 backpack. */
  classify: integer().notNull(),
  /** Its place in that list. */
  position: integer().notNull(),
  title: text().notNull(),
  /** Cents for one. */
  price: integer().notNull(),
  /** The number that a greeting starts with. */
  buy_number: integer().notNull().default(1),
  /** Files under `/assets/gifts/`. */
  image: text().notNull(),
  animation: text().notNull(),
})

/** Gifts that have been paid for. */
export const gift_records = sqliteTable(
  'gift_records',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    gift_id: text()
      .notNull()
      .references(() => gifts.gift_id),
    giver_id: integer()
      .notNull()
      .references(() => users.id, { onDelete: 'cascade' }),
    /** Nobody where it was for all who were present. */
    receiver_id: integer().references(() => users.id, { onDelete: 'cascade' }),
    number: integer().notNull(),
    /** Cents for all of them. */
    total: integer().notNull(),
    /** Where it was given, see `giftScenes`, and the conversation or post there. */
    scene: integer().notNull(),
    scene_id: text().notNull(),
    /** A letter has carried it. */
    in_letter: integer({ mode: 'boolean' }).notNull().default(false),
    /** The receiver has seen its animation. */
    viewed: integer({ mode: 'boolean' }).notNull().default(false),
    created_at: integer().notNull(),
  },
  (table) => [
    index('gift_records_receiver').on(table.receiver_id, table.viewed),
    index('gift_records_giver').on(table.giver_id, table.receiver_id),
    index('gift_records_scene').on(table.scene, table.scene_id),
  ],
)

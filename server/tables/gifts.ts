import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId, users } from './users'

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
    giver_id: userId(),
    /** Nobody where it was for all who were present. */
    receiver_id: integer().references(() => users.id, { onDelete: 'cascade' }),
    number: integer().notNull(),
    /** Cents for all of them. */
    total: integer().notNull(),
    /** Cents that an order hasn't cost: all of them while it waits, and in the end what came back. */
    returned: integer().notNull().default(0),
    /** Where it was given, see `giftScenes`, and the conversation or post there. */
    scene: integer().notNull(),
    scene_id: text().notNull(),
    /** What it is for, see `RoomOrderEvent`. */
    event: integer().notNull().default(0),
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

/** Who does what was ordered with a gift in a voice room. An order without anybody waits for its dispatch. */
export const order_workers = sqliteTable(
  'order_workers',
  {
    gift_record_id: integer()
      .notNull()
      .references(() => gift_records.id, { onDelete: 'cascade' }),
    user_id: userId(),
    /** For so many services, at so many cents each. */
    number: integer().notNull(),
    unit_price: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.gift_record_id, table.user_id] }),
    index('order_workers_user').on(table.user_id),
  ],
)

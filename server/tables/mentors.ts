import { index, integer, primaryKey, real, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { game_cards, games } from './games'
import { userId, users } from './users'

/** The service that a user offers, or wants to offer, with one of their game cards. */
export const mentors = sqliteTable(
  'mentors',
  {
    card_id: integer()
      .primaryKey()
      .references(() => game_cards.id, { onDelete: 'cascade' }),
    /** One of `MentorState`. */
    state: integer().notNull(),
    /** Cents for a game and for a day; the operator settles them. */
    price: integer().notNull().default(0),
    day_price: integer().notNull().default(0),
    /** A path in the bucket. */
    mentor_logo: text().notNull().default(''),
    mentor_describe: text().notNull().default(''),
    mentor_phone: text().notNull().default(''),
    /** JSON texts of the voice introduction and of the list of pictures, empty without one. */
    mentor_sound: text().notNull().default(''),
    mentor_skill_image: text().notNull().default(''),
  },
  (table) => [index('mentors_state').on(table.state, table.card_id)],
)

export const mentor_orders = sqliteTable(
  'mentor_orders',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    order_code: text().notNull().unique(),
    buyer_id: userId(),
    mentor_id: userId(),
    /** It outlives the card. */
    card_id: integer().references(() => game_cards.id, { onDelete: 'set null' }),
    category_id: integer()
      .notNull()
      .references(() => games.id),
    /** One of `OrderState`. */
    state: integer().notNull(),
    /** 0 priced by the game, 1 by the day. */
    type: integer().notNull(),
    number: integer().notNull(),
    /** Cents for one, and for all. */
    price: integer().notNull(),
    pay_money: integer().notNull(),
    /** 0 star coins, 1 WeChat Pay, 2 Alipay. */
    pay_type: integer().notNull(),
    remark: text().notNull().default(''),
    /** Missing until it is rated. */
    technical_average_score: real(),
    service_average_score: real(),
    sound_average_score: real(),
    /** A complaint, and the JSON text of its pictures and videos. */
    discribe: text().notNull().default(''),
    multi_media: text().notNull().default(''),
    createtime: integer().notNull(),
  },
  (table) => [
    index('mentor_orders_buyer').on(table.buyer_id, table.id),
    index('mentor_orders_mentor').on(table.mentor_id, table.id),
    index('mentor_orders_card').on(table.card_id, table.state),
  ],
)

export type MentorOrder = typeof mentor_orders.$inferSelect

/** Buyers from whom a mentor takes no orders any more. */
export const refused_buyers = sqliteTable(
  'refused_buyers',
  {
    mentor_id: userId(),
    buyer_id: userId(),
    created_at: integer().notNull(),
  },
  (table) => [primaryKey({ columns: [table.mentor_id, table.buyer_id] })],
)

/** What buyers can say of mentors of a game in a word. */
export const rating_tags = sqliteTable(
  'rating_tags',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    category_id: integer()
      .notNull()
      .references(() => games.id, { onDelete: 'cascade' }),
    /** 0 good, 1 neutral, 2 bad. */
    type: integer().notNull(),
    title: text().notNull(),
    /** Who added it; nobody when the service did. */
    add_user_id: integer().references(() => users.id, { onDelete: 'set null' }),
    /** Gone from the lists, but still counted where it was chosen. */
    deleted: integer({ mode: 'boolean' }).notNull().default(false),
  },
  (table) => [uniqueIndex('rating_tags_title').on(table.category_id, table.type, table.title)],
)

/** The tags that a buyer has chosen for an order. */
export const order_tags = sqliteTable(
  'order_tags',
  {
    order_id: integer()
      .notNull()
      .references(() => mentor_orders.id, { onDelete: 'cascade' }),
    tag_id: integer()
      .notNull()
      .references(() => rating_tags.id, { onDelete: 'cascade' }),
  },
  (table) => [primaryKey({ columns: [table.order_id, table.tag_id] })],
)

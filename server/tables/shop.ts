import { index, integer, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

const shop = () => text({ enum: ['pdd', 'tb', 'jtt'] }).notNull()

/** Ways to a goods that earn their owner a rebate. */
export const shop_links = sqliteTable(
  'shop_links',
  {
    /** What the address of the link ends in; nobody can guess it. */
    code: text().primaryKey(),
    user_id: userId(),
    shop: shop(),
    /** The `sign` of the goods. */
    goods: text().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [uniqueIndex('shop_links_goods').on(table.user_id, table.shop, table.goods)],
)

/** The goods that users have gone to buy, as their phones tell. */
export const shop_choices = sqliteTable(
  'shop_choices',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    shop: shop(),
    /** What the phone has sent. */
    record: text({ mode: 'json' }).$type<Record<string, unknown>>().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [index('shop_choices_user').on(table.user_id)],
)

/** What was bought in the outside shops through somebody's link. */
export const shop_orders = sqliteTable(
  'shop_orders',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    order_sn: text().notNull().unique(),
    /** Whose link it was, and who gets the rebate. */
    user_id: userId(),
    shop: shop(),
    title: text().notNull(),
    /** A place in the bucket. */
    picture: text().notNull(),
    /** Cents. */
    paid: integer().notNull(),
    commission: integer().notNull(),
    /** One of `RebateState`. */
    state: integer().notNull(),
    fail_reason: text().notNull().default(''),
    created_at: integer().notNull(),
  },
  (table) => [index('shop_orders_user').on(table.user_id, table.id)],
)

export type ShopOrder = typeof shop_orders.$inferSelect

/** Rebates that users have applied to be paid. */
export const rebate_payouts = sqliteTable(
  'rebate_payouts',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    /** Cents. */
    money: integer().notNull(),
    /** One of `PayoutState`. */
    status: integer().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [index('rebate_payouts_user').on(table.user_id, table.status)],
)

/** By what the operator pays a user's rebates. */
export const payment_codes = sqliteTable('payment_codes', {
  user_id: userId().primaryKey(),
  wechat: text().notNull(),
  mobile: text().notNull(),
  /** The picture of the code: a place in the bucket. */
  picture: text().notNull(),
})

import { index, integer, primaryKey, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** What users pay others for. The money is held in the ledger under the `task_code`. */
export const tasks = sqliteTable(
  'tasks',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    task_code: text().notNull().unique(),
    /** The publisher. */
    user_id: userId(),
    task_title: text().notNull(),
    category_id: integer().notNull(),
    category_memo: text().notNull(),
    task_number: integer().notNull(),
    grant_number: integer().notNull().default(0),
    /** What an order is worth, in cents. */
    price: integer().notNull(),
    use_devices: integer().notNull(),
    people_type: integer().notNull(),
    settlement_time: integer().notNull(),
    /** Escaped HTML. */
    task_direction: text().notNull(),
    /** One of `TaskState`. */
    state: integer().notNull().default(0),
    createtime: integer().notNull(),
    /** When something happens by itself: first it is settled, then the last proofs count as approved. 0 for never. */
    due_at: integer().notNull().default(0),
  },
  (table) => [
    index('tasks_user').on(table.user_id, table.state),
    // All that the lists sort by, so that they read no long texts on the way.
    index('tasks_listed').on(
      table.state,
      table.category_id,
      table.price,
      table.grant_number,
      table.task_number,
    ),
    index('tasks_due').on(table.due_at),
  ],
)

export const task_orders = sqliteTable(
  'task_orders',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    order_sn: text().notNull().unique(),
    task_id: integer()
      .notNull()
      .references(() => tasks.id, { onDelete: 'cascade' }),
    /** The taker. */
    user_id: userId(),
    /** One of `TaskOrderState`. */
    state: integer().notNull().default(0),
    sort_num: integer().notNull(),
    apply_number: integer().notNull(),
    /** The proof and why it was refused, as escaped HTML. */
    illustrate: text().notNull().default(''),
    reasons: text().notNull().default(''),
    taken_at: integer().notNull(),
  },
  (table) => [
    uniqueIndex('task_orders_sort').on(table.task_id, table.sort_num),
    index('task_orders_user').on(table.user_id, table.state),
    index('task_orders_taker').on(table.task_id, table.user_id),
  ],
)

/** Who may take no more tasks of a publisher. */
export const task_bars = sqliteTable('task_bars', { publisher_id: userId(), user_id: userId() }, (table) => [
  primaryKey({ columns: [table.publisher_id, table.user_id] }),
  index('task_bars_user').on(table.user_id),
])

/** What users have earned by tasks in a week. */
export const task_earnings = sqliteTable(
  'task_earnings',
  {
    /** When the week began. */
    week: integer().notNull(),
    user_id: userId(),
    cents: integer().notNull(),
    orders: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.week, table.user_id] }),
    index('task_earnings_rank').on(table.week, table.cents, table.user_id),
    index('task_earnings_user').on(table.user_id),
  ],
)

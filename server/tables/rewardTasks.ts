import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

const pictures = () => text({ mode: 'json' }).$type<string[]>().notNull()

/** Small paid tasks that users offer one another. What they cost is held in the ledger. */
export const reward_tasks = sqliteTable(
  'reward_tasks',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    category_id: integer().notNull(),
    title: text().notNull(),
    steps: text().notNull(),
    /** Places in the bucket. */
    step_pictures: pictures(),
    proof: text().notNull(),
    proof_pictures: pictures(),
    message: text().notNull().default(''),
    link: text().notNull().default(''),
    /** Places that nobody holds, and whether there are any: 1 or 0. */
    left: integer().notNull(),
    open: integer().notNull().default(1),
    /** Cents a place. */
    price: integer().notNull(),
    /** An index of `periods`. */
    period: integer().notNull(),
    /** How often each user may take it: 1 once, 2 once a day, 3 again and again. */
    repeat: integer().notNull(),
    devices: text({ mode: 'json' }).$type<string[]>().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [index('reward_tasks_open').on(table.open, table.created_at)],
)

export type RewardTaskRow = typeof reward_tasks.$inferSelect

/** A place that somebody has taken. */
export const taken_tasks = sqliteTable(
  'taken_tasks',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    task_id: integer()
      .notNull()
      .references(() => reward_tasks.id, { onDelete: 'cascade' }),
    user_id: userId(),
    /** One of `TakenState`. */
    state: integer().notNull().default(0),
    created_at: integer().notNull(),
    /** When the place is free again without a proof, or the proof counts as accepted; nothing once that is decided. */
    due_at: integer(),
  },
  (table) => [
    index('taken_tasks_user').on(table.user_id, table.state, table.id),
    index('taken_tasks_task').on(table.task_id, table.user_id),
    index('taken_tasks_due').on(table.due_at),
  ],
)

export type TakenTaskRow = typeof taken_tasks.$inferSelect

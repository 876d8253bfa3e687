import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** What waits for an operator. A row goes when it is decided. */
export const decisions = sqliteTable(
  'decisions',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    /** Names the rule in `server/rules/decisions.ts` that carries the answer out. */
    kind: text({
      enum: [
        'identity',
        'mentor',
        'mentor_order',
        'region',
        'report',
        'crowd_report',
        'room_report',
        'post_for_minors',
        'suggestion',
        'task',
        'video',
        'withdrawal',
        'shop_order',
        'rebate_payout',
        'task_proof',
      ],
    }).notNull(),
    user_id: userId(),
    /** The row of another table that it is about, if any. */
    target_id: integer(),
    lines: text({ mode: 'json' }).$type<string[]>().notNull(),
    /** Paths in the bucket. */
    pictures: text({ mode: 'json' }).$type<string[]>().notNull(),
    created_at: integer().notNull(),
  },
  (table) => [index('decisions_user').on(table.user_id)],
)

export type PendingDecision = typeof decisions.$inferSelect

import { sql } from 'drizzle-orm'
import { index, integer, sqliteTable } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Everybody who has played the match-three game. */
export const match_three = sqliteTable(
  'match_three',
  {
    user_id: userId().primaryKey(),
    /** The best score, and when it was reached. */
    score: integer().notNull().default(0),
    scored_at: integer().notNull().default(0),
    /** Seconds that were bought and have not been played yet. */
    bought: integer().notNull().default(0),
  },
  (table) => [index('match_three_ranking').on(sql`${table.score} desc`, table.scored_at, table.user_id)],
)

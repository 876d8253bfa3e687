import { sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** What a user has sent for the identity check. Name and number stay enciphered. */
export const identities = sqliteTable('identities', {
  user_id: userId().primaryKey(),
  card_name: text().notNull(),
  card_number: text().notNull(),
  /** Paths in the bucket. */
  front_card: text().notNull(),
  back_card: text().notNull(),
})

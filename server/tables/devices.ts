import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { sessions } from './sessions'
import { userId } from './users'

/** A phone that takes push messages. It belongs to whoever signed in on it last, for as long as they are signed in. */
export const devices = sqliteTable(
  'devices',
  {
    cid: text().primaryKey(),
    user_id: userId(),
    registered_at: integer().notNull(),
    /** Unknown until a phone of an earlier release is back. */
    session: text().references(() => sessions.token_hash, { onDelete: 'cascade' }),
  },
  (table) => [index('devices_user').on(table.user_id), index('devices_session').on(table.session)],
)

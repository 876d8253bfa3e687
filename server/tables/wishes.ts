import { index, integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { VoiceClip } from '#contract/upload'
import { userId } from './users'

/** What people have wished for on the wish wall: in words, or spoken. */
export const wishes = sqliteTable(
  'wishes',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    /** As typed, emoji as bracket codes; empty when it is spoken. */
    text: text().notNull(),
    /** Its sound by its place in the bucket. */
    clip: text({ mode: 'json' }).$type<VoiceClip>(),
    createtime: integer().notNull(),
  },
  (table) => [index('wishes_user').on(table.user_id)],
)

import { index, integer, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { conversations } from './conversations'
import { userId } from './users'

/** Star coins that somebody shares out in a conversation. What nobody has claimed yet is held in `holds`. */
export const red_packets = sqliteTable(
  'red_packets',
  {
    /** Packets and claims share their numbers, since letters name either in one field. */
    id: integer().primaryKey(),
    session_code: integer()
      .notNull()
      .references(() => conversations.session_code, { onDelete: 'cascade' }),
    creator_id: userId(),
    /** Opens the packet, together with its number. */
    secret_code: text().notNull(),
    /** Cents of all shares. */
    total: integer().notNull(),
    /** Shares that nobody has claimed yet. */
    residue_number: integer().notNull(),
    luckwords: text().notNull(),
    /** The cover as JSON text. */
    face_gif: text().notNull().default(''),
    /** Its day is over, and the rest has gone back. */
    expired: integer({ mode: 'boolean' }).notNull().default(false),
    createtime: integer().notNull(),
  },
  (table) => [index('red_packets_due').on(table.expired, table.createtime)],
)

export type Packet = typeof red_packets.$inferSelect

export const red_packet_claims = sqliteTable(
  'red_packet_claims',
  {
    id: integer().primaryKey(),
    packet_id: integer()
      .notNull()
      .references(() => red_packets.id, { onDelete: 'cascade' }),
    user_id: userId(),
    cents: integer().notNull(),
    createtime: integer().notNull(),
  },
  (table) => [uniqueIndex('red_packet_claims_once').on(table.packet_id, table.user_id)],
)

import { isNotNull } from 'drizzle-orm'
import { index, integer, sqliteTable, text, uniqueIndex } from 'drizzle-orm/sqlite-core'
import { calls } from './voiceCalls'
import { conversations } from './conversations'
import { mentor_orders } from './mentors'
import { red_packet_claims, red_packets } from './redPackets'
import { userId, users } from './users'

/** Columns that hold JSON text are described at `ChatLetter`. */
export const letters = sqliteTable(
  'letters',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    session_code: integer()
      .notNull()
      .references(() => conversations.session_code, { onDelete: 'cascade' }),
    initiate_id: userId(),
    /** Nobody in a group. */
    accept_id: integer().references(() => users.id, { onDelete: 'cascade' }),
    memo: text().notNull().default(''),
    classname: text().notNull().default(''),
    images: text().notNull().default(''),
    pic: text().notNull().default(''),
    location: text().notNull().default(''),
    gifts: text().notNull().default(''),
    paper: text().notNull().default(''),
    share_msg: text().notNull().default(''),
    invite_msg: text().notNull().default(''),
    join_msg: text().notNull().default(''),
    /** The mentor order that the letter shows. */
    order_id: integer().references(() => mentor_orders.id, { onDelete: 'set null' }),
    mentor_order_msg: text().notNull().default(''),
    /** The voice call that the letter tells of, and what of it: one of `CallState`. */
    call_id: integer().references(() => calls.id, { onDelete: 'set null' }),
    call_type: integer(),
    /** The red packet that the letter brings or, with a claim, tells of. */
    packet_id: integer().references(() => red_packets.id, { onDelete: 'set null' }),
    claim_id: integer().references(() => red_packet_claims.id, { onDelete: 'set null' }),
    /** -1: the receiver refused it, so that only its sender sees it. */
    state: integer().notNull().default(0),
    draft_id: text(),
    createtime: integer().notNull(),
  },
  (table) => [
    index('letters_session').on(table.session_code, table.id),
    uniqueIndex('letters_draft').on(table.initiate_id, table.draft_id),
    uniqueIndex('letters_call').on(table.call_id, table.call_type).where(isNotNull(table.call_id)),
    index('letters_packet').on(table.packet_id, table.claim_id).where(isNotNull(table.packet_id)),
    index('letters_order').on(table.order_id).where(isNotNull(table.order_id)),
  ],
)

export type Letter = typeof letters.$inferSelect

import { index, integer, primaryKey, sqliteTable } from 'drizzle-orm/sqlite-core'
import { rooms } from './rooms'

const room = () =>
  integer()
    .notNull()
    .references(() => rooms.room_num, { onDelete: 'cascade' })

/** Two anchors' rooms that hear each other, and their contest. */
export const room_links = sqliteTable(
  'room_links',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    room_num: room(),
    rival_num: room(),
    start_time: integer().notNull(),
    /** 0 while it lasts. */
    end_time: integer().notNull().default(0),
    /** Since when one of the rooms has had nobody who runs it. */
    alone_since: integer(),

    /** The last contest: when it began, 0 before the first one; for how many minutes; whether gifts still count. */
    pk_start: integer().notNull().default(0),
    pk_time: integer().notNull().default(0),
    scoring: integer({ mode: 'boolean' }).notNull().default(false),
    /** Cents of gifts to the first and to the second room. */
    score: integer().notNull().default(0),
    rival_score: integer().notNull().default(0),
  },
  (table) => [
    index('room_links_open').on(table.end_time),
    index('room_links_room').on(table.room_num),
    index('room_links_rival').on(table.rival_num),
  ],
)

/** Rooms that have been invited to be linked, and have not answered yet. */
export const room_invitations = sqliteTable(
  'room_invitations',
  {
    /** Who has invited. */
    room_num: room(),
    obj_room_num: room(),
    created_at: integer().notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.room_num, table.obj_room_num] }),
    index('room_invitations_object').on(table.obj_room_num),
  ],
)

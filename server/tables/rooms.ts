import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { LinkSettings, RoomBackground } from '#contract/rooms'
import { games } from './games'
import { userId } from './users'

export const room_categories = sqliteTable('room_categories', {
  id: integer().primaryKey({ autoIncrement: true }),
  title: text().notNull(),
  /** A path on the app server. */
  image: text().notNull(),
  /** One of `RoomTemplate`. */
  template_id: integer().notNull(),
  /** The game that its rooms are about, if any. */
  game_id: integer().references(() => games.id),
})

export const rooms = sqliteTable(
  'rooms',
  {
    room_num: integer().primaryKey(),
    category_id: integer()
      .notNull()
      .references(() => room_categories.id),
    title: text().notNull(),
    describe: text().notNull().default(''),
    pic: text().notNull(),
    wheat_num: integer().notNull().default(8),
    /** What a minute with an open microphone costs, in cents. */
    use_wheat_money: integer().notNull(),
    /** Newest first. */
    room_bj: text({ mode: 'json' }).$type<RoomBackground[]>().notNull().default([]),
    link_settings: text({ mode: 'json' }).$type<LinkSettings>().notNull().default({
      gender_preference: 0,
      age_preference: 0,
      area_preference: 0,
      no_accept_stranger_invit: 0,
      no_accept_audience_invit: 0,
      no_accept_friend_invit: 0,
      pk_time: 2,
    }),
    /** When somebody has entered last. */
    visited_at: integer().notNull().default(0),
  },
  (table) => [
    index('rooms_category').on(table.category_id, table.visited_at),
    index('rooms_visited').on(table.visited_at),
  ],
)

const room_num = () =>
  integer()
    .notNull()
    .references(() => rooms.room_num, { onDelete: 'cascade' })

/** Who runs a room, and who offers services there. */
export const room_staff = sqliteTable(
  'room_staff',
  {
    room_num: room_num(),
    user_id: userId(),
    /** One of `RoomGroup`. */
    group_id: integer().notNull(),
    /** What others pay for the service, and what the user pays for a minute with an open microphone, in cents. */
    unit_price: integer().notNull().default(0),
    use_wheat_money: integer().notNull().default(0),
  },
  (table) => [
    primaryKey({ columns: [table.room_num, table.user_id] }),
    index('room_staff_user').on(table.user_id),
  ],
)

/** Who may not speak in a room, or not even enter it. */
export const room_bans = sqliteTable(
  'room_bans',
  {
    room_num: room_num(),
    user_id: userId(),
    kind: text({ enum: ['speak', 'enter'] }).notNull(),
  },
  (table) => [
    primaryKey({ columns: [table.room_num, table.user_id, table.kind] }),
    index('room_bans_user').on(table.user_id),
  ],
)

/** Who sits where. */
export const room_seats = sqliteTable(
  'room_seats',
  {
    room_num: room_num(),
    /** 0 to 9, or `HOST_SEAT`. */
    place: integer().notNull(),
    user_id: userId(),
    microphone: integer({ mode: 'boolean' }).notNull().default(false),
  },
  (table) => [
    primaryKey({ columns: [table.room_num, table.place] }),
    index('room_seats_user').on(table.user_id),
  ],
)

/** Microphones that were paid for. */
export const voice_records = sqliteTable(
  'voice_records',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    room_num: room_num(),
    user_id: userId(),
    /** The seat that it was opened on. */
    wheat_num: integer().notNull(),
    start_time: integer().notNull(),
    /** 0 while it is open. */
    end_time: integer().notNull().default(0),
  },
  (table) => [index('voice_records_open').on(table.end_time), index('voice_records_user').on(table.user_id)],
)

/** Who was in a room, and for how long. */
export const room_stays = sqliteTable(
  'room_stays',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    room_num: room_num(),
    user_id: userId(),
    start_time: integer().notNull(),
    /** 0 while it lasts. */
    end_time: integer().notNull().default(0),
  },
  (table) => [index('room_stays_user').on(table.user_id, table.end_time)],
)

/** What was written in a room lately, for phones that were out of reach. */
export const room_comments = sqliteTable(
  'room_comments',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    room_num: room_num(),
    user_id: userId(),
    text: text().notNull(),
    /** A picture by its place; empty without one. */
    images: text().notNull().default(''),
    created_at: integer().notNull(),
  },
  (table) => [
    index('room_comments_room').on(table.room_num, table.id),
    index('room_comments_age').on(table.created_at),
    index('room_comments_user').on(table.user_id),
  ],
)

import { sql } from 'drizzle-orm'
import { type AnySQLiteColumn, index, integer, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { Settings } from '#contract/user'

export const users = sqliteTable(
  'users',
  {
    /** The internal number; everybody else knows a user by `waste_id`. */
    id: integer().primaryKey({ autoIncrement: true }),
    waste_id: integer().notNull().unique(),
    openid: text().notNull().unique(),
    username: text().unique(),
    password_hash: text(),
    /** What a shop may ask for before it takes a payment. */
    payment_password_hash: text(),
    mobile: text().unique(),

    nickname: text().notNull(),
    nickname_wechat: text().notNull().default(''),
    nickname_free_count: integer().notNull().default(1),
    avatar: text().notNull(),
    gender: integer().notNull().default(0),
    personal_center_bj: text().notNull().default(''),
    use_label: text().notNull().default(''),
    sound_video: text().notNull().default(''),
    sound_video_count: integer().notNull().default(3),
    bio: text().notNull().default(''),
    birthday: text().notNull().default(''),
    university_name: text().notNull().default(''),
    area_code: text().notNull().default(''),
    address: text().notNull().default(''),
    province_name: text().notNull().default(''),
    city_name: text().notNull().default(''),
    area_name: text().notNull().default(''),
    /** JSON texts of the album's pictures and of the chosen interests. */
    atlas: text().notNull().default(''),
    interest_arr: text().notNull().default(''),

    /** Points, from which the levels follow. */
    common_score: integer().notNull().default(0),
    chatroom_noble_score: integer().notNull().default(0),
    liveroom_noble_score: integer().notNull().default(0),

    /** The last sign-in for the day, and how many days in a row that made. */
    signed_at: integer().notNull().default(0),
    sign_days: integer().notNull().default(0),

    /** What others pay to talk with the user, in cents a minute. */
    personal_voice_price: integer().notNull().default(100),
    /** What the user earns of the price of a task. */
    task_ratio: real().notNull().default(1),
    real_authentication: integer().notNull().default(0),
    young_type: integer().notNull().default(0),
    recommend_first_login: integer().notNull().default(0),
    /** With the password of youth mode, enciphered, which `settingsOf` keeps from all phones. */
    sets: text({ mode: 'json' })
      .$type<Partial<Settings> & { young_password?: string }>()
      .notNull()
      .default({}),
    /** Who brought the user here, as the user says. */
    referrer_id: integer().references((): AnySQLiteColumn => users.id),
    created_at: integer().notNull(),
    /** When the user closed the account; 0 while it is open. */
    closed_at: integer().notNull().default(0),
  },
  (table) => [
    index('users_city').on(table.city_name),
    index('users_referrer').on(table.referrer_id),
    index('users_photos')
      .on(table.id)
      .where(sql`${table.atlas} <> ''`),
    index('users_photos_by_gender')
      .on(table.gender, table.id)
      .where(sql`${table.atlas} <> ''`),
    index('users_photos_by_city')
      .on(table.city_name, table.id, table.gender)
      .where(sql`${table.atlas} <> ''`),
  ],
)

export type User = typeof users.$inferSelect

/** A column of another table that names a user, with whom its rows go. */
export const userId = () =>
  integer()
    .notNull()
    .references(() => users.id, { onDelete: 'cascade' })

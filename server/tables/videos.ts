import { index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Short videos. Files are kept by their places in the bucket. */
export const videos = sqliteTable(
  'videos',
  {
    /** Never used again, since phones and marks remember it. */
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    title: text().notNull().default(''),
    describe: text().notNull().default(''),
    video_url: text().notNull(),
    /** The cover that the uploader chose, if any, and the one that the server made. */
    cover_url: text().notNull().default(''),
    video_image_url: text().notNull(),
    video_width: integer().notNull().default(0),
    video_height: integer().notNull().default(0),
    video_series_id: integer().references(() => video_series.id),
    /** Its place in the series, from 1. */
    sort_num: integer().notNull().default(0),
    share_number: integer().notNull().default(0),
    /** Until the operator has let it through, only its uploader sees it. */
    approved: integer({ mode: 'boolean' }).notNull().default(false),
    createtime: integer().notNull(),
  },
  (table) => [
    index('videos_user').on(table.user_id, table.approved),
    index('videos_series').on(table.video_series_id),
    index('videos_approved').on(table.approved),
  ],
)

export const video_series = sqliteTable(
  'video_series',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    name: text().notNull().unique(),
    /** When a user has added it last; 0 for those of the service. */
    added_at: integer().notNull().default(0),
  },
  (table) => [index('video_series_added_at').on(table.added_at)],
)

export const video_keywords = sqliteTable(
  'video_keywords',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    name: text().notNull().unique(),
    /** When a user has added it last; 0 for those of the service. */
    added_at: integer().notNull().default(0),
  },
  (table) => [index('video_keywords_added_at').on(table.added_at)],
)

export const keywords_of_videos = sqliteTable(
  'keywords_of_videos',
  {
    video_id: integer()
      .notNull()
      .references(() => videos.id, { onDelete: 'cascade' }),
    keyword_id: integer()
      .notNull()
      .references(() => video_keywords.id, { onDelete: 'cascade' }),
    /** The order in which they were chosen. */
    position: integer().notNull(),
  },
  (table) => [primaryKey({ columns: [table.video_id, table.keyword_id] })],
)

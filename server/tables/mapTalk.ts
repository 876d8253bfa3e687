import { index, integer, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { MapLabel, MapPicture } from '#contract/mapTalk'
import { userId } from './users'

/** What users have published at places on the map. */
export const map_messages = sqliteTable(
  'map_messages',
  {
    /** Never used again, since phones and marks remember it. */
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    title: text().notNull(),
    cate_id: integer().notNull(),
    /** As they were called then. */
    label_ids: text({ mode: 'json' }).$type<MapLabel[]>().notNull(),
    pic: text({ mode: 'json' }).$type<MapPicture[]>().notNull(),
    describe: text().notNull(),
    address: text().notNull(),
    city_code: text().notNull(),
    longitude: real().notNull(),
    latitude: real().notNull(),
    /** In which cell of the map that is, see `server/rules/people/positions.ts`. */
    cell: text().notNull().default(''),
    createtime: integer().notNull(),
  },
  (table) => [
    index('map_messages_user').on(table.user_id, table.id),
    index('map_messages_cell').on(table.cell, table.createtime),
  ],
)

import { type AnySQLiteColumn, index, integer, primaryKey, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { userId } from './users'

/** Comments on posts, videos and messages on the map, and their replies. */
export const comments = sqliteTable(
  'comments',
  {
    /** One row of numbers for all that can be commented on. */
    id: integer().primaryKey({ autoIncrement: true }),
    /** One of `Commented`, which also tells what `target_id` is the id of. */
    use_type: integer().notNull(),
    target_id: integer().notNull(),
    /** The comment that it replies to; none for a comment on the thing itself. */
    parent_id: integer().references((): AnySQLiteColumn => comments.id, { onDelete: 'cascade' }),
    user_id: userId(),
    /** As typed, emoji as bracket codes. */
    describe: text().notNull(),
    /** A picture or GIF by its place; empty without one. */
    images: text().notNull().default(''),
    createtime: integer().notNull(),
  },
  (table) => [
    index('comments_target').on(table.use_type, table.target_id),
    index('comments_parent').on(table.parent_id),
    index('comments_user').on(table.user_id),
  ],
)

export const comment_likes = sqliteTable(
  'comment_likes',
  {
    comment_id: integer()
      .notNull()
      .references(() => comments.id, { onDelete: 'cascade' }),
    user_id: userId(),
    /** 0 for likes from before their times were kept. */
    created_at: integer().notNull().default(0),
  },
  (table) => [
    primaryKey({ columns: [table.comment_id, table.user_id] }),
    index('comment_likes_user').on(table.user_id),
  ],
)

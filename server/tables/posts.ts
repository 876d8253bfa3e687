/*
 * Declares the tables behind the public feed: posts, topics, and two link tables, one from posts
 * to topics and one from users to the topics they follow. Neither a post nor a topic lists the
 * other, so finding a post's topics or a topic's posts goes through `article_topics`. Deleting a
 * post or a topic takes its link rows along, which SQLite does only while foreign keys are
 * enforced on the connection.
 */
import { index, integer, primaryKey, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { Media } from '#contract/posts'
import { userId, users } from './users'

/** The posts of the public feed. */
export const articles = sqliteTable(
  'articles',
  {
    /** Never used again, since phones and marks remember it. */
    id: integer().primaryKey({ autoIncrement: true }),
    user_id: userId(),
    createtime: integer().notNull(),
    /** Escaped HTML. */
    describe: text().notNull().default(''),
    pic: text({ mode: 'json' }).$type<Media[]>().notNull().default([]),
    /** One of `Visibility`. */
    is_all: integer().notNull().default(1),
    is_talk: integer().notNull().default(1),
    is_share: integer().notNull().default(1),
    is_download: integer().notNull().default(1),
    is_copyright: integer().notNull().default(0),
    share_number: integer().notNull().default(0),
    city: text().notNull().default(''),
    citycode: text().notNull().default(''),
    address: text().notNull().default(''),
    longitude: real().notNull().default(0),
    latitude: real().notNull().default(0),
    /** An operator has found it fit for minors. */
    for_minors: integer({ mode: 'boolean' }).notNull().default(false),
  },
  (table) => [
    index('articles_user').on(table.user_id),
    index('articles_city').on(table.city),
    index('articles_for_minors').on(table.for_minors, table.id),
  ],
)

/**
 * Titles compare exactly, so "Tea" and "tea" are two topics, while a second "Tea" is refused. When
 * its creator's row is deleted, a topic stays, with its posts and followers, and `user_id` becomes
 * null.
 */
export const topics = sqliteTable(
  'topics',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    title: text().notNull().unique(),
    describe: text().notNull().default(''),
    /** Whoever created it; nobody for those of the service. */
    user_id: integer().references(() => users.id, { onDelete: 'set null' }),
    /** How often it was looked at. */
    click_number: integer().notNull().default(0),
  },
  (table) => [index('topics_user').on(table.user_id), index('topics_click_number').on(table.click_number)],
)

/**
 * The key finds the topics of a post and refuses the same pair twice; the index turns the pair
 * round to find the posts of a topic, already in order of their ids.
 */
export const article_topics = sqliteTable(
  'article_topics',
  {
    article_id: integer()
      .notNull()
      .references(() => articles.id, { onDelete: 'cascade' }),
    topic_id: integer()
      .notNull()
      .references(() => topics.id, { onDelete: 'cascade' }),
  },
  (table) => [
    primaryKey({ columns: [table.article_id, table.topic_id] }),
    index('article_topics_topic').on(table.topic_id, table.article_id),
  ],
)

/**
 * Following the same topic again conflicts with the key instead of adding a second row.
 */
export const followed_topics = sqliteTable(
  'followed_topics',
  {
    user_id: userId(),
    topic_id: integer()
      .notNull()
      .references(() => topics.id, { onDelete: 'cascade' }),
  },
  (table) => [primaryKey({ columns: [table.user_id, table.topic_id] })],
)

import { and, count, eq, inArray, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import type { Database } from '../database'
import { comments } from '../tables/comments'
import { gift_records } from '../tables/gifts'
import { marks } from '../tables/marks'
import { givenAt } from './gifts'

// What others have made of posts, videos and messages on the map. In a query on these, `id` is the column of their id.

const totalOf = (db: Database, table: SQLiteTable, where?: SQL) =>
  sql<number>`${db.select({ total: count() }).from(table).where(where)}`

export const marksOn = (db: Database, classify: number, id: SQLiteColumn) =>
  totalOf(db, marks, and(eq(marks.classify, classify), eq(marks.target_id, id)))

export const giftsFor = (db: Database, scene: number, id: SQLiteColumn) =>
  totalOf(db, gift_records, givenAt(scene, sql`cast(${id} as text)`))

export const commentsBelow = (db: Database, use_type: number, id: SQLiteColumn) =>
  totalOf(db, comments, isAbout(use_type, id))

/** In a query on `comments`: those on one thing, and the replies to them. */
export const isAbout = (use_type: number, target_id: number | SQLiteColumn) =>
  and(eq(comments.use_type, use_type), eq(comments.target_id, target_id))

const kinds = {
  map: { use_type: Commented.map, classifies: [Mark.likeMapMessage] },
  post: { use_type: Commented.post, classifies: [Mark.likePost] },
  video: { use_type: Commented.video, classifies: [Mark.likeVideo, Mark.collectVideo] },
}

/** To be called when a post, a video or a message goes: its likes and comments go, too. */
export function forgetReactions(db: Database, kind: keyof typeof kinds, id: number) {
  const { use_type, classifies } = kinds[kind]
  db.delete(marks)
    .where(and(inArray(marks.classify, classifies), eq(marks.target_id, id)))
    .run()
  db.delete(comments).where(isAbout(use_type, id)).run()
}

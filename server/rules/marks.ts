import { and, eq } from 'drizzle-orm'
import { Mark } from '#contract/marks'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { marks } from '../tables/marks'
import type { User } from '../tables/users'

/** Pages count one more for each success, so there is only one. */
export function mark({ db, now }: Work, user: User, classify: number, target_id: number) {
  const { changes } = db
    .insert(marks)
    .values({ user_id: user.id, classify, target_id, created_at: now })
    .onConflictDoNothing()
    .run()
  if (!changes) throw new Refusal(classify === Mark.collectVideo ? '已经收藏过了' : '已经点过赞了')
}

export function unmark({ db }: Work, user: User, classify: number, target_id: number) {
  db.delete(marks)
    .where(and(eq(marks.user_id, user.id), eq(marks.classify, classify), eq(marks.target_id, target_id)))
    .run()
}

/** The ids of everything of one kind that a user has marked. */
export const markedBy = (db: Database, user: User, classify: number) =>
  db
    .select({ target_id: marks.target_id })
    .from(marks)
    .where(and(eq(marks.user_id, user.id), eq(marks.classify, classify)))
    .all()
    .map(({ target_id }) => target_id)

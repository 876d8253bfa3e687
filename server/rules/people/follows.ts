import { and, eq, exists, or, type SQL, sql } from 'drizzle-orm'
import { alias, type SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countOf } from '../../queries'
import { follows } from '../../tables/follows'
import { type User, users } from '../../tables/users'
import { notify } from '../notices'
import { finishTask } from '../stars/dailyTasks'
import { isBlocked } from './blocks'

/** Following twice is following once. */
export function follow(work: Work, user: User, other: User) {
  const { db, now } = work
  if (other.id === user.id) throw new Refusal('不能关注自己')
  if (isBlocked(db, { by: user, other })) throw new Refusal('请先把对方移出黑名单', 2)
  if (isBlocked(db, { by: other, other: user })) throw new Refusal('对方不接受你的关注')
  db.insert(follows)
    .values({ user_id: user.id, followed_id: other.id, created_at: now })
    .onConflictDoNothing()
    .run()
  notify(work, other.id, {
    classify: NoticeKind.follow,
    by: user,
    memo: '关注了你',
    event: `follow:${user.id}:${other.id}`,
  })
  finishTask(work, user, 'follow')
}

export function unfollow({ db }: Work, user: User, other: User) {
  db.delete(follows)
    .where(and(eq(follows.user_id, user.id), eq(follows.followed_id, other.id)))
    .run()
}

/** The numbers of the users that somebody follows. */
export const followedBy = (db: Database, user: User) =>
  db
    .select({ waste_id: users.waste_id })
    .from(follows)
    .innerJoin(users, eq(users.id, follows.followed_id))
    .where(eq(follows.user_id, user.id))
    .all()
    .map(({ waste_id }) => waste_id)

/** Whether one user follows another. */
export const doesFollow = (db: Database, one: User, other: User) =>
  countOf(db, follows, and(eq(follows.user_id, one.id), eq(follows.followed_id, other.id))) > 0

/** In a query: the internal numbers of the users that somebody follows. */
export const followedIds = (db: Database, { id }: User) =>
  db.select({ id: follows.followed_id }).from(follows).where(eq(follows.user_id, id))

type Id = number | SQLiteColumn

const pair = alias(follows, 'pair')

/** In a query: whether one user follows another. Either may be a column of the query. */
export const isFollowing = (db: Database, follower: Id, followed: Id): SQL =>
  exists(
    db
      .select({ one: sql`1` })
      .from(pair)
      .where(and(eq(pair.user_id, follower), eq(pair.followed_id, followed))),
  )

/** In a query: whether at least one of two users follows the other. */
export const isRelated = (db: Database, one: Id, other: Id): SQL =>
  or(isFollowing(db, one, other), isFollowing(db, other, one))!

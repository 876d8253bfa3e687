import { and, eq, exists, notExists, or, type Placeholder } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { Database, Work } from '../../database'
import { prepared } from '../../queries'
import { blocks } from '../../tables/blocks'
import { follows } from '../../tables/follows'
import { type User, users } from '../../tables/users'

type Person = Pick<User, 'id'>

/** Whoever is blocked gets no letter through any more, and neither of the two follows the other. */
export function block({ db, now }: Work, user: Person, other: Person) {
  db.insert(blocks)
    .values({ user_id: user.id, blocked_id: other.id, created_at: now })
    .onConflictDoNothing()
    .run()
  const follow = (one: Person, another: Person) =>
    and(eq(follows.user_id, one.id), eq(follows.followed_id, another.id))
  db.delete(follows)
    .where(or(follow(user, other), follow(other, user)))
    .run()
}

const findBlock = prepared(['by', 'other'], (db, { by, other }) =>
  db
    .select()
    .from(blocks)
    .where(and(eq(blocks.user_id, by), eq(blocks.blocked_id, other))),
)

/** One way only. Lists ask `isUnparted`. */
export const isBlocked = (db: Database, { by, other }: Record<'by' | 'other', Person>) =>
  findBlock(db, { by: by.id, other: other.id }) !== undefined

/** In a query: those whom no block parts from a user, either way. A column names them by their internal numbers. */
export function isUnparted(db: Database, id: number | Placeholder, other: SQLiteColumn = users.id) {
  const eitherWay = or(
    and(eq(blocks.user_id, id), eq(blocks.blocked_id, other)),
    and(eq(blocks.user_id, other), eq(blocks.blocked_id, id)),
  )
  return notExists(db.select().from(blocks).where(eitherWay))
}

/** In a query on `users`: those whom a user has blocked. */
export const isBlockedBy = (db: Database, id: number) =>
  exists(
    db
      .select()
      .from(blocks)
      .where(and(eq(blocks.user_id, id), eq(blocks.blocked_id, users.id))),
  )

/**
 * In a query on `users`: whom a user can have to do with. Of the others, some have closed their account or are in youth
 * mode, and some are parted from the user by a block.
 */
export const isWithinReach = (db: Database, id: number | Placeholder) =>
  and(eq(users.closed_at, 0), eq(users.young_type, 0), isUnparted(db, id))!

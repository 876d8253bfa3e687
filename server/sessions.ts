import { createHash, randomBytes } from 'node:crypto'
import { and, eq, getTableColumns, ne } from 'drizzle-orm'
import type { Database, Work } from './database'
import { prepared } from './queries'
import { devices } from './tables/devices'
import { sessions } from './tables/sessions'
import { type User, users } from './tables/users'

/** By which the tables name a session. */
export const hashOf = (token: string) => createHash('sha256').update(token).digest('base64url')

/** Signs a user in on one more phone and returns the token, of which only a hash is kept. */
export function openSession({ db, now }: Work, user: User) {
  const token = randomBytes(24).toString('base64url')
  db.insert(sessions)
    .values({ token_hash: hashOf(token), user_id: user.id, created_at: now })
    .run()
  return token
}

const holder = prepared(['token_hash'], (db, { token_hash }) =>
  db
    .select(getTableColumns(users))
    .from(sessions)
    .innerJoin(users, eq(users.id, sessions.user_id))
    .where(eq(sessions.token_hash, token_hash)),
)

export const userOfToken = (db: Database, token: string): User | undefined =>
  token ? holder(db, { token_hash: hashOf(token) }) : undefined

const session = prepared(['token_hash'], (db, { token_hash }) =>
  db.select({ user_id: sessions.user_id }).from(sessions).where(eq(sessions.token_hash, token_hash)),
)

/** Whether the phone with a token is still signed in. */
export const isSignedIn = (db: Database, token: string) =>
  session(db, { token_hash: hashOf(token) }) !== undefined

/** Signs a user out on one phone. */
export const closeSession = (db: Database, token: string) =>
  db
    .delete(sessions)
    .where(eq(sessions.token_hash, hashOf(token)))
    .run()

/**
 * Signs a user out on all phones but the one with the token `kept`. They get no more notices, that one neither until
 * it has registered anew.
 */
export function revokeSessions(db: Database, user: User, kept = '') {
  db.delete(devices).where(eq(devices.user_id, user.id)).run()
  db.delete(sessions)
    .where(and(eq(sessions.user_id, user.id), ne(sessions.token_hash, hashOf(kept))))
    .run()
}

import { randomBytes, randomInt } from 'node:crypto'
import { eq, or } from 'drizzle-orm'
import type { Database } from '../database'
import { type User, users } from '../tables/users'

/** Pictures that the server ships for new accounts: `/assets/avatar/1.jpg` and on. */
const AVATARS = 6

type NewUser = Partial<typeof users.$inferInsert>

/** Makes an account; what isn't given gets a friendly first value. */
export function createUser(db: Database, now: number, given: NewUser = {}): User {
  const waste_id = given.waste_id ?? freeNumber(db)
  return db
    .insert(users)
    .values({
      nickname: `文友${waste_id}`,
      avatar: `avatar/${(waste_id % AVATARS) + 1}.jpg`,
      openid: randomBytes(16).toString('hex'),
      created_at: now,
      ...given,
      waste_id,
    })
    .returning()
    .get()
}

/** Public numbers don't tell how many accounts there are. */
function freeNumber(db: Database): number {
  const waste_id = randomInt(100_000, 100_000_000)
  return userByNumber(db, waste_id) ? freeNumber(db) : waste_id
}

export function userByNumber(db: Database, waste_id: number) {
  return db.select().from(users).where(eq(users.waste_id, waste_id)).get()
}

export function userByMobile(db: Database, mobile: string) {
  return db.select().from(users).where(eq(users.mobile, mobile)).get()
}

/** `account` is a user name or a phone number. */
export function userByAccount(db: Database, account: string) {
  return db
    .select()
    .from(users)
    .where(or(eq(users.username, account), eq(users.mobile, account)))
    .get()
}

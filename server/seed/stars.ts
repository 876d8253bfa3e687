import type { Database } from '../database'
import { userById } from '../rules/account/accounts'
import { signIn } from '../rules/stars/stars'
import { users } from '../tables/users'
import type { Happening } from './past'

/** Some weeks of signing in, up to yesterday. Everybody has missed a day or two. */
export function signIns(db: Database): Happening[] {
  const days = Array.from({ length: 16 }, (_, i) => i + 1)
  return db
    .select({ id: users.id })
    .from(users)
    .all()
    .flatMap(({ id }) =>
      days
        .filter((ago) => (id + ago) % 9)
        .map((ago) => ({
          minutes: ago * 24 * 60,
          happen: (work) => signIn(work, userById(work.db, id)),
        })),
    )
}

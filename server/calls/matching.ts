import { inArray } from 'drizzle-orm'
import { matchingCalls } from '#contract/matching'
import { idsFrom } from '../queries'
import { anywhere, canMeet } from '../rules/people/people'
import { profile } from '../rules/people/profiles'
import { serve } from '../serve'
import { users } from '../tables/users'

/** The phone picks one of so many. */
const MOST = 20

export const matching = serve(matchingCalls, {
  'matching/playmate': ({ db, user }) => {
    const found = idsFrom(db, anywhere(db), MOST, users.id, canMeet(db, user))
    const playmates = db.select().from(users).where(inArray(users.id, found)).all()
    return { data: playmates.map((user) => profile(db, user)) }
  },
})

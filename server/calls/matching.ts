import { and, eq, inArray, ne, notExists, or } from 'drizzle-orm'
import { matchingCalls } from '#contract/matching'
import { idsFrom } from '../queries'
import { SERVICE } from '../rules/accounts'
import { anywhere } from '../rules/people'
import { publicProfile } from '../rules/profiles'
import { serve } from '../serve'
import { blocks } from '../tables/blocks'
import { users } from '../tables/users'

/** The phone picks one of so many. */
const MOST = 20

export const matching = serve(matchingCalls, {
  'matching/playmate': ({ db, user }) => {
    const eitherWay = or(
      and(eq(blocks.user_id, user.id), eq(blocks.blocked_id, users.id)),
      and(eq(blocks.user_id, users.id), eq(blocks.blocked_id, user.id)),
    )
    const canTalk = and(
      ne(users.id, user.id),
      ne(users.waste_id, SERVICE),
      eq(users.closed_at, 0),
      eq(users.young_type, 0),
      notExists(db.select().from(blocks).where(eitherWay)),
    )!
    const found = idsFrom(db, anywhere(db), MOST, users.id, canTalk)
    return { data: db.select().from(users).where(inArray(users.id, found)).all().map(publicProfile) }
  },
})

import { eq } from 'drizzle-orm'
import type { Matchmaking } from '#contract/matchmakingProfile'
import { now } from '../../clock'
import type { Database } from '../../database'
import { prepared } from '../../queries'
import { matchmaking } from '../../tables/matchmaking'
import type { User } from '../../tables/users'

/** What the form begins with. */
const blank: Matchmaking = {
  delisting_portrait: '',
  delisting_name: '',
  delisting_duties: '',
  delisting_bio: '',
  delisting_describe: '',
  delisting_marriage: 0,
  delisting_height: 170,
  delisting_education: 2,
  delisting_income: 2,
  delisting_sound: '',
  delisting_area_code: '',
  delisting_address: '',
  delisting_province_name: '',
  delisting_city_name: '',
  delisting_area_name: '',
}

/** What everybody may see. */
export const shownOf = ({
  user_id: _,
  created_at: __,
  ...shown
}: typeof matchmaking.$inferSelect): Matchmaking => shown

const stored = prepared(['user_id'], (db, { user_id }) =>
  db.select().from(matchmaking).where(eq(matchmaking.user_id, user_id)),
)

export function matchmakingOf(db: Database, { id }: User): Matchmaking {
  const profile = stored(db, { user_id: id })
  return profile ? shownOf(profile) : blank
}

/** Changes a part of the profile, or makes one with that part alone. */
export function saveMatchmaking(
  db: Database,
  { id }: User,
  changed: Partial<typeof matchmaking.$inferInsert>,
) {
  db.insert(matchmaking)
    .values({ ...blank, ...changed, user_id: id, created_at: now() })
    .onConflictDoUpdate({ target: matchmaking.user_id, set: changed })
    .run()
}

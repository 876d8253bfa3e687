import { and, desc, eq, gt, gte, lte, ne, or, type SQL, sql } from 'drizzle-orm'
import type { Received } from '#contract/call'
import type { matchmakingCalls } from '#contract/matchmaking'
import { beginsWith, matches, uncountedPage } from '../../queries'
import type { Context } from '../../serve'
import { matchmaking } from '../../tables/matchmaking'
import { users } from '../../tables/users'
import { nameOf } from '../account/accounts'
import { shownOf } from './matchmaking'
import { canMeet } from '../people/people'

type Wanted = Received<(typeof matchmakingCalls)['ucenter/delistinglist']>

/** So many of the newest profiles are looked through. */
const LATEST = 5_000

/** Whoever was born then has not had the next birthday yet: "1996-05-01" becomes "1995-05-01". */
const yearBefore = (date: string) => `${Number(date.slice(0, 4)) - 1}${date.slice(4)}`

/** Ages are whole years: somebody is 30 until the day of turning 31. */
function isAged({ start_year, end_year }: Wanted): SQL | undefined {
  if (!start_year) return undefined
  if (!end_year) return and(ne(users.birthday, ''), lte(users.birthday, start_year))
  return and(gt(users.birthday, yearBefore(start_year)), lte(users.birthday, end_year))
}

function isSoTall({ start_height, end_height }: Wanted) {
  const { delisting_height } = matchmaking
  if (start_height === undefined) return undefined
  if (end_height === undefined) return gte(delisting_height, start_height)
  return and(gte(delisting_height, end_height), lte(delisting_height, start_height))
}

/** A district, or all of the city or province whose code ends with zeros. */
const livesNear = (area_code: string) =>
  area_code ? beginsWith(matchmaking.delisting_area_code, area_code.replace(/(00){1,2}$/, '')) : undefined

/** Those who look for a partner, with a portrait, the newest first. */
export function partnerPage({ db, user }: Context, wanted: Wanted) {
  const { page, pagesize, keyword, gender, delisting_marriage, delisting_education, delisting_income } =
    wanted
  const { created_at, user_id } = matchmaking
  const newest = [desc(created_at), desc(user_id)]
  // Without a bound, a search that finds nobody would read all profiles.
  const old = db
    .select({ created_at, user_id })
    .from(matchmaking)
    .orderBy(...newest)
    .limit(1)
    .offset(LATEST)
    .get()
  const holds = (text: SQL) => gt(sql`instr(lower(${text}), lower(${keyword}))`, 0)
  const found = db
    .select({ profile: matchmaking, user: users })
    .from(matchmaking)
    .innerJoin(users, eq(users.id, user_id))
    .where(
      and(
        old && sql`(${created_at}, ${user_id}) > (${old.created_at}, ${old.user_id})`,
        // A portrait alone is a form that was never sent.
        ne(matchmaking.delisting_portrait, ''),
        ne(matchmaking.delisting_name, ''),
        canMeet(db, user),
        matches(users.gender, gender),
        matches(matchmaking.delisting_marriage, delisting_marriage),
        matches(matchmaking.delisting_education, delisting_education),
        matches(matchmaking.delisting_income, delisting_income),
        isAged(wanted),
        isSoTall(wanted),
        livesNear(wanted.area_code),
        keyword
          ? or(
              holds(sql`${matchmaking.delisting_name} || ' ' || ${matchmaking.delisting_duties}`),
              holds(sql`${matchmaking.delisting_bio} || ' ' || ${matchmaking.delisting_describe}`),
            )
          : undefined,
      ),
    )
    .orderBy(...newest)
  const rows = uncountedPage(found, { page, pagesize })
  const data = rows.data.map(({ profile, user }) => ({
    ...shownOf(profile),
    waste_id: user.waste_id,
    nickname: nameOf(user),
    avatar: user.avatar,
    birthday: user.birthday,
  }))
  return { ...rows, data }
}

import { and, count, desc, eq, gt, inArray, max, ne, not, or, type SQL, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import type { ListedUser } from '#contract/people'
import type { Database } from '../../database'
import { beginsWith, idsFrom, idsOf, pageOf, type Paging } from '../../queries'
import type { Context } from '../../serve'
import { name_endings } from '../../tables/nameEndings'
import { user_interests } from '../../tables/userInterests'
import { type User, users } from '../../tables/users'
import { isNamed, SERVICE } from '../account/accounts'
import { isBlockedBy, isUnparted, isWithinReach } from './blocks'
import { followedIds, isFollowing } from './follows'
import { listedUser } from './profiles'
import { onlineIds } from '../push'

interface Search extends Paging {
  /** 1 recommended, 2 in the same city and online, 3 followed; without one it is a few to get to know, others each time. */
  code?: number
  keywords: string
  city: string
  /** Whoever stays in the list in any case, so that its further pages don't move. */
  stay?: number[]
}

/** The length of a list that is chosen from many: more than anybody looks through, and quickly ranked. */
const MOST = 1000

/** A place in the order of all users. */
export const anywhere = (db: Database) =>
  Math.random() *
  db
    .select({ last: max(users.id) })
    .from(users)
    .get()!.last!

/** Whom a list is chosen from. Indexes find them; to rank everybody would take longer with each new user. */
function candidates(db: Database, user: User, own: number[], { code, keywords, city }: Search) {
  if (code === 3) return idsOf(followedIds(db, user).all())

  if (keywords) {
    return idsOf(
      db
        .selectDistinct({ id: name_endings.user_id })
        .from(name_endings)
        .where(beginsWith(name_endings.ending, sql`lower(${keywords})`))
        .limit(MOST)
        .all(),
    )
  }

  // Beginning at their own place, users find different people, and the same ones on each page.
  if (code === 2) {
    const isThere = and(eq(users.city_name, city), inArray(users.id, onlineIds(db)))!
    return idsFrom(db, user.id, MOST, users.id, isThere)
  }
  const place = code ? user.id : anywhere(db)
  const share = Math.ceil(MOST / (own.length + 1))
  return [
    ...idsFrom(db, place, share, users.id, eq(users.closed_at, 0)),
    ...own.flatMap((id) =>
      idsFrom(db, place, share, user_interests.user_id, eq(user_interests.interest_id, id)),
    ),
  ]
}

/** In a query on `users`: those who let others see where they are. */
export const showsArea = not(sql`coalesce(${users.sets} ->> '$.is_hide_area', 0) = 1`)

/** In a query on `users`: those who live in a city, and let others see it. */
export const livesIn = (city: string) => and(eq(users.city_name, city), ne(users.city_name, ''), showsArea)

/** In a query on `users`: strangers who can be written to. */
export const canMeet = (db: Database, { id }: User) =>
  and(ne(users.id, id), ne(users.waste_id, SERVICE), isWithinReach(db, id))!

/** Other users as the friends page and the me page list them. */
export function peopleToMeet({ db, user }: Context, search: Search): PagedData<ListedUser> {
  const { code, keywords, stay = [], ...paging } = search
  const city = search.city || user.city_name
  const own = idsOf(
    db
      .select({ id: user_interests.interest_id })
      .from(user_interests)
      .where(eq(user_interests.user_id, user.id))
      .all(),
  )
  const found = JSON.stringify(candidates(db, user, own, { ...search, city }))
  const number = Number(keywords) || 0
  const known = db
    .select({ id: users.id })
    .from(users)
    .where(inArray(users.waste_id, [...stay, number]))

  const followed = isFollowing(db, user.id, users.id)
  const lists: Record<number, SQL | undefined> = {
    // Whoever is looked for by name is found.
    1: keywords ? undefined : and(not(followed), ne(users.waste_id, SERVICE)),
    2: and(livesIn(city), inArray(users.id, onlineIds(db))),
    3: followed,
  }
  const list = lists[code ?? 1]
  const shared = db
    .select({ total: count() })
    .from(user_interests)
    .where(and(eq(user_interests.user_id, users.id), inArray(user_interests.interest_id, own)))
  const rows = db
    .select()
    .from(users)
    .where(
      and(
        sql`${users.id} in (select value from json_each(${found}) union all select * from ${known})`,
        ne(users.id, user.id),
        eq(users.closed_at, 0),
        // Whoever has blocked somebody finds them by name, and takes them back by following them.
        or(isUnparted(db, user.id), keywords ? isBlockedBy(db, user.id) : undefined),
        // No stranger finds a minor, by whatever name or number.
        or(eq(users.young_type, 0), followed),
        isNamed(keywords),
        list && or(list, inArray(users.waste_id, stay)),
      ),
    )
    .orderBy(...(code ? [desc(sql`${shared}`), users.id] : [desc(gt(sql`${shared}`, 0)), sql`random()`]))
  const page = pageOf(db, rows, paging)
  return { ...page, data: page.data.map(listedUser) }
}

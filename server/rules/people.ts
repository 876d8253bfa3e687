import { and, desc, eq, gt, inArray, ne, not, or, type SQL, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import type { ListedUser } from '#contract/people'
import type { Database } from '../database'
import { pageOf, type Paging } from '../queries'
import { type User, users } from '../tables/users'
import { SERVICE, shownName } from './accounts'
import { isFollowing } from './follows'
import { listedUser } from './profiles'

interface Search extends Paging {
  /** 1 recommended, 2 in the same city, 3 followed; without one it is a few to get to know, others each time. */
  code?: number
  keywords: string
  city: string
  /** Whoever stays in the list in any case, so that its further pages don't move. */
  stay?: number[]
}

/** How many interests somebody shares with a user. */
function sharedWith(user: User) {
  const own = (JSON.parse(user.interest_arr || '[]') as { id: number }[]).map(({ id }) => id)
  return sql`(select count(*) from json_each(nullif(${users.interest_arr}, '')) where value ->> 'id' in ${own})`
}

/** Other users as the friends page and the me page list them. */
export function peopleToMeet(
  { db, user }: { db: Database; user: User },
  { code, keywords, city, stay = [], ...paging }: Search,
): PagedData<ListedUser> {
  const followed = isFollowing(db, user.id, users.id)
  const showsArea = not(sql`coalesce(${users.sets} ->> '$.is_hide_area', 0) = 1`)
  const lists: Record<number, SQL | undefined> = {
    // Whoever is looked for by name is found.
    1: keywords ? undefined : and(not(followed), ne(users.waste_id, SERVICE)),
    2: and(eq(users.city_name, city || user.city_name), ne(users.city_name, ''), showsArea),
    3: followed,
  }
  const named = or(
    gt(sql`instr(lower(${shownName}), lower(${keywords}))`, 0),
    eq(users.waste_id, Number(keywords) || 0),
  )
  const list = lists[code ?? 1]
  const shared = sharedWith(user)
  const rows = db
    .select()
    .from(users)
    .where(
      and(
        ne(users.id, user.id),
        eq(users.closed_at, 0),
        keywords ? named : undefined,
        list && or(list, inArray(users.waste_id, stay)),
      ),
    )
    .orderBy(...(code ? [desc(shared), users.id] : [desc(gt(shared, 0)), sql`random()`]))
  const page = pageOf(db, rows, paging)
  return { ...page, data: page.data.map(listedUser) }
}

import { and, desc, eq, getTableColumns, gt, inArray, ne, not, or, type SQL, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import type { ListedUser } from '#contract/people'
import type { Database } from '../database'
import { pageOf } from '../queries'
import type { User } from '../tables/users'
import { users } from '../tables/users'
import { SERVICE } from './accounts'
import { shownName } from './accounts'
import { isFollowing } from './follows'
import { listedUser } from './profiles'

interface Search {
  page: number
  pagesize: number
  /** 1 recommended, 2 in the same city, 3 followed; without one it is a few to get to know, others each time. */
  code?: number
  keywords: string
  city: string
  /** Whoever stays in the list in any case, so that its further pages don't move. */
  stay?: number[]
}

/** How many interests somebody shares with a user. */
const shared = (user: User) => sql`(
  select count(*) from json_each(iif(json_valid(${users.interest_arr}), ${users.interest_arr}, '[]')) theirs
  join json_each(iif(json_valid(${user.interest_arr}), ${user.interest_arr}, '[]')) own
  on theirs.value ->> 'id' = own.value ->> 'id')`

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
  const rows = db
    .select(getTableColumns(users))
    .from(users)
    .where(
      and(
        ne(users.id, user.id),
        eq(users.closed_at, 0),
        keywords ? named : undefined,
        list && or(list, inArray(users.waste_id, stay)),
      ),
    )
    .orderBy(...(code ? [desc(shared(user)), users.id] : [desc(gt(shared(user), 0)), sql`random()`]))
    .$dynamic()
  const page = pageOf(db, rows, paging)
  return { ...page, data: page.data.map(listedUser) }
}

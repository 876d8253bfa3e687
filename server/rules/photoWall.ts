import { and, eq, inArray, notInArray, type SQL, sql } from 'drizzle-orm'
import { fromJson } from '#contract/jsonText'
import type { Photo, PhotoOwner } from '#contract/photos'
import { REFRESH_PRICE, WallGender } from '#contract/photoWall'
import { Refusal } from '../answer'
import { startOfDay } from '../clock'
import type { Work } from '../database'
import { addressOf, bucketPlaceOf, jsonOf } from '../media/addresses'
import { idsFrom, matches } from '../queries'
import type { Context } from '../serve'
import { photo_walls } from '../tables/photoWalls'
import { type User, users } from '../tables/users'
import { nameOf } from './account/accounts'
import { gameCards } from './gameCards'
import { book } from './money/ledger'
import { anywhere, canMeet, livesIn } from './people/people'
import { cityOf } from './people/profiles'
import { once } from './money/purchases'

/** So many refreshes a day cost nothing. */
const FREE = 1

const genders = { [WallGender.woman]: 1, [WallGender.man]: 2, [WallGender.secret]: 0 }

interface WallFilter {
  gender?: keyof typeof genders
  area?: 1
}

/** How far the user is with the wall. Each day begins anew. */
function wallOf({ db, now }: Work, { id: user_id }: User) {
  const known = db.select().from(photo_walls).where(eq(photo_walls.user_id, user_id)).get()
  const day = startOfDay(now)
  if (known?.day === day) return known
  const first = known?.next ?? Math.floor(anywhere(db))
  const wall = { user_id, day, refreshes: 0, first, next: first, shown: [], bought: known?.bought ?? 0 }
  db.insert(photo_walls).values(wall).onConflictDoUpdate({ target: photo_walls.user_id, set: wall }).run()
  return wall
}

/** In a query on `users`: whom the wall can show. */
const isOnWall = ({ db, user }: Context, { gender, area }: WallFilter = {}) =>
  and(
    // As the indexes have it.
    sql`${users.atlas} <> ''`,
    matches(users.gender, gender === undefined ? undefined : genders[gender]),
    area && livesIn(user.city_name),
    canMeet(db, user),
  )!

/** Where to go on behind some people, who count as shown from now on. */
function moveOn(context: Context, ids: number[], changed: Partial<typeof photo_walls.$inferInsert> = {}) {
  const { db, user } = context
  const shown = [...new Set([...wallOf(context, user).shown, ...ids])]
  db.update(photo_walls)
    .set({ next: ids.at(-1), shown, ...changed })
    .where(eq(photo_walls.user_id, user.id))
    .run()
}

/** The people of the day. */
export function firstPeople(context: Context, most: number): PhotoOwner[] {
  const { db, user } = context
  const { first, shown } = wallOf(context, user)
  const ids = idsFrom(db, first, most, users.id, isOnWall(context))
  if (ids.some((id) => !shown.includes(id))) moveOn(context, ids)
  return ownersOf(context, ids)
}

/** Further people. When their answer got lost, the same `refresh` brings them again. */
export function morePeople(context: Context, refresh: string, most: number, filter: WallFilter) {
  const ids = once(context, refresh, () => spendRefresh(context, most, filter))
  if (!Array.isArray(ids)) throw new Refusal('这个编号属于另一笔购买')
  return ownersOf(context, ids)
}

/** Who was shown today comes last. Possible as long as there is a refresh left; one that finds nobody new costs none. */
function spendRefresh(context: Context, most: number, filter: WallFilter) {
  const { db, user } = context
  const { refreshes, next, shown, bought } = wallOf(context, user)
  const find = (among: SQL) => idsFrom(db, next, most, users.id, and(isOnWall(context, filter), among)!)
  const others = find(notInArray(users.id, shown))
  const ids = [...others, ...find(inArray(users.id, shown))].slice(0, most)
  const isFree = refreshes < FREE
  if (!others.length) moveOn(context, ids)
  else if (isFree) moveOn(context, ids, { refreshes: refreshes + 1 })
  else if (bought) moveOn(context, ids, { refreshes: refreshes + 1, bought: bought - 1 })
  else throw new Refusal('今日刷新次数已用完!', 2)
  return ids
}

export function buyRefresh(context: Context) {
  const { db, user } = context
  const { bought } = wallOf(context, user)
  // It waits still.
  if (bought) return
  book(context, { from: user, cents: REFRESH_PRICE * 100, reason: 'photo_wall', memo: '照片墙刷新' })
  db.update(photo_walls).set({ bought: 1 }).where(eq(photo_walls.user_id, user.id)).run()
}

function ownersOf({ db, origin }: Context, ids: number[]): PhotoOwner[] {
  const found = db.select().from(users).where(inArray(users.id, ids)).all()
  const byId = new Map(found.map((user) => [user.id, user]))
  return ids.map((id) => {
    const user = byId.get(id)!
    return {
      waste_id: user.waste_id,
      nickname: nameOf(user),
      avatar: user.avatar,
      bio: user.bio,
      atlas: photosFor(user, origin),
      city: cityOf(user),
      university_name: user.university_name,
      birthday: user.birthday,
      card: user.sets.is_hide_card ? [] : gameCards(db, user),
    }
  })
}

/** A user's photos for a phone that reaches the server at `origin`. */
const photosFor = ({ atlas }: User, origin: string) => atlas && jsonOf(JSON.parse(atlas), addressOf, origin)

export const photosOf = (user: User, origin: string) => fromJson<Photo[]>(photosFor(user, origin)) ?? []

export function savePhotos({ db, user, origin }: Context, photos: Photo[]) {
  const atlas = photos.length ? jsonOf(photos, bucketPlaceOf, origin) : ''
  db.update(users).set({ atlas }).where(eq(users.id, user.id)).run()
}

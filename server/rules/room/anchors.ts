import { and, desc, eq, inArray, ne, type SQL } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import { isRoomStaff } from '#contract/roomRoles'
import { type Room, RoomTemplate } from '#contract/rooms'
import type { Database } from '../../database'
import type { Paging } from '../../queries'
import type { Context } from '../../serve'
import { room_categories, room_staff, rooms } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { isBlocked, isWithinReach } from '../people/blocks'
import { doesFollow, followedIds } from '../people/follows'
import { livesIn } from '../people/people'
import { cityOf } from '../people/profiles'
import { openRooms, presentIn } from './presence'
import { allRooms, expectAnyRoom, roomByNumber, roomOwner, roomPage, type RoomRow } from './rooms'

// Anchors' rooms: which ones somebody is running now, and which fit one another.

/** Who runs a room and is there now, by their internal numbers. The others there may be very many. */
export function staffIn(db: Database, room_num: number) {
  const here = presentIn(db, room_num)
  const staff = db.select().from(room_staff).where(eq(room_staff.room_num, room_num)).all()
  const isHere = (id: number) => here.has(id) && !here.get(id)!.gone_at
  return staff.filter((one) => isRoomStaff(one) && isHere(one.user_id)).map(({ user_id }) => user_id)
}

export const isLive = (db: Database, room_num: number) => staffIn(db, room_num).length > 0

const areFriends = (db: Database, one: User, other: User) =>
  doesFollow(db, one, other) || doesFollow(db, other, one)

const isNear = ({ city_name }: User, other: User) => city_name !== '' && cityOf(other) === city_name

/** Whether an anchor lets another one in. */
export function accepts(db: Database, { room, owner: own }: RoomRow, { owner: theirs }: RoomRow) {
  if (isBlocked(db, { by: own, other: theirs }) || isBlocked(db, { by: theirs, other: own })) return false
  const { no_accept_friend_invit, no_accept_stranger_invit } = room.link_settings
  return !(areFriends(db, own, theirs) ? no_accept_friend_invit : no_accept_stranger_invit)
}

/** The other anchors' rooms that somebody is running now. */
const liveAnchors = (db: Database, room_num: number) =>
  [...openRooms(db).keys()]
    .filter((other) => other !== room_num && isLive(db, other))
    .map((other) => roomByNumber(db, other)!)
    .filter(({ category }) => category.template_id === RoomTemplate.solo)

/** How many of an anchor's preferences another one meets. */
function likes({ room, owner: own }: RoomRow, { owner: theirs }: RoomRow) {
  const { gender_preference, age_preference, area_preference } = room.link_settings
  const younger = (Number(theirs.birthday.slice(0, 4)) || 0) - (Number(own.birthday.slice(0, 4)) || 0)
  const byAge = [false, Math.abs(younger) <= 3, younger > 0, younger < 0]
  return [
    gender_preference > 0 && theirs.gender === gender_preference,
    byAge[age_preference],
    area_preference > 0 && isNear(own, theirs),
  ].filter(Boolean).length
}

/** Whom a random match may find. */
export interface Wish {
  city_code?: string
  skill_random?: number
  friend_random?: number
}

/** The anchors' rooms that one can be linked with now: those that it likes best come first, others by chance. */
export function fittingAnchors(db: Database, own: RoomRow, wish: Wish) {
  const { owner: anchor } = own
  return liveAnchors(db, own.room.room_num)
    .filter(
      (row) =>
        (!wish.city_code || isNear(anchor, row.owner)) &&
        (!wish.skill_random || row.category.id === own.category.id) &&
        (!wish.friend_random || areFriends(db, anchor, row.owner)) &&
        accepts(db, row, own),
    )
    .map((row) => ({ row, points: likes(own, row) + Math.random() }))
    .toSorted((one, other) => other.points - one.points)
    .map(({ row }) => row)
}

type Suggestion = (db: Database, room_num: number) => SQL | undefined

/** Which other anchors' rooms fit a room. */
export const suggestions = {
  any: () => undefined,
  sameCity: (db: Database, room_num: number) => livesIn(roomOwner(db, room_num).city_name),
  sameKind: (db: Database, room_num: number) =>
    eq(rooms.category_id, roomByNumber(db, room_num)!.category.id),
  followed: (db: Database, room_num: number) => inArray(users.id, followedIds(db, roomOwner(db, room_num))),
} satisfies Record<string, Suggestion>

/** Other anchors' rooms. Where somebody has come last, the anchor may still be. */
export function otherAnchors(
  context: Context,
  room_num: number,
  suggestion: Suggestion,
  paging: Paging,
): PagedData<Room> {
  const { db, user } = context
  expectAnyRoom(db, room_num)
  const anchors = allRooms(db)
    .where(
      and(
        eq(room_categories.template_id, RoomTemplate.solo),
        ne(rooms.room_num, room_num),
        isWithinReach(db, user.id),
        suggestion(db, room_num),
      ),
    )
    .orderBy(desc(rooms.visited_at), rooms.room_num)
  return roomPage(context, anchors, paging)
}

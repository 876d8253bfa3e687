import { and, eq } from 'drizzle-orm'
import { isRoomStaff, RoomGroup, type RoomRole } from '#contract/roomRoles'
import type { PagedData } from '#contract/call'
import type { Room } from '#contract/rooms'
import { Refusal } from '../../answer'
import type { Database } from '../../database'
import { addressOf } from '../../media/addresses'
import { pageOf, type Paging, prepared, type Query } from '../../queries'
import type { Context } from '../../serve'
import { room_bans, room_categories, room_staff, rooms } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { person } from '../account/accounts'
import { cityOf } from '../people/profiles'

/** A room, what kind of room it is, and whoever runs it first of all: in an anchor's room the anchor. */
export interface RoomRow {
  room: typeof rooms.$inferSelect
  category: typeof room_categories.$inferSelect
  owner: User
}

const isOwner = and(eq(room_staff.room_num, rooms.room_num), eq(room_staff.group_id, RoomGroup.owner))

/** All rooms: a query to narrow down, also by their owners in `users`. */
export const allRooms = (db: Database) =>
  db
    .select({ room: rooms, category: room_categories, owner: users })
    .from(rooms)
    .innerJoin(room_categories, eq(room_categories.id, rooms.category_id))
    .innerJoin(room_staff, isOwner)
    .innerJoin(users, eq(users.id, room_staff.user_id))

const byNumber = prepared(['room_num'], (db, { room_num }) =>
  allRooms(db).where(eq(rooms.room_num, room_num)),
)

export const roomByNumber = (db: Database, room_num: number): RoomRow | undefined =>
  byNumber(db, { room_num })

const staffRow = prepared(['room_num', 'user'], (db, { room_num, user }) =>
  db
    .select()
    .from(room_staff)
    .where(and(eq(room_staff.room_num, room_num), eq(room_staff.user_id, user))),
)

/** What a user is in a room; nothing for an ordinary member. */
export function roleIn(db: Database, room_num: number, { id }: Pick<User, 'id'>): RoomRole | undefined {
  const staff = staffRow(db, { room_num, user: id })
  return (
    staff && {
      group_id: staff.group_id,
      unit_price: staff.unit_price / 100,
      use_wheat_money: staff.use_wheat_money / 100,
    }
  )
}

const banOf = prepared(['room_num', 'user', 'kind'], (db, { room_num, user, kind }) =>
  db
    .select()
    .from(room_bans)
    .where(and(eq(room_bans.room_num, room_num), eq(room_bans.user_id, user), eq(room_bans.kind, kind))),
)

export const isBanned = (db: Database, room_num: number, { id }: Pick<User, 'id'>, kind: 'speak' | 'enter') =>
  !!banOf(db, { room_num, user: id, kind })

/** A room, also for those who may not be in it. */
export function expectAnyRoom(db: Database, room_num: number) {
  const found = roomByNumber(db, room_num)
  if (!found) throw new Refusal('房间不存在')
  return found
}

/** A room that somebody may be in. */
export function expectRoom(db: Database, user: User, room_num: number) {
  const found = expectAnyRoom(db, room_num)
  if (isBanned(db, room_num, user, 'enter')) throw new Refusal('你已被禁止进入该房间')
  return found
}

/** A room, for its owner and managers. */
export function expectStaff(db: Database, user: User, room_num: number) {
  if (!isRoomStaff(roleIn(db, room_num, user))) throw new Refusal('用户权限不足!')
  return expectRoom(db, user, room_num)
}

export const roomOwner = (db: Database, room_num: number) => roomByNumber(db, room_num)!.owner

export function roomRecord({ room, category, owner }: RoomRow, origin: string): Room {
  const { room_num, title, describe, pic, wheat_num, use_wheat_money, room_bj } = room
  const city_name = cityOf(owner)
  return {
    room_num,
    title,
    describe,
    pic,
    cover_url: addressOf(pic, origin),
    wheat_num,
    use_wheat_money: use_wheat_money / 100,
    room_bj: JSON.stringify(room_bj),
    category: {
      id: category.id,
      title: category.title,
      image: category.image,
      template_id: category.template_id,
    },
    categroy_id: category.id,
    user: person(owner),
    creator: person(owner),
    creator_id: owner.waste_id,
    city_name,
    city_code: city_name && `${owner.area_code.slice(0, 4)}00`,
    ...room.link_settings,
  }
}

export function roomPage({ db, origin }: Context, query: Query<RoomRow>, paging: Paging): PagedData<Room> {
  const page = pageOf(db, query, paging)
  return { ...page, data: page.data.map((row) => roomRecord(row, origin)) }
}

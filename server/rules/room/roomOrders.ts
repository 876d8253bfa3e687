import { and, asc, desc, eq, gte, or, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import type { Executor } from '#contract/roomGifts'
import type { RoomOrder, RoomWorker } from '#contract/roomOrders'
import { RoomGroup } from '#contract/roomRoles'
import { HOST_SEAT } from '#contract/rooms'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { pageOf, type Paging } from '../../queries'
import type { Context } from '../../serve'
import { gift_records, gifts, order_workers } from '../../tables/gifts'
import { room_staff } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { isNamed, person } from '../account/accounts'
import { giftFiles } from '../gifts'
import { givenIn } from './roomGifts'
import { roleIn, roomByNumber } from './rooms'
import { tellChange } from './roomState'
import { rulesOf } from './seatRules'
import { leaveSeats, seatsHeldBy } from './seats'

// What the staff of a voice room works with: what was paid for there, and the people who serve.

const YEAR = 366 * 86_400

/** What was paid for in a room within a year, the newest first. */
export function ordersIn(
  { db, now, origin }: Context,
  room_num: number,
  keyword: string,
  paging: Paging,
): PagedData<RoomOrder> {
  const workers = db.select().from(order_workers).where(eq(order_workers.gift_record_id, gift_records.id))
  const orders = db
    .select({
      record: gift_records,
      gift: gifts,
      giver: users,
      named: sql<number>`exists ${workers}`.as('named'),
    })
    .from(gift_records)
    .innerJoin(gifts, eq(gifts.gift_id, gift_records.gift_id))
    .innerJoin(users, eq(users.id, gift_records.giver_id))
    .where(
      and(
        givenIn(room_num),
        gte(gift_records.created_at, now - YEAR),
        // An order is found by its giver and by its gift.
        keyword ? or(isNamed(keyword), sql`instr(lower(${gifts.title}), lower(${keyword}))`) : undefined,
      ),
    )
    .orderBy(desc(gift_records.id))
  const page = pageOf(db, orders, paging)
  const data = page.data.map(({ record, gift, giver, named }): RoomOrder => {
    const { id, scene, scene_id, event, number, total } = record
    return {
      id,
      scene,
      scene_id,
      event,
      number,
      is_dispatch: named,
      waste_id: giver.waste_id,
      puser: person(giver),
      gift: { title: gift.title, image: giftFiles(gift, origin).image, price: total / number / 100 },
      total_money: total / 100,
    }
  })
  return { ...page, data }
}

/** Who does what was ordered with a gift. */
export const workersOf = (db: Database, room_num: number, id: number): Executor[] =>
  db
    .select({ worker: order_workers, user: users })
    .from(order_workers)
    .innerJoin(gift_records, eq(gift_records.id, order_workers.gift_record_id))
    .innerJoin(users, eq(users.id, order_workers.user_id))
    .where(and(eq(gift_records.id, id), givenIn(room_num)))
    .all()
    .map(({ worker: { number, unit_price }, user: { waste_id } }) => ({
      waste_id,
      number,
      unit_price: unit_price / 100,
    }))

/** All who serve in a room, the owner first. */
export const staffOf = (db: Database, room_num: number): RoomWorker[] =>
  db
    .select({ staff: room_staff, user: users })
    .from(room_staff)
    .innerJoin(users, eq(users.id, room_staff.user_id))
    .where(eq(room_staff.room_num, room_num))
    .orderBy(asc(room_staff.group_id), asc(users.id))
    .all()
    .map(({ staff, user }) => ({
      waste_id: user.waste_id,
      unit_price: staff.unit_price / 100,
      number: 1,
      puser: person(user),
    }))

/** What somebody is in the staff of this room; those of others don't count. */
export function expectWorker(db: Database, room_num: number, user: User) {
  const role = roleIn(db, room_num, user)
  if (!role) throw new Refusal('该用户不是本房间的工作人员')
  return role
}

const placeOf = ({ id }: User, room_num: number) =>
  and(eq(room_staff.room_num, room_num), eq(room_staff.user_id, id))

export function changePrice(work: Work, room_num: number, user: User, unit_price: number) {
  expectWorker(work.db, room_num, user)
  work.db.update(room_staff).set({ unit_price }).where(placeOf(user, room_num)).run()
  tellChange(work, room_num)
}

/** Whoever is dismissed stays in the room, but speaks from no place that only staff has. */
export function dismiss(work: Work, room_num: number, user: User) {
  const { db } = work
  if (expectWorker(db, room_num, user).group_id === RoomGroup.owner) throw new Refusal('不能撤销房主的职务')
  db.delete(room_staff).where(placeOf(user, room_num)).run()
  const isHost = seatsHeldBy(db, user, room_num).some(({ place }) => place === HOST_SEAT)
  if (isHost || rulesOf(roomByNumber(db, room_num)!).seatless) leaveSeats(work, user, room_num)
  tellChange(work, room_num)
}

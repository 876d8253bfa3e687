import { and, desc, eq, gt, isNull, lte, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import { NoticeKind } from '#contract/notice'
import { type Executor, type GiftRank, type PopularityRank, RoomOrderEvent } from '#contract/roomGifts'
import { sharesOf } from '#contract/roomOrders'
import { isRoomStaff } from '#contract/roomRoles'
import { Refusal } from '../../answer'
import { type Database, withEach, type Work } from '../../database'
import { countOf, pageOf, type Paging, rowsOfPage } from '../../queries'
import { gift_records, order_workers } from '../../tables/gifts'
import { holds } from '../../tables/ledger'
import { room_staff } from '../../tables/rooms'
import type { User } from '../../tables/users'
import { expectUser, nameOf, person, userById } from '../account/accounts'
import {
  announcementOf,
  type GiftChoice,
  giftScenes,
  givenAt,
  giveGift,
  isForOrders,
  moneyOf,
} from '../gifts'
import { book, canPay, coins, giveBack, heldFor, settle } from '../money/ledger'
import { earnNobility } from './nobility'
import { phonesOf, tellRoom } from './presence'
import { notify, type Told } from '../notices'
import { scoreGift } from './roomLinks'
import { expectRoom, roleIn, roomByNumber } from './rooms'
import { rulesOf } from './seatRules'

// Gifts in voice rooms, and the services that are ordered with them.

/** How many hours an order waits for its dispatch. */
const PATIENCE = 24

/** In a query on `gift_records`: those of a room. */
export const givenIn = (room_num: number) => givenAt(giftScenes.room, String(room_num))

/**
 * Charges a gift to a room, or to somebody there. In a contest it counts for that room. Services are those of people on
 * seats: where there are none, an order is a present like any other, and its money doesn't wait.
 */
function giveIn(
  work: Work,
  from: User,
  room_num: number,
  choice: GiftChoice,
  { event, to }: { event: number; to?: User },
) {
  const row = expectRoom(work.db, from, room_num)
  const place = { scene: giftScenes.room, scene_id: String(room_num) }
  const waits = event === RoomOrderEvent.order && rulesOf(row).places(row.room).length > 0
  const given = giveGift(work, { from, to, ...choice, ...place, event, waits })
  scoreGift(work, from, room_num, given.total)
  earnNobility(work, from, room_num, given.total - given.returned)
  return given
}

/** Gives a gift to a room, where everybody hears of it. As an order it waits until staff has named somebody. */
export function giveToRoom(work: Work, from: User, room_num: number, choice: GiftChoice, isOrder: boolean) {
  const event = isOrder ? RoomOrderEvent.order : RoomOrderEvent.reward
  const { id } = giveIn(work, from, room_num, choice, { event })
  announce(work, from, room_num, choice)
  if (heldFor(work.db, moneyOf(id))) callStaff(work, from, room_num)
  return id
}

/** Tells whoever can dispatch an order of it, unless they are there to see it. */
function callStaff(work: Work, from: User, room_num: number) {
  const { db } = work
  const { title } = roomByNumber(db, room_num)!.room
  const memo = `在语音室“${title}”点了单，请在${PATIENCE}小时内派单，过时星币会退回给用户。`
  const staff = db.select().from(room_staff).where(eq(room_staff.room_num, room_num)).all()
  for (const { user_id: id, group_id } of staff)
    if (isRoomStaff({ group_id }) && id !== from.id && !phonesOf(db, room_num, { id }).length)
      notify(work, id, { classify: NoticeKind.roomOrder, by: from, memo })
}

function announce(work: Work, from: User, room_num: number, choice: GiftChoice) {
  const announcement = announcementOf(work.db, from, choice)
  tellRoom(work, room_num, (line) => ({ roomid: room_num, ...announcement(line) }))
}

/**
 * Gives a gift of their own to each of certain people in a room. One for orders buys the service of whoever has a price
 * there. All else are presents, of which the room hears.
 */
export function giveToPeople(work: Work, from: User, room_num: number, choice: GiftChoice, people: number[]) {
  const { db } = work
  if (!people.length) throw new Refusal('请选择人员!')
  // Whoever gives to all seats may sit on one of them.
  const others = [...new Set(people)].filter((waste_id) => waste_id !== from.waste_id)
  if (!others.length) throw new Refusal('不能给自己送礼物')

  const isOrder = isForOrders(db, choice)
  const receivers = others.map((waste_id) => expectUser(db, waste_id))
  const given = receivers.map((to) => {
    const price = isOrder && roleIn(db, room_num, to)?.unit_price
    if (price) return order(work, from, room_num, choice, to, price)
    return giveIn(work, from, room_num, choice, { event: RoomOrderEvent.reward, to })
  })
  const presents = given.filter(({ event }) => event === RoomOrderEvent.reward).length
  if (presents) announce(work, from, room_num, { ...choice, number: choice.number * presents })
  return given[0]!.id
}

/** Orders somebody's service: once for each gift, as far as these pay for it. */
function order(
  work: Work,
  from: User,
  room_num: number,
  choice: GiftChoice,
  worker: User,
  unit_price: number,
) {
  const given = giveIn(work, from, room_num, choice, { event: RoomOrderEvent.order })
  const price = Math.round(unit_price * 100)
  const number = Math.min(choice.number, Math.floor(given.total / price))
  if (!number) throw new Refusal(`${nameOf(worker)}的服务要${coins(price)}，请换一份礼物或多送几份`)
  dispatch(work, room_num, given.id, [{ waste_id: worker.waste_id, number, unit_price }])
  return given
}

const isDispatched = (db: Database, id: number) =>
  countOf(db, order_workers, eq(order_workers.gift_record_id, id)) > 0

/**
 * Names who does what was ordered, once. They are paid for it out of the order, see `sharesOf`, and the rest returns to
 * the giver. Nobody orders from themselves.
 */
export function dispatch(work: Work, room_num: number, id: number, workers: Executor[]) {
  const { db } = work
  const order = db
    .select()
    .from(gift_records)
    .where(and(eq(gift_records.id, id), givenIn(room_num)))
    .get()
  if (order?.event !== RoomOrderEvent.order || isDispatched(db, id)) throw new Refusal('订单状态不正确!')
  if (!workers.length) throw new Refusal('请选择人员!')
  const giver = userById(db, order.giver_id)
  if (workers.some(({ waste_id }) => waste_id === giver.waste_id)) throw new Refusal('不能派单给下单的人')

  const named = new Map(workers.map((worker) => [worker.waste_id, worker]))
  const services = [...named.values()].map(({ waste_id, number, unit_price }) => {
    const worker = expectUser(db, waste_id)
    // Staff may read this, and has no part in what is between the two.
    if (!canPay(db, giver, worker)) throw new Refusal(`${nameOf(worker)}不能接这个订单，请换一位`)
    return { user_id: worker.id, number, unit_price: Math.round(unit_price * 100) }
  })
  const shares = sharesOf(order.total, services)
  for (const [place, service] of services.entries()) {
    db.insert(order_workers)
      .values({ gift_record_id: id, ...service })
      .run()
    const cents = shares[place]!
    const people = { to: { id: service.user_id }, other: giver }
    if (cents) book(work, { ...people, cents, reason: 'room', subject: id, memo: '语音室接单' })
    notify(work, service.user_id, {
      classify: NoticeKind.roomOrder,
      by: giver,
      memo: `在语音室点了你的服务${cents ? `，已获得${coins(cents)}` : ''}。`,
    })
  }
  // A present to a room without seats has been paid to the service.
  if (!heldFor(db, moneyOf(id))) return
  const paid = shares.reduce((sum, cents) => sum + cents, 0)
  settle(work, moneyOf(id), { cents: paid })
  const rest = repay(work, order, '语音室点单已接，剩余金额已退回')
  const tell = (told: Pick<Told, 'by' | 'memo'>) =>
    notify(work, giver.id, { classify: NoticeKind.roomOrder, ...told })
  for (const [place, { user_id }] of services.entries())
    tell({ by: userById(db, user_id), memo: `在语音室接了你的单，共${coins(shares[place]!)}。` })
  if (rest) tell({ memo: `语音室点单已接，剩余${coins(rest)}已退回。` })
}

/** Returns what an order has not cost. The rest counts for the ranks from now on. Answers the cents. */
function repay(work: Work, order: typeof gift_records.$inferSelect, memo: string) {
  const { id, giver_id, scene_id, returned } = order
  const cents = giveBack(work, moneyOf(id), memo)
  earnNobility(work, { id: giver_id }, Number(scene_id), returned - cents)
  work.db.update(gift_records).set({ returned: cents }).where(eq(gift_records.id, id)).run()
  return cents
}

/** Returns the money of orders that nobody has dispatched in time, and forgets them. To be called as time passes. */
export function endWaitingOrders(work: Work) {
  const { db, now } = work
  const waits = and(eq(holds.reason, 'gift'), isNull(holds.other_id), gt(holds.left, 0))
  const due = db
    .select({ order: gift_records })
    .from(holds)
    .innerJoin(gift_records, eq(gift_records.id, sql`cast(${holds.subject} as integer)`))
    .where(and(waits, lte(holds.created_at, now - PATIENCE * 3600)))
    .all()
  withEach(work, due, (work, { order }) => {
    const cents = repay(work, order, '语音室点单没有人接，金额已退回')
    work.db.delete(gift_records).where(eq(gift_records.id, order.id)).run()
    notify(work, order.giver_id, {
      classify: NoticeKind.roomOrder,
      memo: `你在语音室点的单${PATIENCE}小时内没有人接，${coins(cents)}已退回。`,
    })
  })
}

/** Who has given the most in a room. */
export function giftRanks(db: Database, room_num: number, paging: Paging): PagedData<GiftRank> {
  const money = sql<number>`sum(${gift_records.total} - ${gift_records.returned})`.as('money')
  const givers = db
    .select({ id: gift_records.giver_id, money })
    .from(gift_records)
    .where(and(givenIn(room_num), gt(gift_records.total, gift_records.returned)))
    .groupBy(gift_records.giver_id)
    .orderBy(desc(money), gift_records.giver_id)
  const page = pageOf(db, givers, paging)
  const data = page.data.map(({ id, money }) => {
    const puser = person(userById(db, id))
    return { waste_id: puser.waste_id, puser, tmoney: money / 100 }
  })
  return { ...page, data }
}

/** Of whom the most was ordered in a room. */
export function popularityRanks(db: Database, room_num: number, paging: Paging): PopularityRank[] {
  const number = sql<number>`sum(${order_workers.number})`.as('services')
  const workers = db
    .select({ id: order_workers.user_id, number })
    .from(gift_records)
    .innerJoin(order_workers, eq(order_workers.gift_record_id, gift_records.id))
    .where(givenIn(room_num))
    .groupBy(order_workers.user_id)
    .orderBy(desc(number), order_workers.user_id)
  return rowsOfPage(workers, paging).map(({ id, number }) => {
    const user = person(userById(db, id))
    return { waste_id: user.waste_id, user, number }
  })
}

import { and, desc, eq, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import { NoticeKind } from '#contract/notice'
import { type Executor, type GiftRank, type PopularityRank, RoomOrderEvent } from '#contract/roomGifts'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countOf, pageOf, type Paging, rowsOfPage } from '../../queries'
import { gift_records, order_workers } from '../../tables/gifts'
import type { User } from '../../tables/users'
import { expectUser, nameOf, person, userById } from '../account/accounts'
import { announcementOf, type GiftChoice, giftScenes, givenAt, giveGift } from '../gifts'
import { book, canPay } from '../money/ledger'
import { earnNobility } from './nobility'
import { tellRoom } from './presence'
import { notify } from '../notices'
import { scoreGift } from './roomLinks'
import { expectRoom, roleIn } from './rooms'

// Gifts in voice rooms, and the services that are ordered with them.

/** In a query on `gift_records`: those of a room. */
export const givenIn = (room_num: number) => givenAt(giftScenes.room, String(room_num))

/** Charges a gift to a room, or to somebody there. In a contest it counts for that room. */
function giveIn(
  work: Work,
  from: User,
  room_num: number,
  choice: GiftChoice,
  { event, to }: { event: number; to?: User },
) {
  expectRoom(work.db, from, room_num)
  const place = { scene: giftScenes.room, scene_id: String(room_num) }
  const { id, total } = giveGift(work, { from, to, ...choice, ...place, event })
  scoreGift(work, from, room_num, total)
  earnNobility(work, from, room_num, total)
  return id
}

/** Gives a gift to a room, where everybody hears of it. As an order it waits until staff has named somebody. */
export function giveToRoom(work: Work, from: User, room_num: number, choice: GiftChoice, isOrder: boolean) {
  const event = isOrder ? RoomOrderEvent.order : RoomOrderEvent.reward
  const id = giveIn(work, from, room_num, choice, { event })
  announce(work, from, room_num, choice)
  return id
}

function announce(work: Work, from: User, room_num: number, choice: GiftChoice) {
  const announcement = announcementOf(work.db, from, choice)
  tellRoom(work, room_num, (line) => ({ roomid: room_num, ...announcement(line) }))
}

/**
 * Gives to certain people in a room. For those whose service has a price there it is one order of all their services;
 * everybody else gets a gift of their own, of which the room hears.
 */
export function giveToPeople(work: Work, from: User, room_num: number, choice: GiftChoice, people: number[]) {
  const { db } = work
  if (!people.length) throw new Refusal('请选择人员!')
  // Whoever gives to all seats may sit on one of them.
  const others = [...new Set(people)].filter((waste_id) => waste_id !== from.waste_id)
  if (!others.length) throw new Refusal('不能给自己送礼物')

  const chosen = others.map((waste_id): Executor => {
    const unit_price = roleIn(db, room_num, expectUser(db, waste_id))?.unit_price ?? 0
    return { waste_id, number: choice.number, unit_price }
  })
  const guests = chosen.filter(({ unit_price }) => !unit_price)
  const workers = chosen.filter(({ unit_price }) => unit_price)

  const ids = guests.map(({ waste_id }) =>
    giveIn(work, from, room_num, choice, { event: RoomOrderEvent.reward, to: expectUser(db, waste_id) }),
  )
  if (guests.length) announce(work, from, room_num, { ...choice, number: choice.number * guests.length })
  if (workers.length) {
    const id = giveIn(work, from, room_num, choice, { event: RoomOrderEvent.order })
    dispatch(work, room_num, id, workers)
    ids.push(id)
  }
  return ids[0]!
}

const isDispatched = (db: Database, id: number) =>
  countOf(db, order_workers, eq(order_workers.gift_record_id, id)) > 0

/**
 * Names who does what was ordered, once. They are paid for it out of the order: their prices, or less where the order
 * was cheaper. Nobody orders from themselves.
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
  const asked = services.reduce((sum, { number, unit_price }) => sum + number * unit_price, 0)
  for (const service of services) {
    db.insert(order_workers)
      .values({ gift_record_id: id, ...service })
      .run()
    const price = service.number * service.unit_price
    const cents = Math.floor(price * Math.min(1, order.total / asked))
    const people = { to: { id: service.user_id }, other: giver }
    if (cents) book(work, { ...people, cents, reason: 'room', subject: id, memo: '语音室接单' })
    notify(work, service.user_id, {
      classify: NoticeKind.roomOrder,
      memo: `${nameOf(giver)}在语音室点了你的服务${cents ? `，已获得${cents / 100}星币` : ''}。`,
    })
  }
}

/** Who has given the most in a room. */
export function giftRanks(db: Database, room_num: number, paging: Paging): PagedData<GiftRank> {
  const money = sql<number>`sum(${gift_records.total})`.as('money')
  const givers = db
    .select({ id: gift_records.giver_id, money })
    .from(gift_records)
    .where(givenIn(room_num))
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

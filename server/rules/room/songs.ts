import { and, desc, eq, gte, inArray, sum } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import type { PopularityRank } from '#contract/roomGifts'
import { SONG_SEATS } from '#contract/rooms'
import type { Song, SongCategory } from '#contract/songs'
import { Refusal } from '../../answer'
import { startOfDay } from '../../clock'
import type { Database, Work } from '../../database'
import { type Paging, rowsOfPage } from '../../queries'
import { song_orders, songs } from '../../tables/songs'
import { type User, users } from '../../tables/users'
import { nameOf, person } from '../account/accounts'
import { book } from '../money/ledger'
import { earnNobility } from './nobility'
import { tellRoom } from './presence'
import { notify } from '../notices'
import { expectRoom } from './rooms'
import { sitterAt } from './seats'

const songRecord = ({ category, skill_price, ...song }: typeof songs.$inferSelect): Song => ({
  ...song,
  skill_price: skill_price / 100,
})

export function songLists(db: Database): SongCategory[] {
  const all = db.select().from(songs).orderBy(songs.id).all()
  return [...new Set(all.map(({ category }) => category))].map((title) => ({
    title,
    songs: all.filter(({ category }) => category === title).map(songRecord),
  }))
}

/** Orders songs of whoever is the singer in a room now, and tells everybody there. */
export function orderSongs(work: Work, user: User, room_num: number, ids: number[]) {
  const { db, now } = work
  expectRoom(db, user, room_num)
  const singer = sitterAt(db, { room_num, place: SONG_SEATS.singer })?.user_id
  if (!singer) throw new Refusal('演唱者不在，暂时不能点歌')
  if (singer === user.id) throw new Refusal('不能给自己点歌')
  const chosen = db.select().from(songs).where(inArray(songs.id, ids)).all()
  if (!chosen.length) throw new Refusal('请选择歌曲!')
  const cents = chosen.reduce((total, song) => total + song.skill_price * song.skill_number, 0)
  const order = db
    .insert(song_orders)
    .values({ room_num, user_id: user.id, number: chosen.length, created_at: now })
    .returning()
    .get()

  const titles = chosen.map(({ title }) => title).join('、')
  const memo = `语音室点歌：${titles}`
  const people = { from: user, to: { id: singer } }
  if (cents) book(work, { ...people, cents, reason: 'room', subject: `song${order.id}`, memo })
  earnNobility(work, user, room_num, cents)
  notify(work, singer, { classify: NoticeKind.songs, by: user, memo: `在语音室请你唱：${titles}` })

  // One that is named twice is paid for once.
  const inOrder = [...new Set(ids)].flatMap((id) => chosen.filter((song) => song.id === id))
  tellRoom(work, room_num, {
    code: 'choose_song',
    id: order.id,
    text: `${nameOf(user)}点歌成功!`,
    roomid: room_num,
    waste_id: user.waste_id,
    data: inOrder.map(songRecord),
  })
  return order.id
}

const ordersIn = (db: Database, room_num: number, since = 0) =>
  db
    .select({ user: users, number: sum(song_orders.number).mapWith(Number).as('number') })
    .from(song_orders)
    .innerJoin(users, eq(users.id, song_orders.user_id))
    .where(and(eq(song_orders.room_num, room_num), gte(song_orders.created_at, since)))
    .groupBy(song_orders.user_id)
    .orderBy(desc(sum(song_orders.number)), users.id)

/** Who has ordered songs today, the most eager first. */
export const todaysOrderers = ({ db, now }: Work, room_num: number) =>
  ordersIn(db, room_num, startOfDay(now))
    .limit(100)
    .all()
    .map(({ user, number }) => ({ avatar: user.avatar, number }))

export const songRanks = (db: Database, room_num: number, paging: Paging): PopularityRank[] =>
  rowsOfPage(ordersIn(db, room_num), paging).map(({ user, number }) => ({
    waste_id: user.waste_id,
    user: person(user),
    number,
  }))

import { and, desc, eq, exists, gt, inArray, min, ne, or, sql } from 'drizzle-orm'
import { type SQLiteColumn, unionAll } from 'drizzle-orm/sqlite-core'
import type { Received } from '#contract/call'
import {
  mapCategories,
  type MapMessage,
  type MapNote,
  mapRefusal,
  type mapTalkCalls,
  type PersonAround,
} from '#contract/mapTalk'
import { Mark } from '#contract/marks'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countUse } from '../limits'
import { bucketPlaceOf } from '../media/addresses'
import { idsOf } from '../queries'
import type { Context } from '../serve'
import { map_messages } from '../tables/mapTalk'
import { moods } from '../tables/moods'
import { positions } from '../tables/positions'
import { type User, users } from '../tables/users'
import { nameOf, userById } from './account/accounts'
import { canMeet, showsArea } from './people/people'
import { cellOf, cellsAround, LEVELS, placeShown, positionOf, savePosition } from './people/positions'
import { marksOn } from './reactions'

/** So many others a phone gets at once. */
const MOST = 499
/** They are chosen from so many at most, should a whole stadium be around. */
const COMPARED = 3000
/** Whoever hasn't been seen for so long is gone. */
const SEEN = 30 * 86_400

type Point = Record<'longitude' | 'latitude', number>

const noteOf = ({
  longitude,
  latitude,
  createtime,
  cate_id,
  title,
}: Omit<MapNote, 'cate_name'>): MapNote => ({
  longitude,
  latitude,
  createtime,
  cate_id,
  title,
  cate_name: mapCategories.find(({ value }) => value === cate_id)?.text ?? '',
})

/** In a query on `users`: those whom the map may show to a user. */
const isOnMap = (db: Database, user: User) => or(eq(users.id, user.id), and(canMeet(db, user), showsArea))

/** In a query on `users`: the number of their latest message. */
const latestMessage = (db: Database) =>
  db
    .select({ id: map_messages.id })
    .from(map_messages)
    .where(eq(map_messages.user_id, users.id))
    .orderBy(desc(map_messages.id))
    .limit(1)

/** The ids of others who were lately around a place, or have published something there, the nearest first. */
function othersAround({ db, now }: Work, user: User, point: Point) {
  // Degrees of longitude are closer together the further north they are.
  const narrow = Math.cos((point.latitude * Math.PI) / 180) ** 2
  const near = (table: typeof positions | typeof map_messages, time: SQLiteColumn, level: number) => {
    const { user_id, longitude, latitude, cell } = table
    const lately = and(cellsAround(cell, point, level), gt(time, now - SEEN), ne(user_id, user.id))
    const found = db.select({ user_id, longitude, latitude }).from(table).where(lately).limit(COMPARED)
    return db.select().from(found.as('found'))
  }
  // From small cells to large ones, until there are enough: people live close together or far apart.
  for (const level of LEVELS) {
    const both = unionAll(
      near(positions, positions.updated_at, level),
      near(map_messages, map_messages.createtime, level),
    ).as('both')
    const north = sql`(${both.latitude} - ${point.latitude})`
    const east = sql`(${both.longitude} - ${point.longitude})`
    const found = db
      .select({ id: both.user_id })
      .from(both)
      .groupBy(both.user_id)
      .orderBy(min(sql`${north} * ${north} + ${east} * ${east} * ${narrow}`))
      .limit(MOST)
      .all()
    if (found.length === MOST || level === LEVELS.at(-1)) return idsOf(found)
  }
  return []
}

const personAround = (
  user: Pick<User, 'waste_id' | 'gender' | 'nickname' | 'nickname_wechat' | 'avatar'>,
  { longitude, latitude }: Point,
  message: Omit<MapNote, 'cate_name'> | null,
): PersonAround => ({
  waste_id: user.waste_id,
  gender: user.gender,
  nickname: nameOf(user),
  avatar: user.avatar,
  now_longitude: longitude,
  now_latitude: latitude,
  message: message ? noteOf(message) : '',
})

/** Who is around a place: the user, who is there now, then others, the nearest first. */
export function peopleAround(work: Work, user: User, point: Point): PersonAround[] {
  const { db, now } = work
  savePosition(work, user, point)
  const ids = [user.id, ...othersAround(work, user, point)]
  const { waste_id, gender, nickname, nickname_wechat, avatar } = users
  const { longitude, latitude, createtime, cate_id, title } = map_messages
  const people = db
    .select({
      id: users.id,
      user: { waste_id, gender, nickname, nickname_wechat, avatar },
      place: { longitude: positions.longitude, latitude: positions.latitude },
      message: { longitude, latitude, createtime, cate_id, title },
    })
    .from(users)
    .leftJoin(positions, and(eq(positions.user_id, users.id), gt(positions.updated_at, now - SEEN)))
    .leftJoin(map_messages, eq(map_messages.id, latestMessage(db)))
    .where(and(sql`${users.id} in (select value from json_each(${JSON.stringify(ids)}))`, isOnMap(db, user)))
    .all()
  const byId = new Map(people.map((row) => [row.id, row]))
  return ids.flatMap((id) => {
    const found = byId.get(id)
    // Who has not been seen is known by a message.
    const place = id === user.id ? point : (found?.place ?? found?.message)
    return found && place ? personAround(found.user, place, found.message) : []
  })
}

type Form = Omit<Received<(typeof mapTalkCalls)['map/addinfo']>, 'purchase_id'>

/** Publishes a message, and answers its author as others see them on the map from now on. */
export function publishMessage(
  context: Context,
  { msg_cate_id, longitude, latitude, is_marked, ...form }: Form,
) {
  const { db, user, now, origin } = context
  const refused = mapRefusal({ ...form, msg_cate_id })
  if (refused) throw new Refusal(refused)
  if (!mapCategories.some(({ value }) => value === msg_cate_id)) throw new Refusal('请选择分类!')
  const seen = positionOf(db, user)
  const chosen = longitude !== '' && latitude !== '' && { longitude, latitude }
  const place = chosen && !is_marked ? placeShown(user, chosen, seen) : chosen || seen
  if (!place) throw new Refusal('请先允许定位，再发布信息！')
  countUse({ posts: user.id })

  const labels = idsOf(form.label_ids)
  const message = db
    .insert(map_messages)
    .values({
      ...form,
      user_id: user.id,
      cate_id: msg_cate_id,
      createtime: now,
      ...place,
      cell: cellOf(place),
      label_ids: db
        .select({ id: moods.id, title: moods.title })
        .from(moods)
        .where(inArray(moods.id, labels))
        .all(),
      pic: form.pic.map((picture) => ({ ...picture, value: bucketPlaceOf(picture.value, origin) })),
    })
    .returning()
    .get()
  return personAround(user, seen ?? place, message)
}

/** A message with what others have made of it. */
function findMessage(db: Database, id: number): MapMessage | undefined {
  const row = db
    .select({ message: map_messages, likes: marksOn(db, Mark.likeMapMessage, map_messages.id) })
    .from(map_messages)
    .where(eq(map_messages.id, id))
    .get()
  if (!row) return
  const { message, likes } = row
  const author = userById(db, message.user_id)
  const { waste_id, avatar, gender } = author
  return {
    ...noteOf(message),
    id,
    waste_id,
    describe: message.describe,
    thumb_number: likes,
    uinfo: { waste_id, avatar, gender, nickname: nameOf(author) },
    label_ids: message.label_ids.length ? JSON.stringify(message.label_ids) : '',
    pic: JSON.stringify(message.pic),
  }
}

/** A message for strangers outside the app, and its author. */
export const publicMessage = (db: Database, id: number) =>
  db
    .select({ message: map_messages, author: users })
    .from(map_messages)
    .innerJoin(users, eq(users.id, map_messages.user_id))
    .where(and(eq(map_messages.id, id), eq(users.closed_at, 0), eq(users.young_type, 0), showsArea))
    .get()

/** A message, for as long as the map shows its author to the user. */
export function messageOf({ db, user, now }: Context, id: number) {
  const seen = db
    .select()
    .from(positions)
    .where(and(eq(positions.user_id, users.id), gt(positions.updated_at, now - SEEN)))
  const isLately = or(eq(users.id, user.id), gt(map_messages.createtime, now - SEEN), exists(seen))
  const found = db
    .select({ id: map_messages.id })
    .from(map_messages)
    .innerJoin(users, eq(users.id, map_messages.user_id))
    .where(and(eq(map_messages.id, id), isOnMap(db, user), isLately))
    .get()
  return found && findMessage(db, found.id)
}

export function expectMessage(context: Context, id: number) {
  const message = messageOf(context, id)
  if (!message) throw new Refusal('信息不存在或已被删除')
  return message
}

export function latestOf(context: Context, author: User) {
  const { db } = context
  const latest = db
    .select({ id: map_messages.id })
    .from(map_messages)
    .where(eq(map_messages.user_id, author.id))
    .orderBy(desc(map_messages.id))
    .limit(1)
    .get()
  return expectMessage(context, latest?.id ?? 0)
}

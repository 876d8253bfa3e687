import { and, asc, desc, eq, type SQL } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import type { GiftRecord, WaitingGift } from '#contract/gift'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countUse } from '../limits'
import { pageOf, type Paging } from '../queries'
import type { Context } from '../serve'
import { gift_records, gifts } from '../tables/gifts'
import { type User, users } from '../tables/users'
import { nameOf } from './account/accounts'
import { tellGroup, tellReader } from './chat/announcing'
import { conversationOf } from './chat/conversations'
import { book, hold } from './money/ledger'
import { once } from './money/purchases'
import { notify } from './notices'
import { publicProfile } from './people/profiles'
import { finishTask } from './stars/dailyTasks'

/** Where a gift was given, by the numbers that the records of received gifts show. */
export const giftScenes = { post: 0, chat: 4, profile: 5, video: 6, crowd: 7, room: 8 }

/** In a query on `gift_records`: those that were given at one place, see `Giving`. */
export const givenAt = (scene: number, scene_id: string | SQL) =>
  and(eq(gift_records.scene, scene), eq(gift_records.scene_id, scene_id))

/** The full addresses of a gift's picture and animation. */
export function giftFiles({ image, animation }: { image: string; animation: string }, origin: string) {
  const folder = `${origin}/assets/gifts`
  return { image: `${folder}/${image}`, animation_url: `${folder}/${animation}` }
}

const findGift = (db: Database, gift_id: string) =>
  db.select().from(gifts).where(eq(gifts.gift_id, gift_id)).get()

export type GiftChoice = Pick<Giving, 'gift_id' | 'number'>

/** Whether a gift orders a service in a room. */
export const isForOrders = (db: Database, { gift_id }: GiftChoice) => findGift(db, gift_id)?.classify === 0

interface Giving {
  from: User
  /** Nobody where it is for all who are present. */
  to?: User
  gift_id: string
  number: number
  scene: number
  /** The conversation, post or room; none on a profile. */
  scene_id?: string
  /** One of `RoomOrderEvent`. */
  event?: number
  /** What it costs is held until it is known who gets it, see `moneyOf`. */
  waits?: boolean
}

/** What the money of a gift moves for. */
export const moneyOf = (id: number) => ({ reason: 'gift', subject: id }) as const

/**
 * Lets a phone give something, once, however often it asks. That counts as one use, whoever gets something by it, also
 * when it is refused: to give to many takes a while.
 */
export const giveOnce = (context: Context, purchase_id: string, give: () => number) =>
  once(context, purchase_id, () => {
    countUse({ gifts: context.user.id })
    return give()
  })

/** Charges a gift at the server's own price, and answers its record. */
export function giveGift(
  work: Work,
  { from, to, gift_id, number, scene, scene_id = '', event = 0, waits }: Giving,
) {
  if (!Number.isSafeInteger(number) || number < 1) throw new Refusal('礼物数量不正确')
  if (to?.id === from.id) throw new Refusal('不能给自己送礼物')
  const gift = findGift(work.db, gift_id)
  if (!gift) throw new Refusal('这个礼物已经下架了')

  const total = gift.price * number
  const people = { giver_id: from.id, receiver_id: to?.id ?? null }
  const money = { total, returned: waits ? total : 0 }
  const given = work.db
    .insert(gift_records)
    .values({ gift_id, ...people, number, ...money, scene, scene_id, event, created_at: work.now })
    .returning()
    .get()
  chargeGift(work, given, gift.title, waits ? hold : book)
  if (to) notify(work, to.id, { classify: NoticeKind.gift, by: from, memo: `送给你${gift.title}X${number}` })
  finishTask(work, from, 'gift')
  return given
}

export function chargeGift(
  work: Work,
  { id, giver_id, receiver_id, total, number }: typeof gift_records.$inferSelect,
  title: string,
  pay: typeof hold = book,
) {
  const people = { from: { id: giver_id }, other: receiver_id ? { id: receiver_id } : undefined }
  const memo = `送出礼物：${title}X${number}`
  pay(work, { ...people, ...moneyOf(id), cents: total, memo })
}

/** How open pages hear of a gift. */
export function announcementOf(db: Database, from: User, { gift_id, number }: GiftChoice) {
  const gift = findGift(db, gift_id)!
  const [giver_name, gift_name] = [nameOf(from), gift.title]
  return ({ origin }: { origin: string }) => {
    const { image: gift_image, animation_url: gift_animation_url } = giftFiles(gift, origin)
    return {
      code: 'brush_gifts' as const,
      text: `${giver_name}刷礼物:${gift_name}X${number},礼物ID${gift_id}`,
      waste_id: from.waste_id,
      data: {
        giver_name,
        giver_avatar: from.avatar,
        gift_id,
        gift_name,
        gift_image,
        gift_animation_url,
        gift_number: number,
      },
    }
  }
}

/** Gives a gift from somebody's profile. It shows at once if they have the chat with the giver open. */
export function giveOnProfile(work: Work, from: User, to: User, choice: GiftChoice) {
  const { id } = giveGift(work, { from, to, ...choice, scene: giftScenes.profile })
  const session_code = conversationOf(work.db, from, to) ?? 0
  const announce = announcementOf(work.db, from, choice)
  tellReader(work, to, from, (line) => ({ use_type: 'daily', session_code, ...announce(line) }))
  return id
}

/** Gives a gift to all members of a group. Nobody is paid, but everybody who has the group open sees it. */
export function giveToGroup(work: Work, from: User, session_code: number, choice: GiftChoice) {
  const place = { scene: giftScenes.crowd, scene_id: String(session_code) }
  const { id } = giveGift(work, { from, ...choice, ...place })
  const announce = announcementOf(work.db, from, choice)
  tellGroup(work, session_code, (line) => ({ use_type: 'daily_crowd', session_code, ...announce(line) }))
  return id
}

interface GiftLetter {
  from: User
  to: User
  gift_id: string
  number: number
  /** Unknown to a greeting, which was paid before its conversation began. */
  gift_record_id?: number
  session_code: string
}

/** Lets a letter carry a gift: once, and only one that was paid for this person. Answers its record. */
export function putGiftInLetter(db: Database, { from, to, session_code, ...letter }: GiftLetter) {
  const { gift_id, number, gift_record_id } = letter
  const paid = db
    .select({ id: gift_records.id })
    .from(gift_records)
    .where(
      and(
        eq(gift_records.giver_id, from.id),
        eq(gift_records.receiver_id, to.id),
        eq(gift_records.scene, giftScenes.chat),
        eq(gift_records.gift_id, gift_id),
        eq(gift_records.number, number),
        eq(gift_records.in_letter, false),
        gift_record_id ? eq(gift_records.id, gift_record_id) : undefined,
      ),
    )
    .orderBy(asc(gift_records.id))
    .limit(1)
    .get()
  if (!paid) throw new Refusal('没有找到已付款的礼物')
  return db
    .update(gift_records)
    .set({ in_letter: true, scene_id: session_code })
    .where(eq(gift_records.id, paid.id))
    .returning()
    .get()
}

const givenTo = (db: Database, { id }: User, where?: SQL) =>
  db
    .select({ record: gift_records, gift: gifts, giver: users })
    .from(gift_records)
    .innerJoin(gifts, eq(gifts.gift_id, gift_records.gift_id))
    .innerJoin(users, eq(users.id, gift_records.giver_id))
    .where(and(eq(gift_records.receiver_id, id), where))

/** All gifts that the user has received, the newest first. */
export function receivedGifts({ db, user, origin }: Context, paging: Paging): PagedData<GiftRecord> {
  const page = pageOf(
    db,
    givenTo(db, user).orderBy(desc(gift_records.created_at), desc(gift_records.id)),
    paging,
  )
  const data = page.data.map(({ record: { id, number, total, created_at, scene }, gift, giver }) => ({
    id,
    number,
    scene,
    total_money: total / 100,
    createtime: created_at,
    // Nobody gets a gift before it is paid.
    state: 1,
    gift: { title: gift.title, price: gift.price / 100, image: giftFiles(gift, origin).image },
    puser: publicProfile(giver),
  }))
  return { ...page, data }
}

/** Gifts that the user has received but not looked at, the oldest first; `where` narrows them to a scene. */
export function waitingGifts(
  { db, user, origin }: Context,
  paging: Paging,
  where?: SQL,
): PagedData<WaitingGift> {
  const unseen = givenTo(db, user, and(eq(gift_records.viewed, false), where))
  const page = pageOf(db, unseen.orderBy(asc(gift_records.id)), paging)
  const data = page.data.map(({ record, gift, giver }) => ({
    id: record.id,
    number: record.number,
    gift: { title: gift.title, ...giftFiles(gift, origin) },
    puser: publicProfile(giver),
  }))
  return { ...page, data }
}

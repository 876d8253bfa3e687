import {
  and,
  desc,
  eq,
  getTableColumns,
  gt,
  gte,
  inArray,
  isNull,
  lt,
  lte,
  max,
  ne,
  or,
  sql,
} from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import type { PagedData } from '#contract/call'
import type { ChatLetter, LetterPacket } from '#contract/letter'
import type { OrderCard } from '#contract/mentorOrders'
import { openOrderStates } from '#contract/orderStates'
import { CallState } from '#contract/voiceCalls'
import type { Database, Work } from '../../database'
import { addressOf, jsonOf } from '../../media/addresses'
import { nodesOf } from '../../media/typedText'
import { idsOf, type Paging, prepared, readRows, uncountedPage } from '../../queries'
import type { Context } from '../../serve'
import { calls } from '../../tables/voiceCalls'
import { type Member, members } from '../../tables/conversations'
import { games } from '../../tables/games'
import { type Letter, letters } from '../../tables/letters'
import { mentor_orders } from '../../tables/mentors'
import { red_packets } from '../../tables/redPackets'
import { type User, users } from '../../tables/users'
import { person } from '../account/accounts'
import { callRecord } from '../voiceCalls/calls'
import { isBlocked } from '../people/blocks'
import { changeMember, type Talk } from './conversations'

/** The `state` of a letter that its receiver refused: only the sender sees it. */
export const REFUSED = -1

/** What a letter holds, checked by whoever stores it. Its files are named by `placeOf`. */
export type Writing = Partial<
  Omit<Letter, 'id' | 'session_code' | 'initiate_id' | 'accept_id' | 'createtime'>
>

// Of all that is written, letters are most. What one doesn't hold gets the default of its column.
const columns = Object.entries(getTableColumns(letters))
const blank = Object.fromEntries(columns.map(([name, column]) => [name, column.default ?? null]))
const add = prepared(
  columns.map(([name]) => name as keyof Letter),
  (db, values) => db.insert(letters).values(values).returning(),
)

/** Stores a letter. Whoever should hear of it at once gets it by `writeLetter`. */
export function storeLetter({ db, now }: Work, from: User, talk: Talk, writing: Writing): Letter {
  const { session_code, other } = talk
  const state = other && isBlocked(db, { by: other, other: from }) ? REFUSED : (writing.state ?? 0)
  const people = { initiate_id: from.id, accept_id: other?.id ?? null }
  return add(db, { ...(blank as Letter), ...writing, ...people, state, session_code, createtime: now })
}

const byDraft = prepared(['from', 'draft_id'], (db, { from, draft_id }) =>
  db
    .select()
    .from(letters)
    .where(and(eq(letters.initiate_id, from), eq(letters.draft_id, draft_id))),
)

/** A letter that a phone has sent before, when its answer got lost. */
export const letterOfDraft = (db: Database, from: User, draft_id: string) =>
  byDraft(db, { from: from.id, draft_id })

const sender = alias(users, 'sender')
const receiver = alias(users, 'receiver')
const reader = alias(members, 'reader')

/** Letters with the people they name; a query to narrow down, whose rows `letterRecord` turns into records. */
const lettersWithPeople = (db: Database) =>
  db
    .select({
      letter: letters,
      sender: {
        waste_id: sender.waste_id,
        nickname: sender.nickname,
        nickname_wechat: sender.nickname_wechat,
        avatar: sender.avatar,
      },
      receiver: {
        waste_id: receiver.waste_id,
        nickname: receiver.nickname,
        nickname_wechat: receiver.nickname_wechat,
        avatar: receiver.avatar,
      },
      read_up_to: reader.read_up_to,
      order: mentor_orders,
      game: { title: games.title, cate_logo: games.cate_logo },
      call: calls,
      packet: red_packets,
    })
    .from(letters)
    .innerJoin(sender, eq(sender.id, letters.initiate_id))
    .leftJoin(red_packets, eq(red_packets.id, letters.packet_id))
    // Who claims in a group tells everybody, but it concerns whoever gave the packet.
    .leftJoin(receiver, eq(receiver.id, sql`coalesce(${letters.accept_id}, ${red_packets.creator_id})`))
    .leftJoin(
      reader,
      and(eq(reader.session_code, letters.session_code), eq(reader.user_id, letters.accept_id)),
    )
    .leftJoin(mentor_orders, eq(mentor_orders.id, letters.order_id))
    .leftJoin(games, eq(games.id, mentor_orders.category_id))
    .leftJoin(calls, eq(calls.id, letters.call_id))

export type LetterWithPeople = ReturnType<ReturnType<typeof lettersWithPeople>['all']>[number]

/** The order that a letter brings, in its state of now. */
function orderCard({ order, game }: LetterWithPeople) {
  if (!order || !game) return ''
  const { order_code, state, type, number, price, pay_money } = order
  return JSON.stringify({
    order_code,
    state,
    type,
    number,
    price: price / 100,
    money: pay_money / 100,
    game_name: game.title,
    game_logo: game.cate_logo,
  } satisfies OrderCard)
}

/** The red packet that a letter speaks of, in its state of now. */
function packetCard({ packet }: LetterWithPeople): LetterPacket | '' {
  if (!packet) return ''
  const { id, secret_code, residue_number, luckwords, createtime, expired } = packet
  return { id, secret_code, residue_number, luckwords, createtime, expire_day: Number(expired) }
}

/** People are called as they are now: who has closed the account has no name any more. */
const renamed = (record: string, names: Record<string, string>) =>
  record && JSON.stringify({ ...(JSON.parse(record) as object), ...names })

/** A letter as a phone gets it that reaches the server at `origin`. */
export function letterRecord(row: LetterWithPeople, origin: string): ChatLetter {
  const { letter, sender, receiver, read_up_to, call } = row
  const { initiate_id, accept_id, draft_id, order_id, images, pic, location, gifts, ...rest } = letter
  const { call_id, call_type, packet_id, claim_id, ...written } = rest
  const [initiate_user, accept_user] = [person(sender), person(receiver ?? sender)]
  return {
    ...written,
    describe: nodesOf(letter.memo, origin),
    images: addressOf(images, origin),
    pic: pic && jsonOf(JSON.parse(pic), addressOf, origin),
    location: location && jsonOf(JSON.parse(location), addressOf, origin),
    gifts: gifts && jsonOf({ ...JSON.parse(gifts), obj_nickname: accept_user.nickname }, addressOf, origin),
    invite_msg: renamed(letter.invite_msg, { nickname: initiate_user.nickname }),
    join_msg: renamed(letter.join_msg, { nickname: initiate_user.nickname }),
    initiate_user_id: sender.waste_id,
    accept_user_id: accept_user.waste_id,
    initiate_user,
    accept_user,
    red_packet_id: claim_id ?? packet_id ?? '',
    red_packet_type: claim_id ? 1 : 0,
    redpacketinfo: packetCard(row),
    mentor_order: orderCard(row),
    voice_chat_msg: call ? JSON.stringify(callRecord(call, letter, initiate_user, accept_user)) : '',
    is_read: letter.state !== REFUSED && (read_up_to ?? 0) >= letter.id ? 1 : 0,
    draft_id: draft_id ?? '',
  }
}

const byId = prepared(['id'], (db, { id }) => lettersWithPeople(db).where(eq(letters.id, id)))
export const letterWithPeople = (db: Database, id: number) => byId(db, { id })!

/** The letters that show an order: one has brought it to its mentor, others may lie in groups. */
export const lettersOfOrder = (db: Database, order_id: number) =>
  lettersWithPeople(db).where(eq(letters.order_id, order_id)).all()

/** The letter that invites to a call. */
export const letterOfCall = (db: Database, call_id: number) =>
  lettersWithPeople(db)
    .where(and(eq(letters.call_id, call_id), eq(letters.call_type, CallState.invited)))
    .get()

/** The letter that brings a red packet, or the one that tells of a claim. */
export const letterOfPacket = (db: Database, packet_id: number, claim_id: number | null = null) =>
  lettersWithPeople(db)
    .where(
      and(
        eq(letters.packet_id, packet_id),
        claim_id ? eq(letters.claim_id, claim_id) : isNull(letters.claim_id),
      ),
    )
    .get()

export const recordOf = ({ db, origin }: Context, id: number) =>
  letterRecord(letterWithPeople(db, id), origin)

/** In a query: the letters of a conversation that a member gets to see. Refused ones are their sender's alone. */
const visibleTo = ({ session_code, user_id, emptied_up_to, kept }: Member) =>
  and(
    eq(letters.session_code, session_code),
    // The index leads there. A busy group has many letters before.
    gte(letters.id, Math.min(emptied_up_to + 1, ...kept)),
    or(gt(letters.id, emptied_up_to), inArray(letters.id, kept)),
    or(ne(letters.state, REFUSED), eq(letters.initiate_id, user_id)),
  )

/** A page of a conversation, newest first. */
export function history({ db, origin }: Context, member: Member, paging: Paging): PagedData<ChatLetter> {
  const rows = lettersWithPeople(db).where(visibleTo(member)).orderBy(desc(letters.id))
  const page = uncountedPage(rows, paging, readRows)
  return { ...page, data: page.data.map((row) => letterRecord(row, origin)) }
}

/** The letters up to one that lead a member to an own order that goes on, or to a red packet that isn't empty yet. */
function openLetters(db: Database, member: Member, last: number) {
  const own = or(eq(mentor_orders.buyer_id, member.user_id), eq(mentor_orders.mentor_id, member.user_id))
  const goesOn = inArray(mentor_orders.state, openOrderStates)
  const hasMoney = and(
    isNull(letters.claim_id),
    eq(red_packets.expired, false),
    gt(red_packets.residue_number, 0),
  )
  const found = db
    .select({ id: letters.id })
    .from(letters)
    .leftJoin(mentor_orders, eq(mentor_orders.id, letters.order_id))
    .leftJoin(red_packets, eq(red_packets.id, letters.packet_id))
    .where(and(visibleTo(member), lte(letters.id, last), or(and(own, goesOn), hasMoney)))
    .orderBy(letters.id)
  return idsOf(found.all())
}

/**
 * Empties the history up to a letter, for one member alone. What is open stays, since nothing else leads there, and
 * goes with the next emptying.
 */
export function emptyHistory(db: Database, member: Member, last: number) {
  const emptied_up_to = Math.max(last, member.emptied_up_to)
  const kept = openLetters(db, member, emptied_up_to)
  const newest = member.newest > last ? member.newest : (kept.at(-1) ?? member.newest)
  changeMember(db, member, { emptied_up_to, kept, newest })
  return kept
}

/** The id of the last letter of a conversation; 0 before the first one. */
export const newestIn = (db: Database, session_code: number) =>
  db
    .select({ id: max(letters.id) })
    .from(letters)
    .where(eq(letters.session_code, session_code))
    .get()!.id ?? 0

/** The member has seen all letters up to one, by default up to the last. */
export function markRead(db: Database, member: Member, last = newestIn(db, member.session_code)) {
  if (last > member.read_up_to) changeMember(db, member, { read_up_to: last })
}

/** The same for several members who have got a letter together. */
export const markReadBy = (db: Database, user_ids: number[], { session_code, id }: Letter) =>
  db
    .update(members)
    .set({ read_up_to: id })
    .where(
      and(
        eq(members.session_code, session_code),
        inArray(members.user_id, user_ids),
        lt(members.read_up_to, id),
      ),
    )
    .run()

/** The letters with gifts that a member has not read yet. */
export const unseenGifts = (db: Database, { session_code, user_id, read_up_to }: Member) =>
  db
    .select({ id: letters.id })
    .from(letters)
    .where(
      and(
        eq(letters.session_code, session_code),
        gt(letters.id, read_up_to),
        ne(letters.initiate_id, user_id),
        ne(letters.state, REFUSED),
        ne(letters.gifts, ''),
      ),
    )
    .all()

/** More than this reads "99+" everywhere. */
const COUNTED = 100

/** How many letters a user has not read, in one conversation or in all. Nobody waits for it to count a busy group. */
export function countUnread(db: Database, user: User, session_code?: number) {
  const lastSeen = sql`max(${members.read_up_to}, ${members.emptied_up_to}, ${members.removed_up_to})`
  const unread = db
    .select({ id: letters.id })
    .from(members)
    .innerJoin(letters, eq(letters.session_code, members.session_code))
    .where(
      and(
        eq(members.user_id, user.id),
        session_code ? eq(members.session_code, session_code) : undefined,
        gt(letters.id, lastSeen),
        ne(letters.initiate_id, user.id),
        ne(letters.state, REFUSED),
      ),
    )
    .limit(COUNTED)
  return unread.all().length
}

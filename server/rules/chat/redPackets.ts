import { randomBytes, randomInt } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { and, desc, eq, lte, max } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { PACKET_LASTS, type RedPacket, refusalOf } from '#contract/redPackets'
import { Refusal } from '../../answer'
import { type Database, withEach, type Work } from '../../database'
import { addressOf, jsonOf } from '../../media/addresses'
import type { Context } from '../../serve'
import type { Letter } from '../../tables/letters'
import { type Packet, red_packet_claims, red_packets } from '../../tables/redPackets'
import { type User, users } from '../../tables/users'
import { nameOf, userById } from '../account/accounts'
import { membership, type Talk } from './conversations'
import { coins, giveBack, heldFor, hold, settle } from '../money/ledger'
import { letterOfPacket } from './letters'
import { notify } from '../notices'
import { publicProfile } from '../people/profiles'
import { announceChange } from './announcing'

/** What the money of a packet is held for. */
const moneyOf = ({ id }: Pick<Packet, 'id'>) => ({ reason: 'red_packet', subject: id }) as const

/** The next number of packets and claims. */
function newNumber(db: Database) {
  const [packets, claims] = [red_packets, red_packet_claims].map(
    (table) =>
      db
        .select({ last: max(table.id) })
        .from(table)
        .get()!.last ?? 0,
  )
  return Math.max(packets!, claims!) + 1
}

interface Filling {
  cents: number
  /** Into how many shares the money is divided. */
  number: number
  luckwords: string
  /** The cover as JSON text, its file named by `placeOf`. */
  face_gif?: string
}

/** Puts star coins into a red packet and answers its number. Then a letter of the sender's carries it. */
export function wrapPacket(work: Work, from: User, talk: Talk, { cents, number, ...looks }: Filling) {
  const refusal = refusalOf(cents / 100)
  if (refusal) throw new Refusal(refusal)
  if (cents < number) throw new Refusal('每份红包至少0.01星币')
  const { db, now: createtime } = work
  const { session_code, other } = talk
  const id = newNumber(db)
  hold(work, { ...moneyOf({ id }), from, other, cents, memo: '发出红包' })
  const secret_code = randomBytes(16).toString('hex')
  const packet = { id, session_code, creator_id: from.id, secret_code, createtime }
  db.insert(red_packets)
    .values({ ...packet, ...looks, total: cents, residue_number: number })
    .run()
  return id
}

/**
 * Takes back a packet of the user's that no letter carries, unless it still holds what it is to hold. Answers whether
 * another one is needed.
 */
export function unwrapPacket(work: Work, user: User, id: number, filling: Filling) {
  const own = and(eq(red_packets.id, id), eq(red_packets.creator_id, user.id))
  const packet = work.db.select().from(red_packets).where(own).get()
  if (!packet || letterOfPacket(work.db, id)) return false
  if (packet.expired) return true
  const { total: cents, residue_number: number, luckwords, face_gif } = packet
  const isSame = isDeepStrictEqual({ cents, number, luckwords, face_gif }, filling)
  if (!isSame) endPacket(work, packet, '红包没有发出，余额已退回')
  return !isSame
}

/** A red packet for somebody who takes part in its conversation and knows its code. */
export function expectPacket(db: Database, user: User, id: number, secret_code: string) {
  const named = and(eq(red_packets.id, id), eq(red_packets.secret_code, secret_code))
  const packet = db.select().from(red_packets).where(named).get()
  if (!packet) throw new Refusal('红包不存在')
  membership(db, user, packet.session_code)
  return packet
}

/** Up to twice the average, so that nobody is better off for being early. At least a cent stays for each that follows. */
function drawShare(cents: number, number: number) {
  if (number === 1) return cents
  const most = Math.min(Math.floor((cents / number) * 2), cents - number + 1)
  return randomInt(1, most + 1)
}

/** Takes a share out of a packet and answers the number of the claim. */
export function claimShare(work: Work, user: User, packet: Packet) {
  const { db, now: createtime } = work
  const { id: packet_id, residue_number } = packet
  if (packet.creator_id === user.id) throw new Refusal('不能领取自己发的红包')
  const own = and(eq(red_packet_claims.packet_id, packet_id), eq(red_packet_claims.user_id, user.id))
  if (db.select().from(red_packet_claims).where(own).get()) throw new Refusal('你已经领取过这个红包了')
  if (packet.expired) throw new Refusal('红包已过期')
  if (!residue_number) throw new Refusal('手慢了，红包已被领完')

  const cents = drawShare(heldFor(db, moneyOf(packet)), residue_number)
  settle(work, moneyOf(packet), { to: user, cents, memo: '领取红包' })
  const id = newNumber(db)
  db.insert(red_packet_claims).values({ id, packet_id, user_id: user.id, cents, createtime }).run()
  changePacket(work, packet, { residue_number: residue_number - 1 })
  return id
}

/** Changes a packet, also on the open pages of its conversation. */
function changePacket(work: Work, { id }: Packet, changed: Partial<Packet>) {
  work.db.update(red_packets).set(changed).where(eq(red_packets.id, id)).run()
  const letter = letterOfPacket(work.db, id)
  if (letter) announceChange(work, letter)
}

/** Returns what is left of a packet to its sender, and answers the cents. */
function endPacket(work: Work, packet: Packet, memo: string) {
  const cents = giveBack(work, moneyOf(packet), memo)
  changePacket(work, packet, { expired: true })
  return cents
}

/** Ends the packets whose day is over. */
export function endPackets(work: Work) {
  const due = and(eq(red_packets.expired, false), lte(red_packets.createtime, work.now - PACKET_LASTS))
  withEach(work, work.db.select().from(red_packets).where(due).all(), (work, packet) => {
    const cents = endPacket(work, packet, '红包过期，余额已退回')
    const memo = `你的红包已过期，没有领完的${coins(cents)}已退回。`
    if (cents) notify(work, packet.creator_id, { classify: NoticeKind.system, memo })
  })
}

/** Lets a letter carry a red packet, or tell of a claim: once, and only what its writer has done in this conversation. */
export function putPacketInLetter(
  db: Database,
  { id: user_id }: User,
  { session_code }: Talk,
  id: number,
): Pick<Letter, 'packet_id' | 'claim_id'> {
  const ownClaim = and(eq(red_packet_claims.id, id), eq(red_packet_claims.user_id, user_id))
  const claim = db.select().from(red_packet_claims).where(ownClaim).get()
  const packet_id = claim?.packet_id ?? id
  const packet = db.select().from(red_packets).where(eq(red_packets.id, packet_id)).get()
  const isTrue = packet?.session_code === session_code && (claim || packet.creator_id === user_id)
  const claim_id = claim?.id ?? null
  if (!isTrue || letterOfPacket(db, packet_id, claim_id)) throw new Refusal('没有找到这个红包')
  return { packet_id, claim_id }
}

const amountOf = (cents: number) => (cents / 100).toFixed(2)

/** Everything about a red packet, for those who open it. */
export function packetRecord({ db, origin }: Context, packet: Packet): RedPacket {
  const { id, secret_code, residue_number, luckwords, createtime, face_gif } = packet
  const creator = userById(db, packet.creator_id)
  const record = db
    .select({ claim: red_packet_claims, user: users })
    .from(red_packet_claims)
    .innerJoin(users, eq(users.id, red_packet_claims.user_id))
    .where(eq(red_packet_claims.packet_id, id))
    .orderBy(desc(red_packet_claims.id))
    .all()
    .map(({ claim, user }) => ({
      nickname: nameOf(user),
      avatar: user.avatar,
      createtime: claim.createtime,
      obtain_money: amountOf(claim.cents),
    }))
  return {
    id,
    secret_code,
    residue_number,
    luckwords,
    createtime,
    type: 0,
    creator: creator.waste_id,
    ucreator: publicProfile(creator),
    total_money: amountOf(packet.total),
    expire_day: Number(packet.expired),
    face_gif: face_gif && jsonOf(JSON.parse(face_gif), addressOf, origin),
    record,
  }
}

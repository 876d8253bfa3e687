import { and, eq } from 'drizzle-orm'
import { minutePriceOf, tooPoorFor } from '#contract/rooms'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { prepared } from '../../queries'
import { voice_records } from '../../tables/rooms'
import type { User } from '../../tables/users'
import { allowedTime, expectFunds, heardUntil, spendable, stopMeter } from '../money/ledger'
import { earnNobility } from './nobility'
import { expectRoom, roleIn, type RoomRow } from './rooms'

// What an open microphone costs, and the records of those that were paid for.

export type OpenRecord = typeof voice_records.$inferSelect

export const openRecord = prepared(['user'], (db, { user }) =>
  db
    .select()
    .from(voice_records)
    .where(and(eq(voice_records.user_id, user), eq(voice_records.end_time, 0))),
)

/** The cents for a minute with an open microphone. */
function minutePrice(db: Database, row: RoomRow, user: User) {
  const { room_num, use_wheat_money } = row.room
  const room = { category: row.category, use_wheat_money: use_wheat_money / 100 }
  return Math.round(minutePriceOf(room, roleIn(db, room_num, user)) * 100)
}

export function expectMinute(work: Work, row: RoomRow, user: User) {
  const price = minutePrice(work.db, row, user)
  expectFunds(work, user, price, tooPoorFor(price / 100))
  return price
}

/** For how many seconds somebody can pay, counted from when the open microphone was opened. */
export function voiceTime(work: Work, user: User, room_num: number) {
  if (openRecord(work.db, { user: user.id })) return allowedTime(work.db, user)
  const price = minutePrice(work.db, expectRoom(work.db, user, room_num), user)
  return price ? Math.floor((spendable(work, user) * 60) / price) : Number.MAX_SAFE_INTEGER
}

/**
 * Ends what somebody pays for speaking, at the latest when the money is used up. It was at least a second: otherwise
 * whoever opens the microphone again and again within each would speak for nothing.
 */
export function endRecord(work: Work, record: OpenRecord, end: number) {
  const { id, user_id, room_num, start_time } = record
  const heard = Math.max(Math.min(end, heardUntil(work, start_time)), start_time + 1)
  const until = Math.min(heard, start_time + allowedTime(work.db, { id: user_id }))
  const from = { id: user_id }
  const cents = stopMeter(work, { from, reason: 'room', subject: id, memo: '语音室开麦', until })
  earnNobility(work, from, room_num, cents)
  work.db.update(voice_records).set({ end_time: until }).where(eq(voice_records.id, id)).run()
}

/** A user's own paid microphone by its number. */
export function expectRecord(db: Database, user: User, id: number) {
  const own = and(eq(voice_records.id, id), eq(voice_records.user_id, user.id))
  const record = db.select().from(voice_records).where(own).get()
  if (!record) throw new Refusal('语音记录不存在')
  return record
}

import { and, eq, inArray } from 'drizzle-orm'
import type { RefusedFrame } from '#contract/roomFrames'
import { audioRoleOf, type VoiceRecord } from '#contract/rooms'
import { Refusal } from '../../answer'
import { isHeard, unpaidSince } from '../../audio/hearers'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { send } from '../../phones/lines'
import { prepared } from '../../queries'
import { room_seats, voice_records } from '../../tables/rooms'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { allowedTime, heardUntil, pauseMeter, startMeter } from '../money/ledger'
import { audioRoomsOf } from './audioRooms'
import { phonesOf, presentIn } from './presence'
import { expectRoom, isBanned, roleIn, roomByNumber } from './rooms'
import { hasMicrophone, rulesOf } from './seatRules'
import { heldBy, leaveSeats, seatsHeldBy, seatsOf, silence, takeAnyPlace, tellSeats } from './seats'
import { expectMinute, openRecord, type OpenRecord } from './voiceRecords'

// Whose microphone is open in a room, for money or for nothing.

/** How long the sound of an open microphone may take to come, or to come back. */
const PATIENCE = 18

function expectVoice(db: Database, user: User, room_num: number) {
  const row = expectRoom(db, user, room_num)
  const held = seatsHeldBy(db, user, room_num)
  if (!held.length) throw new Refusal('请先上麦!')
  const places = held.map(({ place }) => place).filter((place) => hasMicrophone(row, place))
  if (!places.length) throw new Refusal('这个麦位不能发言')
  if (isBanned(db, room_num, user, 'speak')) throw new Refusal('你已被禁止发言')
  return { row, places }
}

function setMicrophone(
  work: Work,
  user: User,
  room_num: number,
  places: number[],
  microphone: boolean,
  token?: string,
) {
  const member = presentIn(work.db, room_num).get(user.id)
  if (member) Object.assign(member, { speaks_by: token, unheard_since: undefined })
  work.db
    .update(room_seats)
    .set({ microphone })
    .where(and(heldBy(user, room_num), inArray(room_seats.place, places)))
    .run()
  tellSeats(work, room_num, user, microphone ? 'user_open_wheat' : 'user_close_wheat')
}

/** Opens a paid microphone. The same one again when the first answer was lost. */
export function startVoice(work: Work, user: User, room_num: number, token?: string): VoiceRecord {
  const { db, now } = work
  const { row, places } = expectVoice(db, user, room_num)
  const running = openRecord(db, { user: user.id })
  if (running?.room_num === room_num) return running
  if (!rulesOf(row).paid) throw new Refusal('这个房间开麦免费')
  countUse({ roomNews: user.id })
  startMeter(work, user, expectMinute(work, row, user))
  const opened = { room_num, user_id: user.id, wheat_num: places[0]!, start_time: now }
  const record = db.insert(voice_records).values(opened).returning().get()
  setMicrophone(work, user, room_num, places, true, token)
  return record
}

/** Switches a microphone that costs nothing. */
export function switchMicrophone(work: Work, user: User, room_num: number, open: boolean, token?: string) {
  const { paid, seatless } = rulesOf(expectRoom(work.db, user, room_num))
  if (paid) throw new Refusal('请先付费开麦')
  if (seatless && !open) return void leaveSeats(work, user, room_num)
  if (seatless && !seatsHeldBy(work.db, user, room_num).length) takeAnyPlace(work.db, user, room_num)
  const { places } = expectVoice(work.db, user, room_num)
  setMicrophone(work, user, room_num, places, open, token)
}

/** Closes somebody's microphone. */
export function endVoice(work: Work, user: User, room_num: number, since?: number) {
  silence(work, user, room_num, since)
  tellSeats(work, room_num, user, 'user_close_wheat')
}

/** Tells somebody's phones in a room what can't go on. */
function refuseAll({ db, afterwards }: Work, user: User, room_num: number, msg: string) {
  const frame: RefusedFrame = { code: 'refused', msg, ...seatsOf(db, room_num) }
  const phones = phonesOf(db, room_num, user)
  afterwards(() => phones.forEach((line) => send(line, frame)))
}

/** Somebody's sound is there, after a time without it that costs nothing. */
function goOn(work: Work, { id, user_id, start_time }: OpenRecord, pause: number) {
  pauseMeter(work, { id: user_id }, pause)
  const resumed = { start_time: start_time + pause }
  work.db.update(voice_records).set(resumed).where(eq(voice_records.id, id)).run()
}

/**
 * A microphone that is open is heard: one that sends nothing costs nothing, and is closed after a while. Whoever has used
 * up the money stops speaking, and leaves the seat where one has to be able to pay for it.
 */
export function watchVoices(work: Work) {
  const { db, now } = work
  // A host may hold two seats.
  const speaker = { user_id: room_seats.user_id, room_num: room_seats.room_num }
  const open = db.selectDistinct(speaker).from(room_seats).where(eq(room_seats.microphone, true)).all()
  for (const { user_id, room_num } of open) {
    const user = userById(db, user_id)
    const paid = openRecord(db, { user: user_id })
    const record = paid?.room_num === room_num ? paid : undefined
    const member = presentIn(db, room_num).get(user_id)
    const start = record?.start_time ?? now
    const until = heardUntil(work, start)
    // After a restart nobody is back yet.
    if (!member) {
      endVoice(work, user, room_num, until)
      continue
    }
    if (!isHeard(db, user_id, ...audioRoomsOf(db, room_num))) {
      member.unheard_since ??= Math.max(Math.min(until, unpaidSince(user_id, now)), start)
      if (now - member.unheard_since < PATIENCE) continue
      endVoice(work, user, room_num)
      refuseAll(work, user, room_num, '语音未接通，麦克风已关闭！')
      continue
    }
    const pause = now - (member.unheard_since ?? until)
    member.unheard_since = undefined
    if (record && pause) goOn(work, record, pause)
    if (!record || now < record.start_time + pause + allowedTime(db, user)) continue
    const { solvent } = rulesOf(roomByNumber(db, room_num)!)
    if (solvent) leaveSeats(work, user, room_num)
    else {
      endVoice(work, user, room_num)
      refuseAll(work, user, room_num, '余额不足，麦克风已关闭！')
    }
  }
}

const microphoneOf = prepared(['room_num', 'user'], (db, { room_num, user }) =>
  db
    .select({ open: room_seats.microphone })
    .from(room_seats)
    .where(
      and(eq(room_seats.room_num, room_num), eq(room_seats.user_id, user), eq(room_seats.microphone, true)),
    ),
)

/** Whether a user is heard in a room now. */
export const isSpeaking = (db: Database, room_num: number, { id }: Pick<User, 'id'>) =>
  !!microphoneOf(db, { room_num, user: id })

/**
 * In which role a user hears a room, which goes by its number, and whether they are heard there. A phone asks for its
 * ticket while it is still entering; until it is there it hears nothing.
 */
export function placeInRoom(db: Database, user: User, room: string) {
  // By any other name it would be a place where one pays for nothing.
  const room_num = Number(/^[1-9]\d*$/.exec(room)?.[0])
  const row = roomByNumber(db, room_num)
  if (!row || isBanned(db, room_num, user, 'enter')) return
  return {
    role: audioRoleOf(row.category.template_id, roleIn(db, room_num, user)),
    isThere: presentIn(db, room_num).has(user.id),
    mayTalk: () => isSpeaking(db, room_num, user),
  }
}

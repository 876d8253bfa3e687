import { and, eq, inArray } from 'drizzle-orm'
import type { RefusedFrame, RoomSeat, RoomSeats, SeatCode } from '#contract/roomFrames'
import { isRoomStaff } from '#contract/roomRoles'
import { audioRoleOf, HOST_SEAT, RoomTemplate, SEATS, SONG_SEATS, type VoiceRecord } from '#contract/rooms'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countUse } from '../limits'
import { prepared } from '../queries'
import { send } from '../sockets/lines'
import { phonesOf, presentIn, tellRoom } from '../sockets/rooms'
import { room_bans, room_seats, room_staff, voice_records } from '../tables/rooms'
import { type User, users } from '../tables/users'
import { nameOf, userById } from './accounts'
import { readFact, writeFact } from './facts'
import { allowedTime, spendable, startMeter, stopMeter } from './ledger'
import { expectRoom, expectStaff, isBanned, roleIn, roomByNumber, type RoomRow } from './rooms'

// Who sits where in a room, and whose microphone is open. The server alone keeps that; all phones hear of each change.

interface SeatRules {
  /** The seats on offer, beside the host's. */
  places: (room: RoomRow['room']) => number[]
  /** An open microphone costs money: so much a minute. */
  paid?: boolean
  /** What it costs whoever has no role in the room, in cents. Otherwise that's the price of the room. */
  guestPrice?: number
  /** Whoever can't pay for a minute may not even sit down. */
  solvent?: boolean
  /** The host may have another seat, too. */
  both?: boolean
  /** Nobody sits down: who runs the room has a place as long as the microphone is open. */
  seatless?: boolean
  /** The only places with a microphone, where not all have one. */
  microphones?: number[]
}

const { singer, guest } = SONG_SEATS
const first = ({ wheat_num }: RoomRow['room']) => Array.from({ length: wheat_num }, (_, place) => place)

/** In what the kinds of rooms differ. */
const seatRules: Record<number, SeatRules> = {
  [RoomTemplate.base]: { places: first, paid: true },
  [RoomTemplate.chat]: { places: first, paid: true, guestPrice: 200, solvent: true },
  [RoomTemplate.podcast]: { places: first, both: true, microphones: [HOST_SEAT] },
  /** Five seats are for listeners. */
  [RoomTemplate.song]: {
    places: () => [0, 1, 2, 3, 4, singer, guest],
    both: true,
    microphones: [HOST_SEAT, singer, guest],
  },
  [RoomTemplate.solo]: { places: () => [], seatless: true },
}
const rulesOf = ({ category }: RoomRow) => seatRules[category.template_id]!
const hasMicrophone = (row: RoomRow, place: number) => rulesOf(row).microphones?.includes(place) ?? true

const freeSeat: RoomSeat = {
  isUse: 0,
  name: '',
  avatar: '',
  unit_price: 0,
  allowSpeak: true,
  micoffState: false,
}

/** All seats of a room, as phones draw them. */
export function seatsOf(db: Database, room_num: number): RoomSeats {
  const ofSitter = (table: typeof room_staff | typeof room_bans) =>
    and(eq(table.room_num, room_num), eq(table.user_id, room_seats.user_id))
  const taken = db
    .select({ seat: room_seats, user: users, price: room_staff.unit_price, barred: room_bans.kind })
    .from(room_seats)
    .innerJoin(users, eq(users.id, room_seats.user_id))
    .leftJoin(room_staff, ofSitter(room_staff))
    .leftJoin(room_bans, and(ofSitter(room_bans), eq(room_bans.kind, 'speak')))
    .where(eq(room_seats.room_num, room_num))
    .all()

  const seatAt = (place: number): RoomSeat => {
    const found = taken.find(({ seat }) => seat.place === place)
    if (!found) return freeSeat
    const { user, seat, price, barred } = found
    return {
      isUse: user.waste_id,
      name: nameOf(user),
      avatar: user.avatar,
      unit_price: (price ?? 0) / 100,
      allowSpeak: !barred,
      micoffState: seat.microphone,
    }
  }
  return {
    get_wheat_data: Array.from({ length: SEATS }, (_, place) => seatAt(place)),
    get_manager_wheat_data: seatAt(HOST_SEAT),
  }
}

/** Tells somebody's phones in a room what can't go on. */
function refuseAll({ db, afterwards }: Work, user: User, room_num: number, msg: string) {
  const frame: RefusedFrame = { code: 'refused', msg, ...seatsOf(db, room_num) }
  const phones = phonesOf(db, room_num, user)
  afterwards(() => phones.forEach((line) => send(line, frame)))
}

const does: Record<SeatCode, string> = {
  user_wheat: '上麦啦',
  manage_wheat: '上麦啦',
  user_change_wheat: '换麦了',
  user_leave_wheat: '下麦了',
  manage_leave_wheat: '下麦了',
  user_open_wheat: '开麦啦',
  user_close_wheat: '闭麦啦',
  down_wheat: '被管理强制下麦!',
  no_speaking: '被管理禁止发言!',
}

/** Shows the seats to everybody in the room, and answers the words for what has happened. */
export function tellSeats(work: Work, room_num: number, user: User, code: SeatCode, did = does[code]) {
  const text = nameOf(user) + did
  const seats = seatsOf(work.db, room_num)
  tellRoom(work, room_num, { code, text, roomid: room_num, waste_id: user.waste_id, ...seats })
  return text
}

const sitterAt = prepared(['room_num', 'place'], (db, { room_num, place }) =>
  db
    .select()
    .from(room_seats)
    .where(and(eq(room_seats.room_num, room_num), eq(room_seats.place, place))),
)

const heldBy = ({ id }: Pick<User, 'id'>, room_num: number) =>
  and(eq(room_seats.room_num, room_num), eq(room_seats.user_id, id))

export const seatsHeldBy = (db: Database, user: Pick<User, 'id'>, room_num: number) =>
  db.select().from(room_seats).where(heldBy(user, room_num)).all()

const openRecord = prepared(['user'], (db, { user }) =>
  db
    .select()
    .from(voice_records)
    .where(and(eq(voice_records.user_id, user), eq(voice_records.end_time, 0))),
)

/** The cents for a minute with an open microphone. */
function minutePrice(db: Database, row: RoomRow, user: User) {
  const { room_num, use_wheat_money } = row.room
  const role = roleIn(db, room_num, user)
  if (!role) return rulesOf(row).guestPrice ?? use_wheat_money
  return isRoomStaff(role) ? Math.round(role.use_wheat_money * 100) : use_wheat_money
}

function expectMinute(work: Work, row: RoomRow, user: User) {
  const price = minutePrice(work.db, row, user)
  if (spendable(work, user) < price) throw new Refusal(`用户余额不足,语音通话${price / 100}星币/分钟!`, 2)
  return price
}

/** Whether a user who taps a seat, perhaps twice, has it already. */
function hasSeat(db: Database, user: User, room_num: number, place: number) {
  const sitter = sitterAt(db, { room_num, place })
  if (sitter && sitter.user_id !== user.id) throw new Refusal('这个麦位已经有人了')
  return !!sitter
}

/**
 * Takes a free seat. From another seat an open microphone moves along, if the new one has any; from the host's seat it
 * doesn't.
 */
export function takeSeat(work: Work, user: User, room_num: number, place: number) {
  const { db } = work
  const row = expectRoom(db, user, room_num)
  const { places, solvent, both } = rulesOf(row)
  if (!places(row.room).includes(place)) throw new Refusal('没有这个麦位')
  if (hasSeat(db, user, room_num, place)) return
  if (solvent) expectMinute(work, row, user)

  const held = seatsHeldBy(db, user, room_num)
  const former = held.find((seat) => seat.place !== HOST_SEAT)
  if (!both && former !== held[0]) leaveSeat(work, user, room_num, HOST_SEAT)
  if (former) {
    db.update(room_seats)
      .set({ place, microphone: former.microphone && hasMicrophone(row, place) })
      .where(and(eq(room_seats.room_num, room_num), eq(room_seats.place, former.place)))
      .run()
    const record = openRecord(db, { user: user.id })
    if (record?.room_num === room_num)
      db.update(voice_records).set({ wheat_num: place }).where(eq(voice_records.id, record.id)).run()
  } else db.insert(room_seats).values({ room_num, place, user_id: user.id }).run()
  tellSeats(work, room_num, user, former ? 'user_change_wheat' : 'user_wheat')
}

export function takeHostSeat(work: Work, user: User, room_num: number) {
  const { db } = work
  const row = expectStaff(db, user, room_num)
  if (hasSeat(db, user, room_num, HOST_SEAT)) return
  const { solvent, both } = rulesOf(row)
  if (solvent) expectMinute(work, row, user)
  if (!both) for (const { place } of seatsHeldBy(db, user, room_num)) leaveSeat(work, user, room_num, place)
  db.insert(room_seats).values({ room_num, place: HOST_SEAT, user_id: user.id }).run()
  tellSeats(work, room_num, user, 'manage_wheat')
}

function leaveSeat(work: Work, user: User, room_num: number, place: number) {
  silence(work, user, room_num)
  work.db
    .delete(room_seats)
    .where(and(heldBy(user, room_num), eq(room_seats.place, place)))
    .run()
}

/**
 * Frees all that somebody has of a room's seats, and with them the microphone. Answers what everybody was told, if there
 * was anything to free.
 */
export function leaveSeats(work: Work, user: User, room_num: number, code?: SeatCode) {
  const held = seatsHeldBy(work.db, user, room_num)
  if (!held.length) return
  for (const { place } of held) leaveSeat(work, user, room_num, place)
  const isHost = held.some(({ place }) => place === HOST_SEAT)
  return tellSeats(work, room_num, user, code ?? (isHost ? 'manage_leave_wheat' : 'user_leave_wheat'))
}

function expectVoice(db: Database, user: User, room_num: number) {
  const row = expectRoom(db, user, room_num)
  const held = seatsHeldBy(db, user, room_num)
  if (!held.length) throw new Refusal('请先上麦!')
  const places = held.map(({ place }) => place).filter((place) => hasMicrophone(row, place))
  if (!places.length) throw new Refusal('这个麦位不能发言')
  if (isBanned(db, room_num, user, 'speak')) throw new Refusal('您已被禁止发言')
  return { row, places }
}

/** Opens a paid microphone. The same one again when the first answer was lost. */
export function startVoice(work: Work, user: User, room_num: number, token?: string): VoiceRecord {
  const { db, now } = work
  const { row, places } = expectVoice(db, user, room_num)
  const running = openRecord(db, { user: user.id })
  if (running?.room_num === room_num) return running
  if (!rulesOf(row).paid) throw new Refusal('这个房间开麦免费')
  if (user.young_type) throw new Refusal('青少年模式下不能付费开麦')
  countUse({ roomNews: user.id })
  startMeter(work, user, expectMinute(work, row, user))
  const opened = { room_num, user_id: user.id, wheat_num: places[0]!, start_time: now }
  const record = db.insert(voice_records).values(opened).returning().get()
  setMicrophone(work, user, room_num, places, true, token)
  return record
}

function takeAnyPlace(db: Database, user: User, room_num: number) {
  expectStaff(db, user, room_num)
  const place = [HOST_SEAT, ...Array(SEATS).keys()].find((place) => !sitterAt(db, { room_num, place }))
  if (place === undefined) throw new Refusal('发言的人太多了')
  db.insert(room_seats).values({ room_num, place, user_id: user.id }).run()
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

function setMicrophone(
  work: Work,
  user: User,
  room_num: number,
  places: number[],
  microphone: boolean,
  token?: string,
) {
  const member = presentIn(work.db, room_num).get(user.id)
  if (member) member.speaks_by = token
  work.db
    .update(room_seats)
    .set({ microphone })
    .where(and(heldBy(user, room_num), inArray(room_seats.place, places)))
    .run()
  tellSeats(work, room_num, user, microphone ? 'user_open_wheat' : 'user_close_wheat')
}

/**
 * Ends what somebody pays for speaking, at the latest when the money is used up. It was at least a second: otherwise
 * whoever opens the microphone again and again within each would speak for nothing.
 */
function endRecord(work: Work, record: typeof voice_records.$inferSelect, end = work.now) {
  const { id, user_id, start_time } = record
  const until = Math.min(Math.max(end, start_time + 1), start_time + allowedTime(work.db, { id: user_id }))
  stopMeter(work, { from: { id: user_id }, reason: 'room', subject: id, memo: '语音房开麦', until })
  work.db.update(voice_records).set({ end_time: until }).where(eq(voice_records.id, id)).run()
}

/** For how many seconds somebody can pay, counted from when the open microphone was opened. */
export function voiceTime(work: Work, user: User, room_num: number) {
  if (openRecord(work.db, { user: user.id })) return allowedTime(work.db, user)
  const price = minutePrice(work.db, expectRoom(work.db, user, room_num), user)
  return price ? Math.floor((spendable(work, user) * 60) / price) : Number.MAX_SAFE_INTEGER
}

/** Closes somebody's microphone without a word. */
export function silence(work: Work, user: Pick<User, 'id'>, room_num: number, since = work.now) {
  const record = openRecord(work.db, { user: user.id })
  if (record?.room_num === room_num) endRecord(work, record, Math.max(since, record.start_time))
  work.db.update(room_seats).set({ microphone: false }).where(heldBy(user, room_num)).run()
}

/** Closes somebody's microphone. */
export function endVoice(work: Work, user: User, room_num: number, since?: number) {
  silence(work, user, room_num, since)
  tellSeats(work, room_num, user, 'user_close_wheat')
}

/** A user's own paid microphone by its number. */
export function expectRecord(db: Database, user: User, id: number) {
  const own = and(eq(voice_records.id, id), eq(voice_records.user_id, user.id))
  const record = db.select().from(voice_records).where(own).get()
  if (!record) throw new Refusal('没有这个语音记录')
  return record
}

/**
 * Whoever has used up the money stops speaking, and leaves the seat where one has to be able to pay for it. While the
 * server was stopped nobody was heard, so nobody pays for that time.
 */
export function watchVoices(work: Work) {
  const { db, now } = work
  const open = db.select().from(voice_records).where(eq(voice_records.end_time, 0)).all()
  const heard_at = readFact(db, 'voices_heard_at', 0)
  if (open.length) writeFact(db, 'voices_heard_at', now)
  for (const record of open) {
    const { user_id, room_num, start_time } = record
    const user = userById(db, user_id)
    if (!presentIn(db, room_num).has(user_id)) {
      endRecord(work, record, Math.max(heard_at, start_time))
      endVoice(work, user, room_num)
      continue
    }
    if (now < start_time + allowedTime(db, user)) continue
    const { solvent } = rulesOf(roomByNumber(db, room_num)!)
    if (solvent) leaveSeats(work, user, room_num)
    else {
      endVoice(work, user, room_num)
      refuseAll(work, user, room_num, '余额不足,麦克风已关闭!')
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

/** In which role a user hears a room, which goes by its number, and whether they are heard there. */
export function placeInRoom(db: Database, user: User, room: string) {
  const room_num = Number(room)
  const row = roomByNumber(db, room_num)
  if (!row || isBanned(db, room_num, user, 'enter')) return
  return {
    role: audioRoleOf(row.category.template_id, roleIn(db, room_num, user)),
    mayTalk: () => isSpeaking(db, room_num, user),
  }
}

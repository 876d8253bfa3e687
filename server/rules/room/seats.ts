import { and, eq } from 'drizzle-orm'
import type { RoomSeat, RoomSeats, SeatCode } from '#contract/roomFrames'
import { HOST_SEAT, SEATS } from '#contract/rooms'
import { Refusal } from '../../answer'
import { isHeard } from '../../audio/hearers'
import type { Database, Work } from '../../database'
import { hasLines } from '../../phones/lines'
import { prepared } from '../../queries'
import { room_bans, room_seats, room_staff, voice_records } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { nameOf } from '../account/accounts'
import { audioRoomsOf } from './audioRooms'
import { channelOf, presentIn, tellRoom } from './presence'
import { expectRoom, expectStaff } from './rooms'
import { hasMicrophone, rulesOf } from './seatRules'
import { endRecord, expectMinute, openRecord } from './voiceRecords'

// Who sits where in a room. The server alone keeps that; all phones hear of each change.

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
  if (!hasLines(work.db, channelOf(room_num))) return text
  const seats = seatsOf(work.db, room_num)
  tellRoom(work, room_num, { code, text, roomid: room_num, waste_id: user.waste_id, ...seats })
  return text
}

export const sitterAt = prepared(['room_num', 'place'], (db, { room_num, place }) =>
  db
    .select()
    .from(room_seats)
    .where(and(eq(room_seats.room_num, room_num), eq(room_seats.place, place))),
)

export const heldBy = ({ id }: Pick<User, 'id'>, room_num: number) =>
  and(eq(room_seats.room_num, room_num), eq(room_seats.user_id, id))

export const seatsHeldBy = (db: Database, user: Pick<User, 'id'>, room_num: number) =>
  db.select().from(room_seats).where(heldBy(user, room_num)).all()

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
  if (!places(row.room).includes(place)) throw new Refusal('麦位不存在')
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

/** Gives whoever runs a room without seats a place to speak from. */
export function takeAnyPlace(db: Database, user: User, room_num: number) {
  expectStaff(db, user, room_num)
  const place = [HOST_SEAT, ...Array(SEATS).keys()].find((place) => !sitterAt(db, { room_num, place }))
  if (place === undefined) throw new Refusal('发言位已满，请稍后再试')
  db.insert(room_seats).values({ room_num, place, user_id: user.id }).run()
}

/**
 * Closes somebody's microphone without a word. Nobody pays for time without sound, but whoever is still heard does, even
 * if the page has lost its line.
 */
export function silence(work: Work, user: Pick<User, 'id'>, room_num: number, since = work.now) {
  const record = openRecord(work.db, { user: user.id })
  const until = isHeard(work.db, user.id, ...audioRoomsOf(work.db, room_num)) ? work.now : since
  const { unheard_since = until } = presentIn(work.db, room_num).get(user.id) ?? {}
  if (record?.room_num === room_num) endRecord(work, record, Math.min(until, unheard_since))
  work.db.update(room_seats).set({ microphone: false }).where(heldBy(user, room_num)).run()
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
export function leaveSeats(
  work: Work,
  user: User,
  room_num: number,
  { code, since }: { code?: SeatCode; since?: number } = {},
) {
  const held = seatsHeldBy(work.db, user, room_num)
  if (!held.length) return
  silence(work, user, room_num, since)
  work.db.delete(room_seats).where(heldBy(user, room_num)).run()
  const isHost = held.some(({ place }) => place === HOST_SEAT)
  return tellSeats(work, room_num, user, code ?? (isHost ? 'manage_leave_wheat' : 'user_leave_wheat'))
}

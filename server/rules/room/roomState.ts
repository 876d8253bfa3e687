import type { RoomState } from '#contract/roomFrames'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import type { Line } from '../../phones/lines'
import type { User } from '../../tables/users'
import { nameOf } from '../account/accounts'
import { channelOf, tellRoom } from './presence'
import { roleIn, roomByNumber, roomRecord } from './rooms'
import { seatsOf } from './seats'

/** What a room is like now, for each of its phones. */
export function stateOf(db: Database, room_num: number) {
  const [seats, row] = [seatsOf(db, room_num), roomByNumber(db, room_num)!]
  return ({ user_id, origin }: Line): RoomState => ({
    ...seats,
    room: roomRecord(row, origin),
    role: roleIn(db, room_num, { id: user_id! }) ?? {},
  })
}

/** Tells everybody in a room whom staff has banned there. */
export function tellBan(work: Work, room_num: number, user: User) {
  const [row, text] = [roomByNumber(work.db, room_num)!, `${nameOf(user)}被管理禁入房间!`]
  tellRoom(work, room_num, ({ origin }) => ({
    code: 'debar_room',
    text,
    roomid: room_num,
    waste_id: user.waste_id,
    data: roomRecord(row, origin),
  }))
}

/** Follows whatever staff has changed about a room or about the people who run it: all phones there show it at once. */
export function tellChange(work: Work, room_num: number) {
  countUse({ roomNews: channelOf(room_num) })
  const state = stateOf(work.db, room_num)
  tellRoom(work, room_num, (line) => ({ code: 'room_changed', ...state(line) }))
}

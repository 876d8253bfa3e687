import type {
  EnterFrame,
  JoinFrame,
  LeaveFrame,
  RoomFrame,
  RoomMember,
  RoomState,
} from '#contract/roomFrames'
import type { Database, Work } from '../../database'
import { type Line, linesOf, send } from '../../phones/lines'
import type { User } from '../../tables/users'
import { person } from '../account/accounts'

/** Somebody in a room, on however many phones. */
interface Present extends RoomMember {
  /** The last phone has lost its line, and may come back. */
  gone_at?: number
  /** The session of the phone whose microphone was opened last. */
  speaks_by?: string
  /** Since when nothing comes from the open microphone. */
  unheard_since?: number
}

/** Who is in which room. It begins anew with the server, as all lines do. */
const present = new WeakMap<Database, Map<number, Map<number, Present>>>()

export const channelOf = (room_num: number) => `room:${room_num}`

/** All rooms with somebody in them, and there everybody by their internal numbers. */
export function openRooms(db: Database) {
  const known = present.get(db) ?? new Map<number, Map<number, Present>>()
  present.set(db, known)
  return known
}

export function presentIn(db: Database, room_num: number) {
  const known = openRooms(db).get(room_num) ?? new Map<number, Present>()
  openRooms(db).set(room_num, known)
  return known
}

/** Who is in a room now, whoever came first comes first. */
const membersOf = (db: Database, room_num: number): RoomMember[] =>
  [...presentIn(db, room_num).values()].map(({ info, times }) => ({ info, times }))

/** Tells everybody in a room. What names files is made for each phone, see `addressOf`. */
export function tellRoom(work: Work, room_num: number, frame: RoomFrame | ((line: Line) => RoomFrame)) {
  const hearing = linesOf(work.db, channelOf(room_num))
  work.afterwards(() => {
    for (const line of hearing) send(line, typeof frame === 'function' ? frame(line) : frame)
  })
}

/**
 * Lets a phone in, which hears how things are. The others hear of somebody who has not been there before, and of nothing
 * else: with all who are there, each one who comes would cost a full room hundreds of long lists.
 */
export function arrive(
  work: Work,
  room_num: number,
  user: User,
  line: Line,
  state: RoomState & Pick<EnterFrame, 'comments' | 'last_comment' | 'link'>,
) {
  const known = presentIn(work.db, room_num)
  const info = person(user)
  const before = known.get(user.id)
  const isBack = !!before
  const times = before?.times ?? work.now * 1000
  known.set(user.id, { ...before, info, times, gone_at: undefined })
  const told = {
    text: isBack ? '' : `${info.nickname}进入房间`,
    roomid: room_num,
    waste_id: user.waste_id,
  }
  const entry: EnterFrame = { code: 'enterroom', ...told, data: membersOf(work.db, room_num), ...state }
  const news: JoinFrame = { code: 'join_room', ...told, data: { info, times } }
  if (isBack) work.afterwards(() => send(line, entry))
  else tellRoom(work, room_num, ({ socket }) => (socket === line.socket ? entry : news))
}

/** The lines of all phones that somebody has in a room. */
export const phonesOf = (db: Database, room_num: number, { id }: Pick<User, 'id'>) =>
  linesOf(db, channelOf(room_num)).filter(({ user_id }) => user_id === id)

/** Takes somebody off the list of a room and tells the others. */
export function depart(work: Work, room_num: number, user: User, code: LeaveFrame['code'], text: string) {
  if (!presentIn(work.db, room_num).delete(user.id)) return
  tellRoom(work, room_num, { code, text, roomid: room_num, waste_id: user.waste_id })
}

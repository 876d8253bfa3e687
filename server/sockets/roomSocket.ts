import { roomFrameSent, type RoomFrameSent } from '#contract/roomFrames'
import { type Database, transact, type Work } from '../database'
import { countUse } from '../limits'
import { type Line, send } from '../phones/lines'
import { expectUser } from '../rules/account/accounts'
import { switchMicrophone } from '../rules/room/microphones'
import { channelOf, phonesOf, presentIn } from '../rules/room/presence'
import { enterRoom, leaveRoom, missPhone, putOut, takeOffSeat } from '../rules/room/roomPeople'
import { isBanned, roomByNumber } from '../rules/room/rooms'
import { leaveSeats, seatsOf, takeHostSeat, takeSeat } from '../rules/room/seats'
import type { User } from '../tables/users'
import { acceptLines, type Admission } from './lines'

type Frame<Code> = Extract<RoomFrameSent, { code: Code }>
type Steps = {
  [Code in RoomFrameSent['code']]: (
    work: Work,
    user: User,
    room_num: number,
    frame: Frame<Code>,
    phone: Line,
  ) => void
}

/** What a phone can do in a room. */
const steps: Steps = {
  heartbeat: () => {},
  user_wheat: (work, user, room_num, { use_wheat }) => takeSeat(work, user, room_num, Number(use_wheat)),
  manage_wheat: takeHostSeat,
  user_leave_wheat: (work, user, room_num) => leaveSeats(work, user, room_num),
  user_open_wheat: (work, user, room_num, _, { token }) =>
    switchMicrophone(work, user, room_num, true, token),
  user_close_wheat: (work, user, room_num) => switchMicrophone(work, user, room_num, false),
  leave_room: (work, user, room_num) => leaveRoom(work, user, room_num),
  down_wheat: (work, user, room_num, { waste_id }) =>
    takeOffSeat(work, user, expectUser(work.db, Number(waste_id)), room_num),
  kick_out_room: (work, user, room_num, { waste_id }) =>
    putOut(work, user, expectUser(work.db, Number(waste_id)), room_num),
}

/**
 * Answers the pages of voice rooms: `?type=enterroom&roomid=…&page=…&after=…`, and the token. `page` is the phone's own
 * name of the page, `after` the last comment that it has.
 */
export const roomSocket = (db: Database) =>
  acceptLines(db, ({ user, query }): Admission | undefined => {
    const room_num = Number(query.get('roomid'))
    if (!user || user.young_type || !roomByNumber(db, room_num) || isBanned(db, room_num, user, 'enter'))
      return
    const after = query.get('after')
    // Whoever was let in without being in the room would hear it unseen.
    if (after && !/^\d{1,15}$/.test(after)) return
    let phone: Line
    return {
      channel: channelOf(room_num),
      page: query.get('page') ?? undefined,
      opened(line) {
        phone = line
        transact(db, (work) => enterRoom(work, user, room_num, line, after ? Number(after) : undefined))
      },
      heard(work, text) {
        const frame = roomFrameSent.parse(JSON.parse(text))
        // Whoever was put out is no longer listened to. Another phone of the same user may stay.
        if (!presentIn(db, room_num).has(user.id)) return
        if (frame.code === 'leave_room' && phonesOf(db, room_num, user).length > 1) return
        if (frame.code !== 'heartbeat') countUse({ roomNews: user.id })
        steps[frame.code](work, user, room_num, frame as never, phone)
      },
      refused: ({ message }) => send(phone, { code: 'refused', msg: message, ...seatsOf(db, room_num) }),
      closed: () => transact(db, (work) => missPhone(work, user, room_num, phone)),
    }
  })

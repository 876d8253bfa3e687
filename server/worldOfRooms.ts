import type { RoomFrame, RoomFrameSent, RoomSeats } from '#contract/roomFrames'
import { RoomGroup } from '#contract/roomRoles'
import { HOST_SEAT, RoomTemplate } from '#contract/rooms'
import { transact } from './database'
import { book } from './rules/money/ledger'
import { admitToAudio } from './sockets/audio'
import { acceptLines } from './sockets/lines'
import { roomSocket } from './sockets/roomSocket'
import { listenOn } from './sockets/testLines'
import { room_categories, room_staff, rooms } from './tables/rooms'
import type { User } from './tables/users'
import { createWorld } from './world'

// For tests of voice rooms.

/** What a phone tells that comes back. */
export interface Visit {
  after?: number | string
  page?: string
}

/** A world with rooms, and how people enter them. */
export async function worldOfRooms() {
  const world = createWorld()
  const { db } = world
  const { open } = await listenOn<RoomFrame>(roomSocket(db))
  const network = { carriesSound: true }
  const isHeard = () => network.carriesSound
  const hub = { admit: () => ({ answered() {}, isConnected: () => true, isHeard, leave() {} }) }
  const audio = await listenOn(
    acceptLines(db, (caller) => admitToAudio(db, hub, { ...caller, path: '/audio' })),
  )

  /** Lets somebody hear the room that they are in, as its page does. */
  async function listen(room_num: number, user: User) {
    const { token, call } = world.as(user)
    const [roomId, userId] = [`${room_num}`, `common_${user.waste_id}`]
    const { data } = await call('voice/usersig', { user_id: userId, room_num: roomId })
    return (await audio.open({ roomId, userId, userSig: data?.userSig ?? '', token })).line
  }

  /** Makes a room. An open microphone costs 60 star coins a minute there. */
  function addRoom(room_num: number, owner: User, template_id: number = RoomTemplate.base) {
    const category = { title: '聊天', image: '', template_id }
    const { id: category_id } = db.insert(room_categories).values(category).returning().get()
    db.insert(rooms).values({ room_num, category_id, title: '晚安', pic: '', use_wheat_money: 6000 }).run()
    const money = { use_wheat_money: 6000, unit_price: 2000 }
    db.insert(room_staff)
      .values({ room_num, user_id: owner.id, group_id: RoomGroup.owner, ...money })
      .run()
  }

  /** Gives somebody a role in a room. An open microphone costs managers 5 star coins a minute. */
  const addStaff = (room_num: number, { id: user_id }: User, group_id: number = RoomGroup.manager) =>
    db.insert(room_staff).values({ room_num, user_id, group_id, use_wheat_money: 500 }).run()

  async function enter(room_num: number, user: User, { after = '', page = '' }: Visit = {}) {
    const { token, call } = world.as(user)
    const query = { type: 'enterroom', roomid: `${room_num}`, page, after: `${after}`, token }
    const { line, frames, settled } = await open(query)
    return {
      user,
      call,
      line,
      settled,
      async send(frame: RoomFrameSent) {
        line.send(JSON.stringify(frame))
        await settled()
      },
      /** The frames of one kind that have come so far. */
      heard: <Code extends RoomFrame['code']>(code: Code) =>
        frames.filter((frame): frame is RoomFrame & { code: Code } => frame.code === code),
      /** Who sits where, as this phone shows it. */
      seats() {
        const { get_wheat_data, get_manager_wheat_data } = frames.findLast(
          (frame) => 'get_wheat_data' in frame,
        ) as RoomSeats
        const seats = get_wheat_data.flatMap(({ isUse, name }, place) => (isUse ? [[place, name]] : []))
        return [...seats, ...(get_manager_wheat_data.isUse ? [[HOST_SEAT, get_manager_wheat_data.name]] : [])]
      },
    }
  }

  const give = (user: User, cents: number) =>
    transact(db, (work) => book(work, { to: user, cents, reason: 'desk', memo: '' }))
  return { world, addRoom, addStaff, enter, listen, network, give }
}
export type RoomPhone = Awaited<ReturnType<Awaited<ReturnType<typeof worldOfRooms>>['enter']>>

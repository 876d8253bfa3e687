import { z } from 'zod'
import { wasteId, whole } from './fields'
import type { GivenGift } from './frames'
import type { JsonText } from './jsonText'
import type { LetterBlock, LetterUser } from './letter'
import type { Rival, RoomLink } from './roomLinks'
import type { RoomRole } from './roomRoles'
import type { Room } from './rooms'
import type { Song } from './songs'

// Frames of the room socket: JSON texts. A phone sends what it wants to do; whatever becomes of that, everybody in the
// room hears it from the server, this phone too. An empty text is no frame, see `frames.ts`.

/** A seat or the host's one. */
export interface RoomSeat {
  /** The number of whoever sits there; 0 while it is free. */
  isUse: number
  /** Of whoever sits there; both empty while it is free. */
  name: string
  /** A path in the bucket. */
  avatar: string
  /** What others pay for the service of whoever sits there. */
  unit_price: number
  allowSpeak: boolean
  /** The microphone is open. */
  micoffState: boolean
}

export interface RoomSeats {
  get_wheat_data: RoomSeat[]
  get_manager_wheat_data: RoomSeat
}

/** All that staff can change about a room, as one phone shows it. */
export interface RoomState extends RoomSeats {
  room: Room
  /** What the user of this phone is there. */
  role: Partial<RoomRole>
}

/** Somebody in the room. */
export interface RoomMember {
  info: LetterUser
  /** Since when, in milliseconds. */
  times: number
}

interface Told {
  /** What has happened, in words. */
  text: string
  roomid: number
  /** Who has done it, or to whom staff has done it. */
  waste_id: number
}

export interface CommentFrame extends Told {
  code: 'comment'
  id: number
  nickname: string
  /** The address of a picture; empty without one. */
  images: string
  describe: JsonText<LetterBlock[]>
}

/** To this phone alone: it has come in and hears how things are. When it is only back, `text` is empty. */
export interface EnterFrame extends Told, RoomState {
  code: 'enterroom'
  /** Everybody in the room. From here on the phone keeps the list by itself. */
  data: RoomMember[]
  /** What this phone has missed. */
  comments: CommentFrame[]
  /** The number of the newest comment in the room. */
  last_comment: number
  link: RoomLink | null
}

/** Somebody else has come in. */
export interface JoinFrame extends Told {
  code: 'join_room'
  data: RoomMember
}

export type SeatCode =
  | 'user_wheat'
  | 'user_change_wheat'
  | 'user_leave_wheat'
  | 'manage_wheat'
  | 'manage_leave_wheat'
  | 'user_open_wheat'
  | 'user_close_wheat'
  | 'down_wheat'
  | 'no_speaking'

/** Something has changed on the seats. */
interface SeatFrame extends Told, RoomSeats {
  code: SeatCode
}

/** Staff has changed the room, or what somebody is there. */
interface ChangeFrame extends RoomState {
  code: 'room_changed'
}

/** Somebody has gone, or was put out. */
export interface LeaveFrame extends Told {
  code: 'leave_room' | 'kick_out_room'
}

/** Staff has put somebody out for good. The room is as it is now. */
interface BanFrame extends Told {
  code: 'debar_room'
  data: Room
}

/** To all, with the giver's words: "林小溪刷礼物:玫瑰X3,礼物IDrose". */
interface RoomGiftFrame extends Told {
  code: 'brush_gifts'
  data: GivenGift
}

export interface SongFrame extends Told {
  code: 'choose_song'
  /** The number of the order. */
  id: number
  data: Song[]
}

/** To those who run a room: another anchor wants to be linked, or doesn't. */
export interface InvitationFrame extends Told {
  code: 'invite_wheat' | 'refuse_wheat'
  rival: Rival
}

/** To everybody in two linked rooms: what the link is like now. */
export interface LinkFrame extends Told {
  code: 'agree_wheat' | 'hangup_link' | 'begin_pk' | 'pk_score' | 'end_pk'
  link: RoomLink | null
}

/** To this user alone: something that they want can't be, or can't go on. The seats are as they are. */
export interface RefusedFrame extends RoomSeats {
  code: 'refused'
  msg: string
}

export type RoomFrame =
  | CommentFrame
  | EnterFrame
  | JoinFrame
  | SeatFrame
  | ChangeFrame
  | LeaveFrame
  | BanFrame
  | RoomGiftFrame
  | SongFrame
  | InvitationFrame
  | LinkFrame
  | RefusedFrame

const only = <Code extends string>(code: Code) => z.object({ code: z.literal(code) })

/** What a room's page sends. What costs money or is written goes by calls. */
export const roomFrameSent = z.discriminatedUnion('code', [
  only('heartbeat'),
  /** Takes a free seat, also from another one. */
  only('user_wheat').extend({ use_wheat: whole }),
  /** Takes the host's seat. */
  only('manage_wheat'),
  // Switch a microphone that costs nothing; others are opened and closed by calls.
  only('user_open_wheat'),
  only('user_close_wheat'),
  /** Leaves whatever seat the user has. */
  only('user_leave_wheat'),
  /** Leaves the room; without it, the server waits whether the phone comes back. */
  only('leave_room'),
  // Only owner and managers.
  only('down_wheat').extend({ waste_id: wasteId }),
  only('kick_out_room').extend({ waste_id: wasteId }),
])
export type RoomFrameSent = z.input<typeof roomFrameSent>

import { type Room, RoomTemplate } from '#contract/rooms'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The room that a page opens with, one for each kind of rooms. */
    room_info: Room
  }
}

/** In what the kinds of rooms differ on the phone. A kind is one of these, and what only it shows. */
export interface RoomKind {
  template_id: number
  /** The page, and the key under which it finds its room. */
  page: string
  stored: 'room_info'
  /** Out of sight is out of the room. */
  endsHidden?: boolean
  /** Records how long the user stays. */
  timed?: 'get' | 'post'
  /** An open microphone costs money. */
  paid?: boolean
}

export const baseRoom: RoomKind = {
  template_id: RoomTemplate.base,
  page: '/pages/room/soundroom',
  stored: 'room_info',
  endsHidden: true,
  timed: 'get',
  paid: true,
}

/** The kinds whose page is built. */
export const roomKinds = [baseRoom]

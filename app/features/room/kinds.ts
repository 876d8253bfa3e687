import { type Room, RoomTemplate } from '#contract/rooms'
import { WISH_ROOM } from '#contract/wishes'

declare module '@/kit/storage' {
  /** The room that a page opens with. */
  interface StoredRecords {
    room_info: Room
    room_chit_chat: Room
    room_info_solo: Room
    room_info_song: Room
  }
}

/** In what the kinds of rooms differ on the phone. What only one of them shows fills the slots of `RoomScreen.vue`. */
export interface RoomKind {
  template_id: number
  /** The page, and the key under which it finds its room; or the only room of its kind. */
  page: string
  stored?: 'room_info' | 'room_chit_chat' | 'room_info_solo' | 'room_info_song'
  room_num?: number
  /** Out of sight is out of the room. */
  endsHidden?: true
  /** The same, but the page stays open without its talk. */
  leftHidden?: true
  /** Nobody is heard there. */
  silent?: true
  /** Records how long the user stays. */
  timed?: 'get' | 'post'
  /** An open microphone costs money. */
  paid?: true
  /** Whoever can't pay for a minute is told so before anything else, and may not even sit down. */
  solvent?: true
  /** Who runs the room speaks there, without a seat. */
  seatless?: true

  /** What people do there, said beside the room's number. Other rooms say how many come. */
  tag?: string
  /** The head shows the room's own picture. */
  ownPicture?: true
  /** How much of the title the head shows. */
  titleLength?: number
  /** The head has a button that leaves the room. Others are left by the back key, and count their people there. */
  closeButton?: true
  /** Only whoever could lead the room, too, sees who does, and nobody a name. */
  hidesHost?: true
  /** The name of whoever leads the room stands below their place. */
  namesHost?: true
  /** The settings only hold the orders. */
  ordersOnly?: true
  /** Everybody may look into the settings, not only who runs the room. */
  openSettings?: true

  /** The rings around whoever speaks. */
  rings?: 'filled' | 'outlined'
  /** People on the numbered seats and in lists have a frame around their picture. */
  framed?: true
  /** What is seen where no background is in use, if not the usual dark colour. */
  backdrop?: string

  /** Prices of services are marked with 💎, not with a star coin. */
  diamonds?: true
  /** Gifts can order services of the people on the seats. */
  giftOrders?: true
  /** Gifts out of the backpack are sent with their price, too. */
  pricesAll?: true
  /** Asks for whom most is ordered. */
  popularity?: 'soundroom/songpopularity'
  /** The name of one more list of people, which fills the slot `people`. */
  ownPeople?: string
  /** Whoever writes can choose from all GIFs, not from some by chance. */
  allGifs?: true
  /** The room says nothing by itself: no notice above the talk, no banner for a gift. */
  unannounced?: true
  /** The notice above the talk is as wide as a line can be. */
  wideNotice?: true
  /** Texts of these weights get a bubble that just fits, see `getBoxClass`. */
  fitted?: number[]
}

export const baseRoom: RoomKind = {
  template_id: RoomTemplate.base,
  page: '/pages/room/soundroom',
  stored: 'room_info',
  endsHidden: true,
  timed: 'get',
  paid: true,
  tag: '手游',
  closeButton: true,
  openSettings: true,
  rings: 'filled',
  giftOrders: true,
  allGifs: true,
}

export const chatRoom: RoomKind = {
  template_id: RoomTemplate.chat,
  page: '/pages/room/soundroomchat',
  stored: 'room_chit_chat',
  endsHidden: true,
  timed: 'post',
  paid: true,
  solvent: true,
  tag: '聊天',
  ownPicture: true,
  closeButton: true,
  namesHost: true,
  rings: 'outlined',
  backdrop: 'linear-gradient(135deg, #6a3fb5, #2c1f66)',
  giftOrders: true,
  allGifs: true,
  wideNotice: true,
}

export const podcastRoom: RoomKind = {
  template_id: RoomTemplate.podcast,
  page: '/pages/room/soundroompodcast',
  stored: 'room_info',
  hidesHost: true,
  framed: true,
  diamonds: true,
  giftOrders: true,
}

export const songRoom: RoomKind = {
  template_id: RoomTemplate.song,
  page: '/pages/room/soundroomsong',
  stored: 'room_info_song',
  hidesHost: true,
  framed: true,
  backdrop: 'radial-gradient(100% 55% at 50% 25%, #6b45b8, #1b1440)',
  giftOrders: true,
  popularity: 'soundroom/songpopularity',
}

export const soloRoom: RoomKind = {
  template_id: RoomTemplate.solo,
  page: '/pages/room/soundroomsolo',
  stored: 'room_info_solo',
  seatless: true,
  titleLength: 5,
  ordersOnly: true,
  pricesAll: true,
  ownPeople: '连麦播主',
}

/** Where people watch wishes together. */
export const wishRoom: RoomKind = {
  template_id: RoomTemplate.wish,
  page: '/pages/service/wish',
  room_num: WISH_ROOM,
  leftHidden: true,
  silent: true,
  unannounced: true,
  fitted: [10, 20, 30, 50],
}

/** The kinds whose page is built. */
export const roomKinds = [baseRoom, chatRoom, podcastRoom, songRoom, soloRoom, wishRoom]

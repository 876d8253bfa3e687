import { z } from 'zod'
import { call, type PagedData } from './call'
import { amount, flag, listOf, paging, prose, purchaseId, text, wasteId, whole } from './fields'
import type { JsonText } from './jsonText'
import { block, type LetterUser } from './letter'
import { perMinute } from './money'
import { isRoomStaff, RoomGroup, type RoomRole } from './roomRoles'
import { wishForm } from './wishes'

/** The kinds of voice rooms: the values of `template_id`. */
export const RoomTemplate = { solo: 0, base: 1, song: 2, chat: 3, podcast: 4, wish: 5 } as const
/** The place of the host, beside the seats 0 to 9. */
export const HOST_SEAT = 1000
export const SEATS = 10
/** The places in a song room of those who are heard there, beside the host. */
export const SONG_SEATS = { singer: 8, guest: 9 } as const

const audioRoles = {
  [RoomGroup.owner]: 'owner',
  [RoomGroup.manager]: 'manage',
  [RoomGroup.operator]: 'operator',
}

/** The role in which a user hears a room. Only base and chat rooms tell roles apart. */
export function audioRoleOf(template_id: number, role?: Partial<RoomRole>) {
  const isTold = template_id === RoomTemplate.base || template_id === RoomTemplate.chat
  return (isTold && audioRoles[role?.group_id as keyof typeof audioRoles]) || 'common'
}

interface RoomCategory {
  id: number
  title: string
  /** A path on the app server. */
  image: string
  /** One of `RoomTemplate`. */
  template_id: number
}

/** A category of a hall. `cate_logo` is that of its game, a path on the app server; empty where it has none. */
export type HallCategory = RoomCategory & { cate_logo: string }

/** Every list of rooms carries them. */
const background = z.object({
  type: z.enum(['image', 'video']),
  url: text.max(300),
  tem_id: text.max(50).default(''),
  /** 1: it shows. */
  isUse: flag,
  /** The picture itself, or the cover of the video. */
  toppic: text.max(300),
})
/** A picture or video behind a room; all files by their paths in the bucket. */
export type RoomBackground = z.output<typeof background>

/** With whom an anchor wants to be linked, and how long a contest lasts. */
export interface LinkSettings {
  /** 0 anybody, 1 rather women, 2 rather men. */
  gender_preference: number
  /** 0 any age, 1 about the own one, 2 younger, 3 older. */
  age_preference: number
  /** 0 anywhere, 1 rather nearby. */
  area_preference: number
  // 1: such invitations are refused.
  no_accept_stranger_invit: number
  no_accept_audience_invit: number
  no_accept_friend_invit: number
  /** Minutes: 2, 5 or 10. */
  pk_time: number
}

export interface Room extends LinkSettings {
  /** By this number users and calls know the room. */
  room_num: number
  title: string
  describe: string
  /** A path in the bucket, and the same file's full address. */
  pic: string
  cover_url: string
  /** How many of the ten seats there are. */
  wheat_num: number
  /** What a minute with an open microphone costs, in star coins. */
  use_wheat_money: number
  room_bj: JsonText<RoomBackground[]>
  category: RoomCategory
  /** The number of `category`, spelled so in the records. */
  categroy_id: number
  /** The owner, whom anchors' rooms call their creator, and where they live. */
  user: LetterUser
  creator: LetterUser
  creator_id: number
  city_name: string
  city_code: string
}

/** A running microphone that is paid for. */
export interface VoiceRecord {
  id: number
  /** The seat that it was opened on. */
  wheat_num: number
}

const room_id = whole

/** What whoever has no role in a chat room pays for a minute with an open microphone. */
const GUEST_PRICE = 2

/** What a minute with an open microphone costs a user, in star coins. */
export function minutePriceOf(
  { category, use_wheat_money }: Pick<Room, 'category' | 'use_wheat_money'>,
  role: Partial<RoomRole> = {},
) {
  if (isRoomStaff(role)) return role.use_wheat_money ?? 0
  const isGuest = category.template_id === RoomTemplate.chat && !role.group_id
  return isGuest ? GUEST_PRICE : use_wheat_money
}

/** What whoever can't pay for a minute hears. */
export const tooPoorFor = (price: number) => `用户余额不足,语音通话${perMinute(price)}!`

export const roomCalls = {
  /** With `is_card_use` the categories about games, for which users have cards; otherwise all others. */
  'soundroom/homecatelist': call<PagedData<HallCategory>>()({ ...paging, is_card_use: flag.default(0) }),
  'soundroom/roomlist': call<PagedData<Room>>()(
    {
      ...paging,
      cateid: whole.optional(),
      is_card_use: flag.optional(),
      keywords: text.default(''),
      search_roomid: text.default(''),
    },
    /** The rooms that an anchor's room can be linked with. */
    { ...paging, room_id, link: z.literal('person_chat_room') },
  ),
  /** The rooms that the user owns or runs. */
  'zuser/myroom': call<PagedData<Room>>()({ ...paging, cateid: whole.optional() }),
  /** The user's own role, whatever `waste_id` says. */
  'soundroom/getrole': call<RoomRole | Record<string, never>>()({
    room_num: whole,
    waste_id: wasteId.optional(),
  }),
  'soundroom/getroominfo': call<Room>()({ room_id }),
  /** With an empty `id` a stay begins; with its number it has lasted until now. Answers that number. */
  'soundroom/statisticaltime': call<number>()({ id: z.union([whole, z.literal('')]), room_num: whole }),

  /**
   * Shows a comment to everybody in the room, or puts a wish onto the wall. `describe` holds the nodes that stand for
   * `text`: not every server makes them by itself.
   */
  'soundroom/addcomment': call<null>()(
    {
      room_num: whole,
      text: prose.max(180),
      images: text.max(1000).default(''),
      describe: listOf(block, 1).optional(),
      purchase_id: purchaseId,
    },
    wishForm,
  ),

  /**
   * Opens the paid microphone. From chat rooms come also the price of a minute, the user's star coins, and for how many
   * seconds these last: not every server looks for itself.
   */
  'voice/startaudio': call<VoiceRecord>()({
    scene: whole,
    room_num: whole,
    sound_room_wheat: whole,
    unit_price: amount.optional(),
    balance: amount.optional(),
    soundtime_total: whole.optional(),
  }),
  'voice/endaudio': call<null>()({ event: whole, scene: whole, voice_id: whole }),
  /** For how many seconds the user can pay, counted from when the running microphone was opened. */
  'soundroom/allowtime': call<number>()({ room_num: whole }),

  // What only owner and managers may do. `room_id` and `scene_id` are the room's number.
  /** `type`: 0 forbids a user to speak, 1 allows it. */
  'soundroom/speak': call<Room>()({ room_id, type: flag, waste_id: wasteId }),
  /** Puts a user out of the room for good. */
  'soundroom/debar': call<Room>()({ room_id, waste_id: wasteId }),
  'soundroom/useroombj': call<null>()({ room_num: whole, room_bj: listOf(background) }),
}

import { z } from 'zod'
import { call, type PagedData } from './call'
import type { MentorCard } from './gameCards'
import { listOf, paging, prose, purchaseId, text, wasteId, whole } from './fields'
import { giftNumber } from './gift'
import type { JsonText } from './jsonText'
import type { OrderCard } from './mentorOrders'
import type { PublicProfile } from './user'
import { type CallRecord, namedCall } from './voiceCalls'

/** The number of a conversation; 0 while nobody has written in it, or when the caller doesn't know it. */
export const sessionCode = whole.pipe(z.int().min(0))

// What a letter can carry. A letter that carries none of a kind has an empty text in its place. All of it is
// bounded, so that nobody can send more than the other phone can show.

/** How many characters can be typed. */
export const LONGEST = 180
const typed = prose.max(LONGEST, `最多输入${LONGEST}个字`)
/** The full address of a picture or another file. */
const file = text.max(1000)

/** The typed text, cut into text and emoji pictures. */
export const block = z.object({
  name: z.literal('div'),
  children: z
    .array(
      z.union([
        z.object({ name: z.literal('text'), text: typed }),
        z.object({ name: z.literal('img'), attrs: z.object({ src: file }) }),
      ]),
    )
    .max(LONGEST),
})
export type LetterBlock = z.infer<typeof block>

const media = z.object({
  type: z.enum(['img', 'video', 'audio']),
  value: file.min(1),
  /** The cover of a video, twice. */
  toppic: file,
  original: file,
  /** The length of sound and video as hours, minutes and seconds: "00:00:05". */
  seconds: text.optional(),
  /** Of sound: always true. */
  audioPlay: z.boolean().optional(),
})
export type LetterMedia = z.infer<typeof media>

const degrees = text.regex(/^-?\d{1,3}(\.\d+)?$/)
const place = z.object({
  address: text.min(1).max(200),
  /** GCJ-02, with six decimals. */
  longitude: degrees,
  latitude: degrees,
  covers: z
    .array(
      z.object({
        latitude: degrees,
        longitude: degrees,
        iconPath: file,
        width: z.number().max(1000),
        height: z.number().max(1000),
      }),
    )
    .max(1),
})
export type LetterPlace = z.infer<typeof place>

const gift = z.object({
  platform: text.default('myapp'),
  gift_id: text,
  gift_name: text,
  /** Full addresses. */
  image: text,
  animation_url: text.optional(),
  number: giftNumber,
  /** The receiver. */
  obj_waste_id: wasteId,
  obj_nickname: text,
  /** Missing in a greeting, which was paid before its conversation began. */
  gift_record_id: z.int().optional(),
})
export type LetterGift = z.infer<typeof gift>

const orNothing = <Schema extends z.ZodType>(schema: Schema) => z.union([schema, z.literal('')]).default('')

/** A red packet as a letter shows it. */
export interface LetterPacket {
  id: number
  secret_code: string
  /** Shares that nobody has claimed yet. */
  residue_number: number
  /** Not 0 once it has expired. */
  expire_day: number
  luckwords: string
  createtime: number
}

/** An invitation to a group, as the group was then. */
export interface LetterInvitation {
  /** "crowd_invite"; others show nothing. */
  scene: string
  /** 0: with a picture. */
  type: number
  title: string
  /** A path in the bucket. */
  medium_url: string
  crowd_session_code: number
}

/** What has happened in a group: it was opened, or somebody has joined it. */
export interface CrowdEvent {
  event: 'creat' | 'join'
  /** Who has done it. */
  nickname: string
  /** As the group was called then. */
  crowd_name: string
}

/** What a letter is sent with to be stored, beside where it goes to. */
const written = {
  memo: typed,
  images: file.default(''),
  /** Nodes that stand for `memo`. Not every server makes them by itself. */
  describe: listOf(block, 1).optional(),
  classname: text.regex(/^( w\d{3})?$/).default(''),
  pic: orNothing(media),
  red_packet_id: orNothing(whole),
  location: orNothing(place),
  gifts: orNothing(gift),
  mentor_order_msg: text.default(''),
  draft_id: text.max(50).default(''),
  /** The `draft_id` of letters that were taken back into this one. It is refused if one of them has arrived after all. */
  replaces: listOf(text.max(50)).default([]),
}
/** Two users can also call each other. */
const writtenToOne = { ...written, voice_chat_msg: orNothing(namedCall), state: orNothing(whole) }
export type SentLetter = z.output<z.ZodObject<typeof written>> &
  Partial<z.output<z.ZodObject<typeof writtenToOne>>>

export type LetterUser = Pick<PublicProfile, 'waste_id' | 'nickname' | 'avatar'>

/** A message of a conversation. */
export interface ChatLetter {
  id: number
  session_code: number
  initiate_user_id: number
  accept_user_id: number
  initiate_user: LetterUser
  accept_user: LetterUser
  /** The text as typed, emoji as bracket codes. */
  memo: string
  describe: JsonText<LetterBlock[]>
  /** The width of the bubble. */
  classname: string
  /** The address of a GIF or of a saved picture. */
  images: string
  pic: JsonText<LetterMedia>
  red_packet_id: number | ''
  /** 1: the letter only tells that a red packet was claimed. */
  red_packet_type: number
  redpacketinfo: LetterPacket | ''
  location: JsonText<LetterPlace>
  gifts: JsonText<LetterGift>
  /** The text of a paper note. */
  paper: string
  mentor_order: JsonText<OrderCard>
  /** What has become of an order: "单号:1767226009已接单~". */
  mentor_order_msg: string
  voice_chat_msg: JsonText<CallRecord>
  share_msg: JsonText<LetterInvitation>
  /** Of the first letter of a group, which the server writes. */
  invite_msg: JsonText<CrowdEvent>
  /** Of the letters that the server writes when somebody joins a group. */
  join_msg: JsonText<CrowdEvent>
  /** -1: the receiver refused the letter. 1: a call record. */
  state: number
  is_read: number
  /** Unix seconds. */
  createtime: number
  /** What the writing phone named the letter, so that sending it again doesn't store it twice. */
  draft_id: string
}

/** The other user, as the private chat page shows them. */
export interface ChatPeer extends PublicProfile {
  /** 1: youth mode, which takes no texts. */
  young_type: number
  /** What a minute of talking with this user costs, in star coins. */
  personal_voice_price: number
  /** The services that this user offers as a mentor. */
  card: MentorCard[]
}

export interface LetterPage extends PagedData<ChatLetter> {
  /** 0 until one of the two has written; an emptied conversation keeps its number. */
  session_code: number
}

/** To whom a paper note goes: the values of `type`. */
export const NoteReceiver = { women: 1, men: 2, anybody: 3 } as const
/** So many people get each note, and so many notes may be thrown a day. */
export const NOTE_RECEIVERS = 5
export const NOTES_A_DAY = 5

export const letterCalls = {
  /** How many letters wait in all conversations. */
  'letter/unread': call<number>()({}),
  'letter/objuser': call<ChatPeer>()({ waste_id: wasteId }),
  /** The number of the conversation with a user; 0 until one of the two has written. */
  'letter/sessioncode': call<number>()({ waste_id: wasteId }),
  /** The letters of a conversation, newest first. The other user is enough to find it. */
  'letter/chatinfo': call<LetterPage>()({
    ...paging,
    session_code: sessionCode,
    obj_waste_id: wasteId,
  }),
  /** Stores a letter; the first one opens the conversation. */
  'letter/chatadd': call<ChatLetter>()({
    ...writtenToOne,
    obj_waste_id: wasteId,
    session_code: sessionCode,
  }),

  // The same for groups, whose members alone may call them.
  'letter/crowdchatinfo': call<PagedData<ChatLetter>>()({ ...paging, session_code: sessionCode }),
  'letter/crowdchatadd': call<ChatLetter>()({ ...written, session_code: sessionCode }),
  /** The page of a group was closed. */
  'letter/gettimeout': call<null>()({ session_code: sessionCode }),

  /** Throws a paper note, a text or a GIF, to strangers whom the server picks. */
  'letter/sendpaper': call<null>()({
    purchase_id: purchaseId,
    type: whole.pipe(z.literal(Object.values(NoteReceiver))),
    paper: typed.default(''),
    images: file.default(''),
  }),
}

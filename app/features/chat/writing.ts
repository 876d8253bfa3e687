import type { Sent } from '#contract/call'
import type { ChatLetter, letterCalls, LetterMedia, LetterPlace, LetterUser } from '#contract/letter'
import type { CallRecord } from '#contract/voiceCalls'
import { serverUrl } from '@/common/mediaUrl'
import { textToNodes } from '@/features/compose/textNodes'
import { now } from '@/kit/clock'

/** What a new letter carries. It owns all of it: nothing else is sent with it, and nothing stays for the next. */
export interface Writing {
  text?: string
  /** The names of letters that were taken back into this one. */
  replaces?: string[]
  /** The address of a GIF or of a saved picture. */
  picture?: string
  media?: LetterMedia
  place?: Pick<LetterPlace, 'address' | 'longitude' | 'latitude'>
  gift?: LetterBody['gifts']
  /** What the user has done with an order: "单号:1767226009已接单~". */
  orderNote?: string
  /** What has become of a voice call. */
  call?: CallRecord
  /** A red packet or the claim of a share, with what the server adds to such a letter. */
  packet?: Pick<ChatLetter, 'red_packet_id' | 'red_packet_type' | 'redpacketinfo'> & Partial<ChatLetter>
}

/** A letter as it is sent to be stored; where it goes is added by the mode. */
export type LetterBody = Omit<
  Sent<(typeof letterCalls)['letter/chatadd']>,
  'obj_waste_id' | 'session_code'
> & {
  draft_id: string
  replaces: string[]
}

const widths = [
  [30, ' w500'],
  [20, ' w400'],
  [10, ' w360'],
  [7, ' w320'],
  [4, ' w260'],
  [1, ' w160'],
] as const

/** The width class of a text's bubble. */
const bubbleClass = (text: string) => widths.find(([length]) => text.length >= length)?.[1] ?? ''

function withMarker(place: NonNullable<Writing['place']>): LetterPlace {
  const { latitude, longitude } = place
  const iconPath = serverUrl('assets/play/marker.png')
  return { ...place, covers: [{ latitude, longitude, iconPath, width: 30, height: 30 }] }
}

export function bodyOf({
  text = '',
  replaces = [],
  picture = '',
  media,
  place,
  gift,
  orderNote,
  call,
  packet,
}: Writing): LetterBody {
  return {
    memo: text,
    images: picture,
    describe: text ? textToNodes(text) : [],
    classname: bubbleClass(text),
    pic: media ?? '',
    red_packet_id: packet?.red_packet_id ?? '',
    location: place ? withMarker(place) : '',
    gifts: gift ?? '',
    mentor_order_msg: orderNote ?? '',
    voice_chat_msg: call ?? '',
    state: call ? 1 : '',
    draft_id: crypto.getRandomValues(new Uint32Array(3)).join('-'),
    replaces,
  }
}

/** How a letter looks while it has not been stored yet. */
export function draftLetter(body: LetterBody, { waste_id, nickname, avatar }: LetterUser): ChatLetter {
  // The user's own record holds secrets, such as the token, that must not stay on the phone with the letter.
  const writer = { waste_id, nickname, avatar }
  const json = (value: unknown) => (value ? JSON.stringify(value) : '')
  return {
    id: 0,
    session_code: 0,
    initiate_user_id: waste_id,
    accept_user_id: 0,
    initiate_user: writer,
    accept_user: writer,
    memo: body.memo,
    describe: json(body.memo && body.describe),
    classname: body.classname ?? '',
    images: body.images ?? '',
    pic: json(body.pic),
    red_packet_id: '',
    red_packet_type: 0,
    redpacketinfo: '',
    location: json(body.location),
    gifts: json(body.gifts),
    paper: '',
    mentor_order: '',
    mentor_order_msg: body.mentor_order_msg ?? '',
    voice_chat_msg: json(body.voice_chat_msg),
    share_msg: '',
    invite_msg: '',
    join_msg: '',
    state: 0,
    is_read: 0,
    createtime: now(),
    draft_id: body.draft_id,
  }
}

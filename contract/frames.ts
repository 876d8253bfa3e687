import type { ChatLetter } from './letter'

// Frames of the chat socket: JSON texts. Letters are stored by calls; a frame only tells that there is one.
// An empty text is no frame. Servers send one every few seconds, so that a page knows when its line is dead.

/** Which side of an event a copy reaches: who caused it, or the other one. */
export type Sign = 'has_session' | 'has_session_receive' | 'has_session_initiate'

/** A letter of a private conversation. The server sends its own copy, whatever the page's frame holds. */
interface Dialogue {
  use_type: 'daily'
  code: 'dialogue'
  /** The receiver. */
  chat_obj_waste_id: number
  session_code: number
  /** The sender. */
  waste_id: number
  classname: string
  new_add_data: ChatLetter
}

/** A letter of a group, new or changed. Everybody who has the group open hears it, also its sender. */
export interface CrowdDialogue extends Omit<Dialogue, 'use_type' | 'code' | 'chat_obj_waste_id'> {
  use_type: 'daily_crowd'
  code: 'crowd_dialogue'
  chat_obj_waste_id: ''
}

/** What has become of a call. The letter is the invitation, in its state of now. */
export interface CallFrame extends Omit<Dialogue, 'code'> {
  code: `${'' | 'answer_' | 'refuse_' | 'cancel_' | 'overtime_' | 'hangup_'}personal_voice`
  sign: Sign
  /** The number of the call, and where the two hear each other. */
  voice_id: number
  room_num: string
  initiate_waste_id: number
  initiate_avatar: string
  initiate_nickname: string
  /** In an answer: how many seconds the caller can pay for. */
  allowtime?: number
  /** What both have to know. */
  msg?: string
}

/** A gift to everybody who is present, as all of them are told of it. */
export interface GivenGift {
  giver_name: string
  /** A path in the bucket. */
  giver_avatar: string
  gift_id: string
  gift_name: string
  /** Full addresses. */
  gift_image: string
  gift_animation_url: string
  gift_number: number
}

/**
 * Tells of a gift that no letter brings: all who have a group open, also its giver, of one to its members, or the
 * receiver who has the giver's chat open of one from the profile.
 */
interface GiftFrame {
  use_type: 'daily' | 'daily_crowd'
  code: 'brush_gifts'
  /** The gift in words: "林小溪刷礼物:玫瑰X3,礼物IDrose". */
  text: string
  /** 0 between two who have never written. */
  session_code: number
  /** The giver. */
  waste_id: number
  data: GivenGift
}

/** Whether the newest letters are in view. What arrives below is read once it is seen. */
interface ReadingFrame {
  code: 'reading'
  newest: boolean
}

/** Tells all who have a group open how many members it has, once somebody has come or gone. */
interface MembersFrame {
  use_type: 'daily_crowd'
  code: 'crowd_members'
  session_code: number
  crowd_user_number: number
}

/** What a chat page sends. */
export type ChatFrameSent = { code: 'heartbeat' } | ReadingFrame | Dialogue | CrowdDialogue
/**
 * A letter that is new or has changed. A `mentor_order` brings the letter of an order, new or because the order has gone
 * on, a `crowd_invite` the invitation to a group.
 */
export type LetterFrame = Omit<Dialogue, 'code'> & {
  code: 'dialogue' | 'mentor_order' | 'crowd_invite'
  sign: Sign
}
/** What a chat page hears. */
export type ChatFrame = LetterFrame | CrowdDialogue | CallFrame | GiftFrame | MembersFrame

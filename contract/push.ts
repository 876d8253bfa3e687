import type { CrowdInfo } from './conversations'
import type { GameCard } from './gameCards'

/** Which conversation the private chat page opens with. */
export interface ChatRecord {
  /** The other user. */
  obj_id: number
  obj_avatar: string
  obj_nickname: string
  /** 0 when no letter has been written yet. */
  session_code: number
  code: 'chat' | 'rand_game'
  /** Known of whom random matching has found. */
  gender?: number
  card?: GameCard[]
}

/** Which group the group chat page opens with. */
export interface CrowdRecord extends CrowdInfo {
  session_code: number
  code: 'crowd_chat'
}

/**
 * What a tapped notice opens: 0 a chat, 2 any page. `begin_time` is there when somebody is calling, and says since when, in
 * Unix seconds.
 */
export type PushPayload =
  { event: 0; param: string; url: string; begin_time?: number } | { event: 2; url: string }

/**
 * Tells a phone without a notice that a conversation has a new letter, or that its user has read it, perhaps on another
 * phone. Only who is there gets it.
 */
export interface TalkNews {
  type: 'talk'
  session_code: number
  read: boolean
}

/** Tells a phone without a notice that a balance of its user has changed. */
interface MoneyNews {
  type: 'money'
}

/**
 * Tells a phone without a notice that something has gone on which its user waits for or has to do with: an operator has
 * decided, somebody else has answered, or its time is over.
 */
interface MatterNews {
  type: 'matter'
}

/** Tells a phone without a notice that its user has switched youth mode on or off, perhaps on another one. */
interface YouthNews {
  type: 'youth'
}

/** Takes back a notice that a phone may be showing, by its payload: what it told of is over. */
interface OverNews {
  type: 'over'
  payload: string
}

export type News = TalkNews | MoneyNews | MatterNews | YouthNews | OverNews

/** A notice as it arrives at a phone. */
export interface PushMessage {
  id: number
  type: 'receive'
  /** The client ids of the phones that it is meant for, joined by commas. */
  push_clientid: string
  title: string
  content: string
  /** JSON text of a `PushPayload`. */
  payload: string
}

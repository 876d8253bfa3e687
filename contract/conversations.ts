import { call, type PagedData } from './call'
import { flag, paging, wasteId, whole } from './fields'
import type { JsonText } from './jsonText'
import { type ChatLetter, sessionCode } from './letter'

/** A group as its row and its chat page name it. */
export interface CrowdInfo {
  crowd_name: string
  /** A path in the bucket. */
  crowd_logo: string
  crowd_labels: JsonText<{ title: string }[]>
  crowd_describe: string
  crowd_user_number: number
}

/** A conversation in the list: its last letter, and how things stand for the asking user. */
export interface ConversationRow extends ChatLetter {
  /** 0: between two users. */
  is_group: number
  /** Of groups only. */
  crowdinfo?: CrowdInfo
  /** Not 0: pinned to the top. */
  is_top: number
  no_read_number: number
  // 1 for the side of the asking user, who has muted the conversation, or who follows the other one.
  initiate_disturb: number
  accept_disturb: number
  initiate_care: number
  accept_care: number
  /** The numbers of users who have emptied the history up to this letter. */
  empty_show: number[]
  /** The numbers of users who have refused the letter. */
  who_refuse: number[]
}

/** What the asking user has settled for all conversations. */
export interface ChatSettings {
  /** The codes of muted and of pinned conversations. */
  chat_disturb: number[]
  chat_top: number[]
  /** The numbers of blocked users. */
  chat_black: number[]
}

/** The same with the code of the conversation that was asked for. */
export interface ChatUserSetting extends ChatSettings {
  session_code: number
}

const conversation = { session_code: sessionCode }
const other = { ...conversation, obj_waste_id: wasteId }

/** The conversation list, and what a user settles for a conversation: for nobody else, and not before there is one. */
export const conversationCalls = {
  /** Pinned conversations first, then the latest. */
  'letter/index': call<PagedData<ConversationRow>>()(paging),
  /**
   * Empties the history. With `event` 4 only up to `letter_id`, and the row leaves the list until there is a newer
   * letter. Orders that go on and red packets that aren't empty yet stay, and with them the row.
   */
  'letter/emptychat': call<null>()({
    ...conversation,
    event: whole.optional(),
    letter_id: whole.optional(),
  }),
  'letter/chatuserset': call<ChatUserSetting>()(conversation),
  'letter/chatdisturb': call<null>()(conversation),
  'letter/cancelChatDisturb': call<null>()(conversation),
  /** Both in one, for groups. */
  'letter/setdisturb': call<null>()({ ...conversation, initiate_disturb: flag }),
  'letter/chattop': call<null>()(conversation),
  'letter/chattopcancel': call<null>()(conversation),
  /** From now on the user refuses the letters of the other one. */
  'letter/joinblack': call<null>()(other),
  /** Also without a conversation, whose code is 0 then. */
  'letter/cancelblack': call<null>()(other),
}

import { z } from 'zod'
import { call } from './call'
import { purchaseId, text, wasteId, whole } from './fields'

/** What has become of a call, as the letters tell it that both find in their chat. */
export const CallState = {
  invited: 0,
  /** Also of the invitation to a call that was answered. Chats show nothing of it: the end of the call tells more. */
  talking: 1,
  finished: 2,
  cancelled: -1,
  refused: -2,
  timedOut: -3,
  /** Its end could not be recorded. */
  broken: -4,
} as const

/** How many seconds an invitation can be answered. */
export const ANSWER_TIME = 60

/** The call that a letter tells of. */
export interface CallRecord {
  voice_chat_id: number
  /** One of `CallState`. */
  type: number
  /** 1: an invitation that can still be answered. */
  overdue: number
  /** Where the two hear each other. */
  room_num: string
  /** The caller; in a letter of a refused call, who has refused it. */
  initiate_waste_id: number
  accept_waste_id: number
  // Names and pictures are missing once the two have talked.
  initiate_waste_nickname?: string
  initiate_waste_avatar?: string
  accept_waste_nickname?: string
  accept_waste_avatar?: string
  /** Of an invitation: Unix seconds, and how long it is open. */
  begin_time?: number
  countdown?: number
  /** Of the talk, in Unix seconds. */
  start_time?: number
  end_time?: number
}

/** A letter names its call; all else the server knows by itself. */
export const namedCall = z.object({ voice_chat_id: whole, type: whole })

/** A call as it begins or ends. */
export interface CallTimes {
  /** The number of the call, sent back as `voice_chat_id` and `voice_id`. */
  id: number
  room_num: string
  initiate_waste_id: number
  accept_waste_id: number
  start_time: number
  end_time: number
}

interface AnsweredCall extends CallTimes {
  /** How many seconds the caller can pay for, counted from the start of the call. */
  allowtime: number
}

/** A step of an invitation, taken on its letter. */
const step = { voice_chat_id: whole, letter_id: whole }

export const voiceCalls = {
  /** Calls somebody with whom one has talked before. The invitation itself is a letter. */
  'voice/createvoiceroom': call<Pick<CallTimes, 'id' | 'room_num'>>()({
    accept_waste_id: wasteId,
    session_code: whole,
  }),
  'voice/answer': call<AnsweredCall>()({ ...step, purchase_id: purchaseId }),
  'voice/refuse': call<Pick<CallTimes, 'id' | 'room_num'>>()(step),
  'voice/cancel': call<Pick<CallTimes, 'id' | 'room_num'>>()(step),
  /** An invitation has run out. */
  'voice/overtime': call<null>()({ letter_id: whole }),

  /** Code 2: it has ended already. */
  'voice/hangup': call<CallTimes>()({ voice_chat_id: whole }),
  /** The end of a call could not be recorded. */
  'voice/hanguperror': call<null>()({ voice_id: whole }),
  /** The seconds that the payer of the user's running call can pay for, from its start. */
  'voice/allowtime': call<number>()({ obj_waste_id: wasteId }),

  /** Lets an invitation ring on the other one's phone. Sends the frame that has told of it. */
  'notice/pushinfo': call<null>()({ voice_id: whole }),

  /** What opens the audio socket for a room. `user_id` is a role, "_" and the user's own number. */
  'voice/usersig': call<{ sdkAppId: string; userSig: string }>()({
    user_id: text.max(50),
    room_num: text.max(50),
  }),
}

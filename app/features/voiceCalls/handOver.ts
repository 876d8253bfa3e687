import { createEventHook } from '@vueuse/core'
import type { LiveCall } from './liveCall'

// How other parts of the app hand a call to the pages that show one by itself, and hear of its end.

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Who is calling; `state` 0: nobody has answered yet. */
    private_chat: LiveCall & { state: number }
  }
}

/** Brings the call that "pages/chat/sound-talk" shows. */
export const private_chat = createEventHook<[call: LiveCall]>()

/** Tells once of each call that the user has hung up there. */
export const subevent = createEventHook<[{ code: 'hangup'; data: Partial<LiveCall> }]>()

import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { openChat } from '@/common/openChat'
import { removeStored, writeStored } from '@/kit/storage'

/** A paid gift that opens a conversation. */
export type Greeting = Sent<AppCalls['ucenter/brushgiftstalk']>

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Carried by the first letter of the private chat that opens next, which then removes it. */
    ceremonial_gift: Greeting
  }
}

/** Opens the private chat that a greeting begins. */
export async function greet(gift: Greeting, obj_avatar: string) {
  const { obj_waste_id, obj_nickname } = gift
  writeStored('ceremonial_gift', gift)
  const opened = await openChat({
    obj_id: Number(obj_waste_id),
    obj_avatar,
    obj_nickname,
    session_code: 0,
    code: 'chat',
  })
  if (!opened) removeStored('ceremonial_gift')
}

import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { openChat } from '@/common/openChat'
import { readStored, removeStored, writeStored } from '@/kit/storage'

/** A paid gift that opens a conversation, as it was sent. */
type Greeting = Sent<AppCalls['ucenter/brushgiftstalk']> & { platform?: 'myapp' }

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Waits for the private chat with its receiver, whose first letter carries it. */
    ceremonial_gift: Greeting
  }
}

/** Opens the private chat that a greeting begins. */
export async function greet(gift: Greeting, obj_avatar: string) {
  const { obj_waste_id, obj_nickname } = gift
  writeStored('ceremonial_gift', { platform: 'myapp', ...gift })
  const opened = await openChat({
    obj_id: Number(obj_waste_id),
    obj_avatar,
    obj_nickname,
    session_code: 0,
    code: 'chat',
  })
  if (!opened) removeStored('ceremonial_gift')
}

/** Hands over the greeting that waits for a user. It is paid already, whoever is written to first. */
export function takeGreeting(obj_id: number) {
  const greeting = readStored('ceremonial_gift')
  if (Number(greeting?.obj_waste_id) !== obj_id) return
  removeStored('ceremonial_gift')
  return greeting
}

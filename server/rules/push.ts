import { eq } from 'drizzle-orm'
import type { ChatRecord, PushPayload } from '#contract/push'
import type { Work } from '../database'
import { sendPush } from '../outside/push'
import { devices } from '../tables/devices'
import type { User } from '../tables/users'

/** What a tap on the notice opens: the chat with the sender, as the receiver sees it, or a page. */
type Opens = { event: 0; param: ChatRecord } | { event: 2; url: string }

const payloadOf = (opens: Opens): PushPayload =>
  opens.event === 0 ? { event: 0, param: JSON.stringify(opens.param), url: '/pages/chat/chatbox' } : opens

/**
 * Shows a notice on the phones that the receiver is signed in on, once the event itself is written:
 * `push(work, receiver, { title: '通知', content: '你的认证已通过', payload: { event: 2, url: '/pages/set/authentication' } })`.
 */
export function push(
  work: Work,
  receiver: User,
  { title, content, payload }: { title: string; content: string; payload: Opens },
) {
  if (receiver.sets.message_push === 0) return
  const phones = work.db.select().from(devices).where(eq(devices.user_id, receiver.id)).all()
  for (const { cid } of phones)
    sendPush(work, cid, { title, content, payload: JSON.stringify(payloadOf(payload)) })
}

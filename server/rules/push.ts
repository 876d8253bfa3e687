import { eq, inArray } from 'drizzle-orm'
import type { ChatRecord, CrowdRecord, PushPayload } from '#contract/push'
import type { Work } from '../database'
import { sendPush } from '../outside/push'
import { devices } from '../tables/devices'
import { type User, users } from '../tables/users'

interface Notice {
  title: string
  content: string
  /** What a tap opens: the chat that a letter has come in, as its receiver sees it, or a page. */
  payload: { event: 0; param: ChatRecord | CrowdRecord } | { event: 2; url: string }
}

function messageOf({ payload, ...shown }: Notice) {
  if (payload.event === 2) return { ...shown, payload: JSON.stringify(payload satisfies PushPayload) }
  const { param } = payload
  const url = `/pages/chat/${param.code === 'crowd_chat' ? 'crowdchat' : 'chatbox'}`
  const opens: PushPayload = { event: 0, param: JSON.stringify(param), url }
  return { ...shown, payload: JSON.stringify(opens) }
}

/**
 * Shows a notice on the phones that the receiver is signed in on, once the event itself is written:
 * `push(work, receiver, { title: '通知', content: '你的认证已通过', payload: { event: 2, url: '/pages/set/authentication' } })`.
 */
export function push(work: Work, receiver: User, notice: Notice) {
  if (receiver.sets.message_push === 0) return
  const phones = work.db.select().from(devices).where(eq(devices.user_id, receiver.id)).all()
  sendPush(
    work,
    phones.map(({ cid }) => cid),
    messageOf(notice),
  )
}

/** The same for many users at once. */
export function pushToAll(work: Work, user_ids: number[], notice: Notice) {
  const phones = work.db
    .select({ cid: devices.cid, sets: users.sets })
    .from(devices)
    .innerJoin(users, eq(users.id, devices.user_id))
    .where(inArray(devices.user_id, user_ids))
    .all()
  const open = phones.filter(({ sets }) => sets.message_push !== 0)
  sendPush(
    work,
    open.map(({ cid }) => cid),
    messageOf(notice),
  )
}

import { eq, inArray, sql } from 'drizzle-orm'
import type { ChatRecord, CrowdRecord, PushPayload } from '#contract/push'
import type { Database, Work } from '../database'
import { callAnew, phonesThere, sendPush, takeBackPush, tellPhones } from '../phones/push'
import { devices } from '../tables/devices'
import { type User, users } from '../tables/users'

interface Notice {
  title: string
  content: string
  /** What a tap opens: the chat that a letter has come in, as its receiver sees it, or a page. */
  payload: { event: 0; param: ChatRecord | CrowdRecord; begin_time?: number } | { event: 2; url: string }
}

function messageOf({ payload, ...shown }: Notice) {
  if (payload.event === 2) return { ...shown, payload: JSON.stringify(payload satisfies PushPayload) }
  const { param, begin_time } = payload
  const url = `/pages/chat/${param.code === 'crowd_chat' ? 'crowdchat' : 'chatbox'}`
  const opens: PushPayload = { event: 0, param: JSON.stringify(param), url, begin_time }
  return { ...shown, payload: JSON.stringify(opens) }
}

/** The client ids of the phones that users are signed in on. */
const phonesOf = (db: Database, user_ids: number[]) =>
  db
    .select({ cid: devices.cid })
    .from(devices)
    .where(inArray(devices.user_id, user_ids))
    .all()
    .map(({ cid }) => cid)

/** In a query: whose phones are there now. */
export const onlineIds = (db: Database) =>
  db
    .select({ id: devices.user_id })
    .from(devices)
    .where(sql`${devices.cid} in (select value from json_each(${JSON.stringify(phonesThere(db))}))`)

/** Lists of conversations follow the letters themselves: notices may be switched off, or seen on another phone. */
export const tellOfTalk = (work: Work, user_ids: number[], session_code: number, { read = false } = {}) =>
  tellPhones(work, phonesOf(work.db, user_ids), { type: 'talk', session_code, read })

/** Pages that show a balance follow each change. */
export const tellOfMoney = (work: Work, { id }: Pick<User, 'id'>) =>
  tellPhones(work, phonesOf(work.db, [id]), { type: 'money' })

/** Pages that show how something stands follow each step. New notices tell of it by themselves. */
export const tellOfMatter = (work: Work, user_ids: number[]) =>
  tellPhones(work, phonesOf(work.db, user_ids), { type: 'matter' })

/** In youth mode pages close, whichever phone it was switched on. */
export const tellOfYouthMode = (work: Work, user: User) =>
  tellPhones(work, phonesOf(work.db, [user.id]), { type: 'youth' })

/** Phones find out by themselves whether they are still signed in. */
export const tellOfSignOut = (work: Work, user: User) => callAnew(work, phonesOf(work.db, [user.id]))

/**
 * Shows a notice on the phones that the receiver is signed in on, once the event itself is written:
 * `push(work, receiver, { title: '通知', content: '你的认证已通过', payload: { event: 2, url: '/pages/set/authentication' } })`.
 */
export function push(work: Work, receiver: User, notice: Notice) {
  if (receiver.sets.message_push === 0) return
  sendPush(work, phonesOf(work.db, [receiver.id]), messageOf(notice))
}

/** Takes a notice of what is over from the phones that show it, and from those that have yet to come back. */
export function takeBack(work: Work, receiver: Pick<User, 'id'>, notice: Notice) {
  const [phones, message] = [phonesOf(work.db, [receiver.id]), messageOf(notice)]
  takeBackPush(work, phones, message)
  tellPhones(work, phones, { type: 'over', payload: message.payload })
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

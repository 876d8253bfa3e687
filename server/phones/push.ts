import { and, asc, eq, inArray, lte, sql } from 'drizzle-orm'
import type { PushMessage, News } from '#contract/push'
import type { Database, Work } from '../database'
import { pushes } from '../tables/pushes'
import { channelsWith, linesOf, send } from './lines'

// Stands in for the push service. A phone holds a line open under its client id, which nobody else knows,
// and confirms each message; what it has not confirmed waits for a day.

const KEPT = 24 * 3600
/** So many wait for a phone. In a busy group more would soon fill the disk, since each phone has its own. */
const MOST = 50

const CHANNEL = 'push:'
export const channelOf = (cid: string) => CHANNEL + cid

/** The client ids of the phones that are there now. */
export const phonesThere = (db: Database) =>
  channelsWith(db, CHANNEL).map((channel) => channel.slice(CHANNEL.length))

function deliver(db: Database, { id, cid, title, content, payload }: typeof pushes.$inferSelect) {
  const message: PushMessage = { id, type: 'receive', push_clientid: cid, title, content, payload }
  // Of two windows of one phone, the latest gets the messages.
  const line = linesOf(db, channelOf(cid)).at(-1)
  if (line) send(line, message)
}

/** What a phone has not confirmed yet, the oldest first. */
export function waitingPushes(db: Database, cid: string) {
  return db.select().from(pushes).where(eq(pushes.cid, cid)).orderBy(asc(pushes.id)).all()
}

type Message = Pick<PushMessage, 'title' | 'content' | 'payload'>

/** Sends a message to phones, which are named by their client ids. */
export function sendPush({ db, now, afterwards }: Work, cids: string[], message: Message) {
  if (!cids.length) return
  const sent = db
    .insert(pushes)
    .values(cids.map((cid) => ({ ...message, cid, expires_at: now + KEPT })))
    .returning()
    .all()
  const surplus = sql`select id from ${pushes} where cid = phones.value order by id desc limit 1 offset ${MOST}`
  db.run(sql`
    delete from ${pushes}
    where id in (select (${surplus}) from json_each(${JSON.stringify(cids)}) as phones)`)
  afterwards(() => sent.forEach((push) => deliver(db, push)))
}

/** Takes a message back from phones that have not got it yet. */
export function takeBackPush({ db }: Work, cids: string[], { title, content, payload }: Message) {
  const same = [eq(pushes.title, title), eq(pushes.content, content), eq(pushes.payload, payload)]
  db.delete(pushes)
    .where(and(inArray(pushes.cid, cids), ...same))
    .run()
}

/** Tells phones what matters only while they are there. */
export function tellPhones({ db, afterwards }: Work, cids: string[], news: News) {
  afterwards(() => {
    for (const cid of cids) for (const line of linesOf(db, channelOf(cid))) send(line, news)
  })
}

/** Lets phones come anew, as each does that has lost its line, and tell who is signed in on them. */
export function callAnew({ db, afterwards }: Work, cids: string[]) {
  afterwards(() => {
    for (const cid of cids) for (const { socket } of linesOf(db, channelOf(cid))) socket.close()
  })
}

export function forgetPushes({ db, now }: Work) {
  db.delete(pushes).where(lte(pushes.expires_at, now)).run()
}

/** Sends a phone that is back what it has missed. */
export const deliverWaiting = (db: Database, cid: string) =>
  waitingPushes(db, cid).forEach((push) => deliver(db, push))

/** A phone has got a message. It wants none from before that. */
export function confirmPush(db: Database, cid: string, id: number) {
  db.delete(pushes)
    .where(and(eq(pushes.cid, cid), lte(pushes.id, id)))
    .run()
}

import { and, asc, eq, lte } from 'drizzle-orm'
import type { PushMessage, News } from '#contract/push'
import type { Database, Work } from '../database'
import { prepared } from '../queries'
import { type Admission, type Caller, channelsWith, linesOf, send } from '../sockets/lines'
import { devices } from '../tables/devices'
import { pushes } from '../tables/pushes'

// Stands in for the push service. A phone holds a line open under its client id, which nobody else knows,
// and confirms each message; what it has not confirmed waits for a day.

const KEPT = 24 * 3600

const CHANNEL = 'push:'
const channelOf = (cid: string) => CHANNEL + cid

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

/** Sends a message to phones, which are named by their client ids. */
export function sendPush(
  { db, now, afterwards }: Work,
  cids: string[],
  message: Pick<PushMessage, 'title' | 'content' | 'payload'>,
) {
  if (!cids.length) return
  const sent = db
    .insert(pushes)
    .values(cids.map((cid) => ({ ...message, cid, expires_at: now + KEPT })))
    .returning()
    .all()
  afterwards(() => sent.forEach((push) => deliver(db, push)))
}

/** Tells phones what matters only while they are there. */
export function tellPhones({ db, afterwards }: Work, cids: string[], news: News) {
  afterwards(() => {
    for (const cid of cids) for (const line of linesOf(db, channelOf(cid))) send(line, news)
  })
}

export function forgetPushes({ db, now }: Work) {
  db.delete(pushes).where(lte(pushes.expires_at, now)).run()
}

const device = prepared(['cid'], (db, { cid }) =>
  db.select({ cid: devices.cid }).from(devices).where(eq(devices.cid, cid)),
)

/** Admits phones that open their line at `/push?cid=…`. */
export function admitToPush(db: Database, { path, query }: Caller): Admission | undefined {
  const cid = query.get('cid')
  if (path !== '/push' || !cid) return
  return {
    channel: channelOf(cid),
    isStranger: !device(db, { cid }),
    opened: () => waitingPushes(db, cid).forEach((push) => deliver(db, push)),
    heard: ({ db }, id) => confirm(db, cid, Number(id)),
  }
}

function confirm(db: Database, cid: string, id: number) {
  db.delete(pushes)
    .where(and(eq(pushes.cid, cid), eq(pushes.id, id)))
    .run()
}

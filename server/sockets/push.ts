import { and, eq, isNull } from 'drizzle-orm'
import type { Database } from '../database'
import { channelOf, confirmPush, deliverWaiting } from '../phones/push'
import { prepared } from '../queries'
import { devices } from '../tables/devices'
import type { Admission, Caller } from './lines'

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
    opened() {
      deliverWaiting(db, cid)
      // Registered with an earlier release, which took no session, it may be signed out. Otherwise it registers anew now.
      db.delete(devices)
        .where(and(eq(devices.cid, cid), isNull(devices.session)))
        .run()
    },
    heard: ({ db }, id) => confirmPush(db, cid, Number(id)),
  }
}

import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { and, asc, eq, lte } from 'drizzle-orm'
import { type WebSocket, WebSocketServer } from 'ws'
import type { PushMessage } from '#contract/push'
import type { Database, Work } from '../database'
import { attempt, logError } from '../log'
import { pushes } from '../tables/pushes'

// Stands in for the push service. A phone holds a line open under its client id, which nobody else knows,
// and confirms each message; what it has not confirmed waits for a day.

const KEPT = 24 * 3600

/** The open lines by client id. Of two windows of one phone, the latest gets the messages. */
const lines = new Map<string, WebSocket[]>()

function deliver(push: typeof pushes.$inferSelect) {
  const { id, cid, title, content, payload } = push
  const message: PushMessage = { id, type: 'receive', push_clientid: cid, title, content, payload }
  lines.get(cid)?.at(-1)?.send(JSON.stringify(message))
}

/** What a phone has not confirmed yet, the oldest first. */
export function waitingPushes(db: Database, cid: string) {
  return db.select().from(pushes).where(eq(pushes.cid, cid)).orderBy(asc(pushes.id)).all()
}

export function sendPush(
  { db, now, afterwards }: Work,
  cid: string,
  message: Pick<PushMessage, 'title' | 'content' | 'payload'>,
) {
  const push = db
    .insert(pushes)
    .values({ ...message, cid, expires_at: now + KEPT })
    .returning()
    .get()
  afterwards(() => deliver(push))
}

export function forgetPushes({ db, now }: Work) {
  db.delete(pushes).where(lte(pushes.expires_at, now)).run()
}

/** Answers phones that open their line at `/push?cid=…`, on the port of the app. */
export function pushLines(db: Database) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 100 })

  function confirm(cid: string, id: number) {
    db.delete(pushes)
      .where(and(eq(pushes.cid, cid), eq(pushes.id, id)))
      .run()
  }

  function hold(cid: string, line: WebSocket) {
    lines.set(cid, [...(lines.get(cid) ?? []), line])
    line.on('error', logError)
    line.on('close', () => {
      const rest = lines.get(cid)!.filter((other) => other !== line)
      if (rest.length) lines.set(cid, rest)
      else lines.delete(cid)
    })
    line.on('message', (id) => attempt(() => confirm(cid, Number(id))))
    waitingPushes(db, cid).forEach(deliver)
  }

  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const [path, query] = request.url!.split('?')
    const cid = new URLSearchParams(query).get('cid')
    if (path === '/push' && cid) sockets.handleUpgrade(request, socket, head, (line) => hold(cid, line))
  }
}

import { createServer, type IncomingMessage } from 'node:http'
import { and, eq } from 'drizzle-orm'
import { WebSocket, WebSocketServer } from 'ws'
import { z } from 'zod'
import { nested } from '#contract/fields'
import type { ChatFrame, Sign } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import { type Database, transact, type Work } from '../database'
import { attempt, logError } from '../log'
import { userByNumber } from '../rules/accounts'
import { membership } from '../rules/conversations'
import { showNotice } from '../rules/letterNotices'
import { letterRecord, letterWithPeople, markRead, REFUSED } from '../rules/letters'
import { userOfToken } from '../rules/sessions'
import { type Letter, letters } from '../tables/letters'

/** An open chat page. */
interface Line {
  user_id: number
  token: string
  peer_id: number
  /** By what name the phone reaches the server. Browsers tell; for others addresses stay without one. */
  origin: string
  socket: WebSocket
  /** The newest letter it has been given. */
  newest: number
  /** The newest letter of the other user, until the phone has confirmed it. */
  awaited?: Letter
}

const lines = new Set<Line>()

/** A line that does not answer a ping until the next one is dead: its phone has gone without a word. */
const PING = 20_000

const heard = nested(z.object({ code: z.literal('dialogue'), new_add_data: z.object({ id: z.number() }) }))

/** Answers chat pages, which open a line with their user's token in the query. */
export function chatSocket(db: Database) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 100_000 })

  return createServer((_, response) => response.writeHead(426).end()).on(
    'upgrade',
    (request, socket, head) => {
      const caller = callerOf(db, request)
      if (!caller) return socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
      sockets.handleUpgrade(request, socket, head, (socket) => hold(db, { ...caller, socket, newest: 0 }))
    },
  )
}

function callerOf(db: Database, request: IncomingMessage) {
  const query = new URLSearchParams(request.url!.split('?')[1])
  const token = query.get('token') ?? ''
  const user = userOfToken(db, token)
  const peer = userByNumber(db, Number(query.get('chat_obj_waste_id')))
  const { origin = '' } = request.headers
  return user && peer && { user_id: user.id, token, peer_id: peer.id, origin }
}

function hold(db: Database, line: Line) {
  const { socket } = line
  lines.add(line)

  let alive = true
  const pinging = setInterval(() => {
    if (!alive) return socket.terminate()
    alive = false
    socket.ping()
  }, PING)
  socket.on('pong', (data) => {
    alive = true
    if (String(data) === String(line.awaited?.id)) attempt(() => confirm(db, line))
  })
  socket.on('error', logError)
  socket.on('close', () => {
    clearInterval(pinging)
    lines.delete(line)
    const { awaited } = line
    if (awaited) attempt(() => transact(db, (work) => showNotice(work, awaited)))
  })
  socket.on('message', (data) => attempt(() => hear(db, line, String(data))))
}

/** What has arrived in an open chat is read. */
function confirm(db: Database, line: Line) {
  const { id, session_code } = line.awaited!
  line.awaited = undefined
  markRead(db, membership(db, { id: line.user_id }, session_code), id)
}

/** A page asks to pass on a letter that it has stored. Only the id is believed, and only to its writer. */
function hear(db: Database, { user_id }: Line, data: string) {
  const frame = heard.safeParse(data)
  if (!frame.success) return
  const own = and(eq(letters.id, frame.data.new_add_data.id), eq(letters.initiate_id, user_id))
  const letter = db.select().from(letters).where(own).get()
  if (letter) transact(db, (work) => relay(work, letter))
}

/** The open chats that one user has with another. Phones that have been signed out meanwhile are cut off. */
function linesOf(db: Database, user_id: number, peer_id: number | null) {
  const own = [...lines].filter((line) => line.user_id === user_id && line.peer_id === peer_id)
  for (const { token, socket } of own) if (!userOfToken(db, token)) socket.close()
  return own.filter(({ socket }) => socket.readyState === WebSocket.OPEN)
}

/** Takes a stored letter to the open chats of its two users, once to each. Answers whether its receiver has one. */
function relay(work: Work, letter: Letter) {
  const { id, initiate_id, accept_id } = letter
  const own = linesOf(work.db, initiate_id, accept_id)
  const receiving = accept_id && letter.state !== REFUSED ? linesOf(work.db, accept_id, initiate_id) : []
  const row = letterWithPeople(work.db, id)
  work.afterwards(() => {
    for (const line of own) give(line, letterRecord(row, line.origin), 'has_session')
    for (const line of receiving) {
      if (!give(line, letterRecord(row, line.origin), 'has_session_receive')) continue
      // The answer to a ping repeats what it carried, so it tells how far the phone has come.
      line.awaited = letter
      line.socket.ping(String(id))
    }
  })
  return receiving.length > 0
}

function give(line: Line, letter: ChatLetter, sign: Sign) {
  if (letter.id <= line.newest) return false
  line.newest = letter.id
  const frame: ChatFrame = {
    use_type: 'daily',
    code: 'dialogue',
    chat_obj_waste_id: letter.accept_user_id,
    session_code: letter.session_code,
    waste_id: letter.initiate_user_id,
    classname: letter.classname,
    new_add_data: letter,
    sign,
  }
  line.socket.send(JSON.stringify(frame))
  return true
}

/** Lets both users know of a new letter: in their open chats, or else by a notice. */
export function announce(work: Work, letter: Letter) {
  if (!relay(work, letter)) showNotice(work, letter)
}

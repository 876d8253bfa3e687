import type { IncomingMessage } from 'node:http'
import { WebSocketServer } from 'ws'
import { Refusal } from '../answer'
import { type Database, transact, type Work } from '../database'
import { attempt, logError } from '../log'
import { checkSession, isClogged, isOpen, type Line, openLines } from '../phones/lines'
import { userOfToken } from '../sessions'
import type { User } from '../tables/users'
import { placeOfAddress } from '../thisMachine'
import { createWebServer } from '../webServer'

// What all sockets have in common: who may open one, what it hears, when it ends, and how much one phone can ask
// of a server that answers everybody else, too.

/** What a line is there for. A new one of the same page takes the place of a lost one. */
export interface Admission extends Pick<Line, 'channel' | 'page'> {
  /** Nobody is known to have this phone, so all such phones at one address count together. */
  isStranger?: boolean
  opened?: (line: Line) => void
  /** Takes a text from the phone, in a transaction of its own. */
  heard?: (work: Work, text: string) => void
  /** Tells the phone why it can't have what it has just asked for. Nothing of it has been written. */
  refused?: (refusal: Refusal) => void
  /** `isLeft`: its page is gone for good, closed or loaded anew. A phone that has only lost its network comes back. */
  closed?: (isLeft: boolean) => void
}

/** A phone that may have its line. */
interface Admitted extends Admission, Omit<Line, 'socket'> {
  /** Where it comes from. */
  address: string
}

export interface Caller {
  path: string
  query: URLSearchParams
  /** The holder of the token in the query. */
  user?: User
}

/** A phone that is sent nothing else still hears this often that its line is alive, and answers. */
const BEAT = 5000
/** So many beats without an answer: the phone has gone without a word. */
const PATIENCE = 3
/** The close code of a browser whose page goes away. */
const GOING_AWAY = 1001

// Far more than any phone needs.
const LINES = 30
const FRAMES_A_SECOND = 100
// A school may share one address, and behind a proxy everybody does. So only phones count here on which nobody had
// signed in when they came. One that has to give way comes back, and by then it is known.
const LINES_OF_STRANGERS = 1000
const FRAMES_OF_STRANGERS = 2000

const ownerOf = ({ user_id, channel }: Admitted) => user_id ?? channel
const strangersAt = ({ isStranger, address }: Admitted) => (isStranger ? `strangers:${address}` : undefined)

/** What each owner has sent in this second. */
const frames = new Map<string | number, number>()
setInterval(() => frames.clear(), 1000).unref()

function countFrame(sender: string | number) {
  const sent = (frames.get(sender) ?? 0) + 1
  frames.set(sender, sent)
  return sent
}

function isFlooding(line: Admitted) {
  const strangers = strangersAt(line)
  if (strangers && countFrame(strangers) > FRAMES_OF_STRANGERS) return true
  return countFrame(ownerOf(line)) > FRAMES_A_SECOND
}

/**
 * Lets phones open lines on a server, by default on one that answers nothing else. `admit` says what a line hears;
 * without an answer the caller is turned away.
 */
export function acceptLines(
  db: Database,
  admit: (caller: Caller) => Admission | undefined,
  server = createWebServer((_, response) => response.writeHead(426).end()),
) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 100_000 })

  function lineFor({ url, headers, socket }: IncomingMessage): Admitted | undefined {
    const [path = '', search] = url!.split('?')
    const query = new URLSearchParams(search)
    const token = query.get('token') ?? ''
    const user = userOfToken(db, token)
    const admission = admit({ path, query, user })
    if (!admission) return
    const address = placeOfAddress(socket.remoteAddress, headers['x-forwarded-for']?.toString())
    const origin = query.get('server') ?? headers.origin ?? ''
    const line = { ...admission, user_id: user?.id, address, token, origin }
    if (!isFlooding(line)) return line
  }

  return server.on('upgrade', (request, connection, head) => {
    // Without a listener a phone that goes away meanwhile would take the whole server with it.
    connection.on('error', () => connection.destroy())
    try {
      const line = lineFor(request)
      if (line) sockets.handleUpgrade(request, connection, head, (socket) => hold(db, { ...line, socket }))
      // While the app is being developed, another listener reloads its pages.
      else if (server.listenerCount('upgrade') === 1)
        connection.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n', () => connection.destroy())
    } catch (error) {
      logError(error)
      connection.destroy()
    }
  })
}

function hold(db: Database, line: Admitted & Line) {
  const { channel, page, socket, opened, heard, closed } = line
  const owner = ownerOf(line)
  const lines = openLines(db)
  const strangers = strangersAt(line) ?? owner
  const names = new Set([channel, owner, strangers])
  // Its phone is no longer there, but that shows only after some beats.
  for (const lost of lines.get(owner) ?? []) if (page && lost.page === page) lost.socket.terminate()
  // The oldest gives way: most likely its phone has lost it.
  for (const [name, most] of [
    [owner, LINES],
    [strangers, LINES_OF_STRANGERS],
  ] as const) {
    const held = [...(lines.get(name) ?? [])]
    if (held.length >= most) held.find(isOpen)?.socket.terminate()
  }
  for (const name of names) lines.set(name, (lines.get(name) ?? new Set()).add(line))

  function settle(arrived: boolean) {
    const { awaited } = line
    line.awaited = undefined
    if (awaited) attempt(() => transact(db, (work) => awaited.settled(work, arrived)))
  }

  let unanswered = 0
  function beat() {
    if (unanswered++ === PATIENCE || isClogged(line)) return socket.terminate()
    // Some lines, such as those of voices, are asked for by nobody else.
    checkSession(db, line)
    socket.ping()
    // Browsers keep pings from their pages, which want to know, too. This is no frame, so no page minds it.
    socket.send('')
  }
  beat()
  const beating = setInterval(() => attempt(beat), BEAT)

  socket.on('pong', (data) => {
    unanswered = 0
    if (String(data) === String(line.awaited?.number)) settle(true)
  })
  socket.on('message', (data) => {
    // No page sends as much, so nobody misses what is dropped.
    if (isFlooding(line) || !heard) return
    try {
      if (checkSession(db, line)) transact(db, (work) => heard(work, String(data)))
    } catch (error) {
      if (error instanceof Refusal && line.refused) return attempt(() => line.refused!(error))
      // No app sends this. One that goes on would fill the log.
      logError(error)
      socket.terminate()
    }
  })
  socket.on('error', logError)
  socket.on('close', (code) => {
    clearInterval(beating)
    for (const name of names) {
      lines.get(name)!.delete(line)
      if (!lines.get(name)!.size) lines.delete(name)
    }
    settle(false)
    if (closed) attempt(() => closed(code === GOING_AWAY))
  })
  if (opened) attempt(() => opened(line))
}

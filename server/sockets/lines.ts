import type { IncomingMessage } from 'node:http'
import { WebSocket, WebSocketServer } from 'ws'
import { Refusal } from '../answer'
import { type Database, transact, type Work } from '../database'
import { attempt, logError } from '../log'
import { isSignedIn, userOfToken } from '../rules/account/sessions'
import type { User } from '../tables/users'
import { placeOfAddress } from '../thisMachine'
import { createWebServer } from '../webServer'

// What all sockets have in common: who may open one, what it hears, when it ends, and how much one phone can ask
// of a server that answers everybody else, too.

/** What a line is there for. */
export interface Admission {
  /** What it hears: "talk:7", "room:12". */
  channel: string
  /** The phone's own name of the page that has opened it. A new line of that page takes the place of a lost one. */
  page?: string
  /** Nobody is known to have this phone, so all such phones at one address count together. */
  isStranger?: boolean
  opened?: (line: Line) => void
  /** Takes a text from the phone, in a transaction of its own. */
  heard?: (work: Work, text: string) => void
  /** Tells the phone why it can't have what it has just asked for. Nothing of it has been written. */
  refused?: (refusal: Refusal) => void
  closed?: (ending: Ending) => void
}

/** How a line has ended. */
interface Ending {
  /** Its page is gone for good: closed, or loaded anew. A phone that has only lost its network comes back. */
  isLeft: boolean
  /** For so many seconds before nothing was heard of the phone. */
  silence: number
}

/** The socket of an open page, or of a whole phone. */
export interface Line extends Admission {
  /** Whoever is signed in. Nobody has to be to get notices. */
  user_id?: number
  /** Where it comes from. */
  address: string
  /** The line ends with this session. */
  token: string
  /** By what name the phone reaches the app server. Where it doesn't tell, that is where its page comes from. */
  origin: string
  socket: WebSocket
  /** The newest frame whose arrival matters. */
  awaited?: { number: number; settled: Settled }
}

/** Learns whether a frame has arrived. */
type Settled = (work: Work, arrived: boolean) => void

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
const UNSENT_BYTES = 2 ** 20

type Lines = Map<string | number, Set<Line>>

/** All open lines by their channels, and by whose they are. Tests run several servers, each with its own database. */
const known = new WeakMap<Database, Lines>()

function openLines(db: Database) {
  const lines: Lines = known.get(db) ?? new Map()
  known.set(db, lines)
  return lines
}

type Called = Omit<Line, 'socket'>

const ownerOf = ({ user_id, channel }: Called) => user_id ?? channel
const strangersAt = ({ isStranger, address }: Called) => (isStranger ? `strangers:${address}` : undefined)

/** What each owner has sent in this second. */
const frames = new Map<string | number, number>()
setInterval(() => frames.clear(), 1000).unref()

function countFrame(sender: string | number) {
  const sent = (frames.get(sender) ?? 0) + 1
  frames.set(sender, sent)
  return sent
}

function isFlooding(line: Called) {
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

  function lineFor({ url, headers, socket }: IncomingMessage): Called | undefined {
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

function hold(db: Database, line: Line) {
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
    if (unanswered++ === PATIENCE || isClogged(socket)) return socket.terminate()
    // Some lines, such as those of voices, are asked for by nobody else.
    standing(db, [line])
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
      if (standing(db, [line]).length) transact(db, (work) => heard(work, String(data)))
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
    const silence = unanswered > PATIENCE ? (unanswered * BEAT) / 1000 : 0
    if (closed) attempt(() => closed({ isLeft: code === GOING_AWAY, silence }))
  })
  if (opened) attempt(() => opened(line))
}

const isOpen = ({ socket }: Line) => socket.readyState === WebSocket.OPEN
const isClogged = ({ bufferedAmount }: WebSocket) => bufferedAmount > UNSENT_BYTES

/** The lines whose sessions stand. Phones that have been signed out meanwhile are cut off. */
function standing(db: Database, lines: Line[]) {
  return lines.filter(({ token, socket }) => {
    const stands = !token || isSignedIn(db, token)
    if (!stands) socket.close()
    return stands
  })
}

/** Whether anybody hears a channel, or a user has any line at all. To ask `linesOf` takes longer. */
export const hasLines = (db: Database, name: string | number) => openLines(db).has(name)

/** Everybody who hears a channel now, in the order in which they came. */
export function linesOf(db: Database, channel: string) {
  return standing(db, [...(openLines(db).get(channel) ?? [])].filter(isOpen))
}

/** The channels that begin with a part and have lines. */
export const channelsWith = (db: Database, part: string) =>
  [...openLines(db).keys()].filter((name) => typeof name === 'string' && name.startsWith(part)) as string[]

let number = 0

/**
 * Sends a frame. `settled` learns whether it has arrived; of several on their way only the last one tells. A phone
 * that takes nothing is cut off, and asks for what it has missed when it is back.
 */
export function send(line: Line, frame: unknown, settled?: Settled) {
  const { socket } = line
  if (settled) line.awaited = { number: ++number, settled }
  if (isClogged(socket)) return socket.terminate()
  socket.send(JSON.stringify(frame))
  // The answer to a ping repeats what it carried, so it tells how far the phone has come.
  if (settled) socket.ping(String(number))
}

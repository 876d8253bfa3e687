import { WebSocket } from 'ws'
import type { Database, Work } from '../database'
import { isSignedIn } from '../sessions'

// Which phones are there, and by which lines they hear of something. `server/sockets/` lets them in and listens to them.

/** The socket of an open page, or of a whole phone. */
export interface Line {
  /** What it hears: "talk:7", "room:12". */
  channel: string
  /** The phone's own name of the page that has opened it. */
  page?: string
  /** Whoever is signed in. Nobody has to be to get notices. */
  user_id?: number
  /** The line ends with this session. */
  token: string
  /** By what name the phone reaches the app server. Where it doesn't tell, that is where its page comes from. */
  origin: string
  socket: WebSocket
  /** Its user is reading further up, and does not see what arrives. */
  isAway?: boolean
  /** The newest frame whose arrival matters. */
  awaited?: { number: number; settled: Settled }
}

/** Learns whether a frame has arrived. */
type Settled = (work: Work, arrived: boolean) => void

const UNSENT_BYTES = 2 ** 20

type Lines = Map<string | number, Set<Line>>

/** All open lines by their channels, and by whose they are. Tests run several servers, each with its own database. */
const known = new WeakMap<Database, Lines>()

/** For those who let phones in. Others ask `linesOf`. */
export function openLines(db: Database) {
  const lines: Lines = known.get(db) ?? new Map()
  known.set(db, lines)
  return lines
}

export const isOpen = ({ socket }: Line) => socket.readyState === WebSocket.OPEN
export const isClogged = ({ socket }: Line) => socket.bufferedAmount > UNSENT_BYTES

/** Cuts off a phone that has been signed out meanwhile. Answers whether its session stands. */
export function checkSession(db: Database, { token, socket }: Line) {
  const stands = !token || isSignedIn(db, token)
  if (!stands) socket.close()
  return stands
}

/** Whether anybody hears a channel, or a user has any line at all. To ask `linesOf` takes longer. */
export const hasLines = (db: Database, name: string | number) => openLines(db).has(name)

/** Everybody who hears a channel now, or all lines of a user, in the order in which they came. */
export const linesOf = (db: Database, name: string | number) =>
  [...(openLines(db).get(name) ?? [])].filter((line) => isOpen(line) && checkSession(db, line))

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
  if (isClogged(line)) return socket.terminate()
  socket.send(JSON.stringify(frame))
  // The answer to a ping repeats what it carried, so it tells how far the phone has come.
  if (settled) socket.ping(String(number))
}

import type { Database } from '../database'
import { type Line, linesOf } from '../phones/lines'
import type { Sound } from './hub'

export const audioChannelOf = (room: string | number) => `audio:${room}`

/** What the lines are there for: one may be open, and no sound ever come through. */
export const sounds = new WeakMap<Line, Sound>()

const hears = (line: Line) => sounds.get(line)?.isConnected()

/** Who hears an audio room now, by their internal numbers. */
export const hearersOf = (db: Database, room: string | number) =>
  new Set(
    linesOf(db, audioChannelOf(room))
      .filter(hears)
      .map(({ user_id }) => user_id),
  )

/** A phone that is asked each second answers within this time, in milliseconds, or it is out of reach. */
const SILENCE = 2500

/**
 * The same for a room that is looked at each second. There a phone that has lost its network is missed at once, long
 * before its line ends.
 */
export function presentHearers(db: Database, room: string | number) {
  const lines = linesOf(db, audioChannelOf(room))
  const present = lines.filter((line) => hears(line) && performance.now() - line.heardAt < SILENCE)
  for (const { socket } of lines) socket.ping()
  return new Set(present.map(({ user_id }) => user_id))
}

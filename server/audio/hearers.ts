import type { Database } from '../database'
import { type Line, linesOf } from '../phones/lines'
import type { Sound } from './hub'

export const audioChannelOf = (room: string | number) => `audio:${room}`

/** What the lines are there for: one may be open, and no sound ever come through. */
export const sounds = new WeakMap<Line, Sound>()

/** Who hears an audio room now, by their internal numbers. */
export const hearersOf = (db: Database, room: string | number) =>
  new Set(
    linesOf(db, audioChannelOf(room))
      .filter((line) => sounds.get(line)?.isConnected())
      .map(({ user_id }) => user_id),
  )

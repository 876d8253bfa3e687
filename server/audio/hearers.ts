import type { Database } from '../database'
import { type Line, linesOf } from '../phones/lines'
import type { Sound } from './hub'

export const audioChannelOf = (room: string | number) => `audio:${room}`

/** What the lines are there for: one may be open, and no sound ever come through. */
export const sounds = new WeakMap<Line, Sound>()

/** Whether the microphone of a user is sending to a call, or to voice rooms. */
export const isHeard = (db: Database, user_id: number, call?: string) =>
  linesOf(db, user_id).some(
    (line) =>
      (call ? line.channel === audioChannelOf(call) : !line.channel.startsWith(audioChannelOf('call'))) &&
      sounds.get(line)?.isHeard(),
  )

import type { Database } from '../database'
import { hasCounted } from '../limits'
import { type Line, linesOf } from '../phones/lines'
import { SILENCE, type Sound } from './hub'

export const audioChannelOf = (room: string) => `audio:${room}`

/** What the lines are there for: one may be open, and no sound ever come through. */
export const sounds = new WeakMap<Line, Sound>()

/** Whether the microphone of a user is sending to one of some audio rooms, from whichever phone. */
export function isHeard(db: Database, user_id: number, ...rooms: string[]) {
  const channels = rooms.map(audioChannelOf)
  return linesOf(db, user_id).some((line) => channels.includes(line.channel) && sounds.get(line)?.isHeard())
}

/**
 * Since when a microphone costs nothing that is found to be silent now. It has been so for a moment; but if that were free
 * each time, whoever falls silent again and again would hear the other one for little.
 */
export const unpaidSince = (payer: number, now: number) => now - (hasCounted({ pauses: payer }) ? SILENCE : 0)

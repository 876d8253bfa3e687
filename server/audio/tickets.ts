import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Database, Work } from '../database'
import { readFact, writeFact } from '../facts'

/** Phones come back by the ticket that they have, however long they talk. */
const VALID = 86_400

/** The key outlives the server: whoever talks while it restarts goes on talking. */
function keyOf(db: Database) {
  const known = readFact(db, 'audio_key', '')
  if (known) return known
  const key = randomBytes(32).toString('base64url')
  writeFact(db, 'audio_key', key)
  return key
}

const signOf = (db: Database, userId: string, room: string, expires: string) =>
  createHmac('sha256', keyOf(db)).update([userId, room, expires].join('\n')).digest('base64url')

/** Lets a phone into an audio room, where others know its user by `userId`. */
export function audioTicket({ db, now }: Work, userId: string, room: string) {
  const expires = String(now + VALID)
  return `${expires}.${signOf(db, userId, room, expires)}`
}

export function isTicket(
  { db, now }: Omit<Work, 'afterwards'>,
  ticket: string,
  userId: string,
  room: string,
) {
  const [expires = '', sign = ''] = ticket.split('.')
  const [given, expected] = [Buffer.from(sign), Buffer.from(signOf(db, userId, room, expires))]
  return Number(expires) > now && given.length === expected.length && timingSafeEqual(given, expected)
}

import { timingSafeEqual } from 'node:crypto'
import type { Work } from '../database'
import { signOf } from '../facts'

/** Phones come back by the ticket that they have, however long they talk. */
const VALID = 30 * 86_400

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

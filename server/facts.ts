import { createHmac, randomBytes } from 'node:crypto'
import { eq } from 'drizzle-orm'
import type { Database } from './database'
import { facts } from './tables/facts'

interface Facts {
  /** Seconds that the clock has been moved on. */
  clock_ahead: number
  /** The newest published version of the app. */
  app_version: string
  /** Signs what phones bring back, such as what lets them into audio rooms. */
  audio_key: string
  /** When the server last did what becomes due, by the clock of the machine. */
  kept_up_at: number
  /** Until when deadlines wait, since the server was off. */
  deadlines_wait_until: number
  /** When the server last looked after those who pay for being heard. */
  voices_heard_at: number
  /** When it last looked for mentor orders that nobody goes on with. */
  mentor_orders_seen_at: number
}

export function readFact<Name extends keyof Facts>(db: Database, name: Name, otherwise: Facts[Name]) {
  const fact = db.select().from(facts).where(eq(facts.name, name)).get()
  return fact ? (fact.value as Facts[Name]) : otherwise
}

export function writeFact<Name extends keyof Facts>(db: Database, name: Name, value: Facts[Name]) {
  db.insert(facts).values({ name, value }).onConflictDoUpdate({ target: facts.name, set: { value } }).run()
}

/** The key outlives the server: whoever talks while it restarts goes on talking. */
function keyOf(db: Database) {
  const known = readFact(db, 'audio_key', '')
  if (known) return known
  const key = randomBytes(32).toString('base64url')
  writeFact(db, 'audio_key', key)
  return key
}

/** By this the server knows again what it has given out itself. */
export const signOf = (db: Database, ...said: string[]) =>
  createHmac('sha256', keyOf(db)).update(said.join('\n')).digest('base64url')

import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { sql } from 'drizzle-orm'
import type { Database, Work } from '../database'
import { logError } from '../log'
import { bucket, cards, smallOf, unnamed } from './folders'

const DAY = 86_400
/** The first look follows the start. */
let due = 0
let looking = false

/** Takes files away that no record names any more, once a day. A failed look takes nothing. */
export function watchFiles({ db, now }: Work) {
  if (now < due || looking) return
  due = now + DAY
  looking = true
  takeUnnamed(db)
    .catch(logError)
    .finally(() => (looking = false))
}

/** The look itself, in a thread of its own: a large database takes a while. */
export async function takeUnnamed(db: Database, folders = { bucket, cards, unnamed }) {
  const { file: database } = db.get<{ file: string }>(sql`PRAGMA database_list`)
  // One in memory has no files for long.
  if (!database) return
  const workerData = { ...folders, database, small: smallOf(folders.bucket) }
  await once(new Worker(new URL('./unnamed.mjs', import.meta.url), { workerData, execArgv: [] }), 'exit')
}

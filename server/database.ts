import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { BetterSQLiteSession } from 'drizzle-orm/better-sqlite3/session'
import { readMigrationFiles } from 'drizzle-orm/migrator'
import { BaseSQLiteDatabase, SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import Sqlite from 'libsql'
import { now } from './clock'
import { attempt } from './log'

export type Database = BaseSQLiteDatabase<'sync', Sqlite.RunResult>

const shipped = readMigrationFiles({
  migrationsFolder: fileURLToPath(new URL('tables/migrations', import.meta.url)),
})

/** Opens the database and brings its tables up to date. Without a file it lives in memory. */
export function openDatabase(file = ':memory:', migrations = shipped): Database {
  if (file !== ':memory:') mkdirSync(dirname(file), { recursive: true })
  const client = new Sqlite(file)
  client.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = OFF')

  // Drizzle's own opener would load another driver, so its parts are put together here.
  const dialect = new SQLiteSyncDialect()
  const session = new BetterSQLiteSession(client, dialect, undefined)
  dialect.migrate(migrations, session)
  // Not earlier: a migration may make a table anew, and dropping the old one would delete all that refers to it.
  client.exec('PRAGMA foreign_keys = ON')
  return new BaseSQLiteDatabase('sync', dialect, session, undefined) as Database
}

/** What all work on the database gets. */
export interface Work {
  db: Database
  /** Unix seconds. */
  now: number
  /** Leaves a step for the time when everything is written: a push, a socket frame, an SMS. */
  afterwards: (step: () => void) => void
}

/** Runs synchronous work as a whole: either all of it is written, or, if it throws, none. */
export function transact<Result>(db: Database, work: (work: Work) => Result): Result {
  const steps: (() => void)[] = []
  const result = db.transaction(
    (tx) => work({ db: tx, now: now(), afterwards: (step) => steps.push(step) }),
    { behavior: 'immediate' },
  )
  for (const step of steps) attempt(step)
  return result
}

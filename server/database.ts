import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { sql } from 'drizzle-orm'
import { BetterSQLiteSession } from 'drizzle-orm/better-sqlite3/session'
import { readMigrationFiles } from 'drizzle-orm/migrator'
import { BaseSQLiteDatabase, SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import Sqlite from 'libsql'
import { now } from './clock'
import { attempt, logError } from './log'
import { triggers } from './tables/triggers'

export type Database = BaseSQLiteDatabase<'sync', Sqlite.RunResult>

const shipped = readMigrationFiles({
  migrationsFolder: fileURLToPath(new URL('tables/migrations', import.meta.url)),
})

const NEWER = 'a newer version of the server has made it'

/** Out of reach it would be closed. */
let lock: Sqlite.Database

/**
 * Keeps a folder for this server, whose clock and open lines no other one knows of; answers false when another one has
 * it. The system lets go of the lock when the process ends, however it does.
 */
export function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true })
  lock = new Sqlite(join(folder, 'lock.db'))
  try {
    lock.exec('BEGIN EXCLUSIVE')
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code?.startsWith('SQLITE_BUSY')) return false
    throw error
  }
}

/** Opens the database and brings its tables up to date. Without a file it lives in memory. */
export function openDatabase(file = ':memory:', migrations = shipped): Database {
  if (file !== ':memory:') mkdirSync(dirname(file), { recursive: true })
  const client = new Sqlite(file)
  // Somebody may be looking into the file. All users wait meanwhile, so not for long.
  client.exec('PRAGMA busy_timeout = 2000')
  client.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = OFF')

  // Drizzle's own opener would load another driver, so its parts are put together here.
  const dialect = new SQLiteSyncDialect()
  const session = new BetterSQLiteSession(client, dialect, undefined)
  dialect.migrate(migrations, session)
  const done = client.prepare('SELECT max(created_at) AS latest FROM __drizzle_migrations').get()
  if ((done as { latest: number }).latest > migrations.at(-1)!.folderMillis) throw new Error(NEWER)
  client.exec(triggers)
  // Not earlier: a migration may make a table anew, and dropping the old one would delete all that refers to it.
  client.exec('PRAGMA foreign_keys = ON')
  keepCause(client)
  keepCompiled(client)
  return new BaseSQLiteDatabase('sync', dialect, session, undefined) as Database
}

/** A full disk ends a transaction by itself. To roll it back once more would fail, and hide why. */
function keepCause(client: Sqlite.Database) {
  const run = client.exec.bind(client)
  client.exec = (sql) => (sql === 'ROLLBACK' && !client.inTransaction ? client : run(sql))
}

/**
 * Writes everything into the one file of the database. Until then the newest data lie in a log beside it: a copy of the
 * file lacks them, and one that is put back is spoilt by them.
 */
export const gather = (db: Database) => db.get(sql`PRAGMA wal_checkpoint(TRUNCATE)`)

/** Lists of any length make ever new statements. */
const KEPT = 1000

/** Keeps statements for their next use: to compile one takes SQLite longer than to run it. */
function keepCompiled(client: Sqlite.Database) {
  const compile = client.prepare.bind(client)
  const compiled = new Map<string, Sqlite.Statement>()
  client.prepare = ((sql: string) => {
    const statement = compiled.get(sql) ?? compile(sql)
    if (compiled.size >= KEPT) compiled.clear()
    compiled.set(sql, statement)
    return statement
  }) as typeof client.prepare
}

/** Says what is wrong with a database that could not be opened, and what to do. */
export function whyUnusable(error: unknown) {
  // Drizzle wraps what the driver says.
  const { code = '', message } = ((error as Error).cause ?? error) as NodeJS.ErrnoException
  const anew = 'Move its folder away to start afresh, or set DATA_FOLDER to another one.'
  if (code.startsWith('SQLITE_BUSY')) return 'another program is writing to it. Close that one first.'
  if (/^SQLITE_(NOTADB|CORRUPT)/.test(code)) return `the file is damaged. ${anew}`
  if (message === NEWER) return `${NEWER}. Start that version, or set DATA_FOLDER to another folder.`
  if (!code || code === 'SQLITE_ERROR')
    return `another version of the server has made it (${message}). ${anew}`
  return message
}

/** What all work on the database gets. */
export interface Work {
  db: Database
  /** Unix seconds. */
  now: number
  /** Leaves a step for the time when everything is written: a push, a socket frame, an SMS. */
  afterwards: (step: () => void) => void
}

/**
 * Does something with each row, as a whole of its own: where it can't be done, nothing of it is written, the log tells
 * why, and the other rows don't wait for it.
 */
export function withEach<Row>(work: Work, rows: Row[], step: (work: Work, row: Row) => void) {
  const { db, afterwards } = work
  for (const row of rows) {
    const steps: (() => void)[] = []
    db.run(sql`SAVEPOINT one_row`)
    try {
      step({ ...work, afterwards: (later) => steps.push(later) }, row)
      steps.forEach(afterwards)
    } catch (error) {
      logError(error)
      // A full disk may have ended the transaction around all rows. Then this fails, and nothing is written.
      db.run(sql`ROLLBACK TO one_row`)
    }
    db.run(sql`RELEASE one_row`)
  }
}

/** Takes the steps of the work that goes on now: one at a time, since none ever waits. */
let goingOn: Work['afterwards'] | undefined

/** The same as `afterwards`, for whoever isn't handed the work. Without any the step follows at once. */
export const onceWritten: Work['afterwards'] = (step) => (goingOn ? goingOn(step) : step())

/** Runs synchronous work as a whole: either all of it is written, or, if it throws, none. */
export function transact<Result>(db: Database, work: (work: Work) => Result): Result {
  const steps: (() => void)[] = []
  const afterwards: Work['afterwards'] = (step) => steps.push(step)
  const result = db.transaction(
    // The same database, since there is one connection only: what was prepared for it serves here, too.
    () => {
      goingOn = afterwards
      try {
        return work({ db, now: now(), afterwards })
      } finally {
        goingOn = undefined
      }
    },
    { behavior: 'immediate' },
  )
  for (const step of steps) attempt(step)
  return result
}

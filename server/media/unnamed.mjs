// The thread that finds files which no record names any more. Plain JavaScript, because threads start without the
// compiler that the server runs with.
//
// Such a file first leaves the bucket, so that nobody can fetch it, and is deleted days later. If a record names it by
// then, perhaps in a copy of the database that was put back, it returns.

import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { workerData } from 'node:worker_threads'
import Sqlite from 'libsql'

/** Other folders of the bucket aren't the server's. */
const kinds = ['picture', 'sound', 'video', 'cover', 'saved']
/** For so many days phones alone may remember a file: for a form that is half filled, or a picture to send one day. */
const PATIENCE = 365
/** So many days after a file has left the bucket it is deleted. */
const FAREWELL = 12
/** Files have the time of this computer, wherever the desk has moved the clock to. */
const ageOf = (file) => (Date.now() - statSync(file).mtimeMs) / (24 * 3600 * 1000)
/** The random part of all names that the server gives. What belongs to a file may have a name made from it. */
const randomPart = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/g

const { database, bucket, small, cards, unnamed } = workerData

// What was named for the first time during one look returns by the next.
let hasLeft = true
while (hasLeft) hasLeft = look()

/** Moves files to where they belong now, and answers whether any has been taken away. */
function look() {
  const files = [bucket, cards, unnamed].flatMap(filesIn)
  if (!files.length) return false
  const { onCards, elsewhere } = namesInDatabase(files)

  let hasLeft = false
  for (const { folder, kind, place, name } of files) {
    const file = join(folder, place)
    // Its user may have closed the account a moment ago.
    if (!existsSync(file)) continue
    if (onCards.has(name) || elsewhere.has(name)) {
      const home = elsewhere.has(name) && folder !== cards ? bucket : cards
      move(file, home, place)
      // From now on only records keep it, see `keepFile`.
      if (kind !== 'saved') utimesSync(join(home, place), 0, 0)
    } else if (ageOf(file) < (folder === unnamed ? FAREWELL : PATIENCE)) continue
    else if (folder === unnamed) rmSync(file)
    else {
      move(file, unnamed, place)
      utimesSync(join(unnamed, place), new Date(), new Date())
      hasLeft = true
    }
  }
  return hasLeft
}

function filesIn(folder) {
  return kinds
    .filter((kind) => existsSync(join(folder, kind)))
    .flatMap((kind) => readdirSync(join(folder, kind)).map((file) => ({ kind, place: `${kind}/${file}` })))
    .map((file) => ({ ...file, folder, name: file.place.match(randomPart)?.[0] }))
    .filter(({ name }) => name)
}

function move(file, folder, place) {
  const to = join(folder, place)
  if (to === file) return
  mkdirSync(dirname(to), { recursive: true })
  renameSync(file, to)
  rmSync(join(small, place), { force: true })
}

/** Looks through all texts, a few rows at a time: a long look would keep the database from tidying up. */
function namesInDatabase(files) {
  // What was found in a text would hold the whole text in memory.
  const own = new Map(files.map(({ name }) => [name, name]))
  const db = new Sqlite(`${pathToFileURL(database)}?mode=ro`)
  const [onCards, elsewhere] = [new Set(), new Set()]
  for (const { name: table } of db.prepare("select name from sqlite_schema where type = 'table'").all()) {
    const names = table === 'identities' ? onCards : elsewhere
    const after = db.prepare(`select rowid, * from "${table}" where rowid > ? order by rowid limit 200`).raw()
    let rows = after.all(Number.MIN_SAFE_INTEGER)
    while (rows.length) {
      for (const name of rows.flat().join('\n').match(randomPart) ?? [])
        if (own.has(name)) names.add(own.get(name))
      rows = after.all(rows.at(-1)[0])
    }
  }
  db.close()
  return { onCards, elsewhere }
}

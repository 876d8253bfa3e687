import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Database } from '../database'
import { signOf } from '../facts'
import { bucket, cards, smallOf } from './folders'

// Photos of identity cards are uploaded like any other picture. Named as such they leave the bucket, where a name is
// enough to fetch a file. Only their uploader can do that: to name somebody's avatar must not take it away.

const markOf = (db: Database, random: string, user_id: number) =>
  signOf(db, 'upload', random, String(user_id)).slice(0, 16)

/** A name that nobody can guess, and by which the server knows who has uploaded the file. */
export function nameFor(db: Database, user_id: number) {
  const random = randomUUID()
  return `${random}-${markOf(db, random, user_id)}`
}

const marked = /^picture\/([\da-f-]{36})-([\w-]{16})\.\w+$/

function isUploadOf(db: Database, user_id: number, place: string) {
  const [, random = '', mark] = marked.exec(place) ?? []
  return mark === markOf(db, random, user_id)
}

/** Nobody knows whose the oldest files are. */
export const isUploadOfAnother = (db: Database, user_id: number, place: string) =>
  marked.test(place) && !isUploadOf(db, user_id, place)

/** Whether the photo at a place is of somebody's card. Phones name places, so it may be anything. */
export const isCard = (place: string) =>
  /^picture\/[\w-]+\.\w+$/.test(place) && existsSync(join(cards, place))

export function hideCards(db: Database, user_id: number, places: string[]) {
  for (const place of places) {
    if (!isUploadOf(db, user_id, place) || !existsSync(join(bucket, place))) continue
    mkdirSync(dirname(join(cards, place)), { recursive: true })
    renameSync(join(bucket, place), join(cards, place))
    rmSync(join(smallOf(bucket), place), { force: true })
  }
}

export function forgetCards(places: string[]) {
  for (const place of places) if (isCard(place)) rmSync(join(cards, place))
}

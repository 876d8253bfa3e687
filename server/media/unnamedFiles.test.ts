import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { type Database, openDatabase, transact } from '../database'
import { createUser } from '../rules/account/accounts'
import { identities } from '../tables/identities'
import { type User, users } from '../tables/users'
import { smallOf } from './folders'
import { takeUnnamed } from './unnamedFiles'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-unnamed-'))
afterAll(() => rmSync(folder, { recursive: true }))
const [bucket, cards, unnamed] = ['oss', 'cards', 'unnamed'].map((name) => join(folder, name)) as [
  string,
  string,
  string,
]
const look = () => takeUnnamed(db, { bucket, cards, unnamed })

let db: Database
let mei: User
beforeEach(() => {
  db = openDatabase(join(folder, `${randomUUID()}.db`))
  mei = transact(db, (work) => createUser(work))
})

const picture = () => `picture/${randomUUID()}.jpg`

function age(file: string, days: number) {
  const then = Date.now() / 1000 - days * 86_400
  utimesSync(file, then, then)
}

function store(place: string, { days = 9, into = bucket } = {}) {
  const file = join(into, place)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, '')
  age(file, days)
  return place
}

const placesOf = (place: string) =>
  [bucket, cards, unnamed].filter((folder) => existsSync(join(folder, place)))
const name = (bio: string) => db.update(users).set({ bio }).run()

it('takes what no record names out of reach, and deletes it days later', async () => {
  const place = store(picture(), { days: 0 })
  store(place, { into: smallOf(bucket) })
  name(place)
  await look()
  name('')
  await look()
  expect(placesOf(place)).toEqual([unnamed])
  expect(existsSync(join(smallOf(bucket), place))).toBe(false)
  await look()
  expect(placesOf(place)).toEqual([unnamed])
  age(join(unnamed, place), 13)
  await look()
  expect(placesOf(place)).toEqual([])
})

it('brings back what is named after all', async () => {
  const place = store(picture(), { days: 400 })
  await look()
  name(place)
  await look()
  expect(placesOf(place)).toEqual([bucket])
})

it.each([
  ['an address', (place: string) => `http://192.168.1.5:8080/oss/${place}?small`],
  [
    'JSON within JSON',
    (place: string) => JSON.stringify({ pic: JSON.stringify([{ value: `/oss/${place}` }]) }),
  ],
  ['escaped HTML', (place: string) => htmlEncodeByRegExp(`<img src="/oss/${place}">`)],
  ['a part of an address', (place: string) => encodeURIComponent(place)],
  [
    'the name of the video that it belongs to',
    (place: string) => place.replace(/^picture(.*)jpg$/, 'video$1mp4'),
  ],
])('keeps what a record names by %s', async (_, textOf) => {
  const place = store(picture())
  name(textOf(place))
  await look()
  expect(placesOf(place)).toEqual([bucket])
})

it.each([
  ['that no record has ever named', picture(), 300],
  ['that a phone has saved to send it one day', picture().replace('picture', 'saved'), 90],
  ['with a name of its own', 'picture/welcome.jpg', 900],
])('keeps a file %s', async (_, place, days) => {
  store(place, { days })
  await look()
  expect(placesOf(place)).toEqual([bucket])
})

it('hides photos of identity cards from before they had a place of their own', async () => {
  const [front_card, back_card] = [store(picture(), { days: 0 }), store(picture())]
  db.insert(identities)
    .values({ user_id: mei.id, card_name: '', card_number: '', front_card, back_card })
    .run()
  name(back_card)
  await look()
  expect([placesOf(front_card), placesOf(back_card)]).toEqual([[cards], [bucket]])
})

it('takes nothing when the look fails', async () => {
  const place = store(picture())
  db.run('create table strange (name text primary key) without rowid')
  await expect(look()).rejects.toThrow()
  expect(placesOf(place)).toEqual([bucket])
})

/*
 * Checks how a database file is opened, brought up to date, filled and copied. Most tests on
 * migrations work alike: they bring a file into an earlier state, either by stopping before a
 * certain migration or by emptying what is derived, and then open it again with openDatabase,
 * which has to make up for the difference. The later tests cover files that can't be used, a full
 * disk and a copy of a running database. The files share one temporary folder, so each test needs
 * a file name of its own.
 */
import { copyFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { notInArray, sql } from 'drizzle-orm'
import { readMigrationFiles } from 'drizzle-orm/migrator'
import { afterAll, expect, it, vi } from 'vitest'
import { type Database, gather, openDatabase, transact, whyUnusable, withEach, type Work } from './database'
import { createUser } from './rules/account/accounts'
import { openConversation } from './rules/chat/conversations'
import { createGroup } from './rules/groups'
import { REFUSED, storeLetter } from './rules/chat/letters'
import { cellOf, placeShown } from './rules/people/positions'
import { balanceOf, book, giveBack } from './rules/money/ledger'
import { members } from './tables/conversations'
import { crowd_endings, crowd_labels, crowds } from './tables/groups'
import { map_messages } from './tables/mapTalk'
import { moods } from './tables/moods'
import { name_endings } from './tables/nameEndings'
import { notices } from './tables/notices'
import { task_orders, tasks } from './tables/taskMarket'
import { users } from './tables/users'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-database-'))
afterAll(() => rmSync(folder, { recursive: true }))

it('keeps what refers to a table that a migration makes anew', () => {
  const file = join(folder, 'wenlo.db')
  transact(openDatabase(file), (work) => createUser(work))

  // Here sql is a plain list that hides the imported tag. While SQLite enforces foreign keys,
  // dropping a table first deletes its rows, which would hit the notice that refers to the user.
  const sql = [
    'create table new_users as select * from users',
    'drop table users',
    'alter table new_users rename to users',
  ]
  // The largest possible time puts this migration after those the file has already been through.
  const db = openDatabase(file, [{ sql, bps: true, hash: '', folderMillis: Number.MAX_SAFE_INTEGER }])
  expect([db.select().from(users).all().length, db.select().from(notices).all().length]).toEqual([1, 1])
})

it('indexes the names of users who are older than the index', () => {
  const file = join(folder, 'older.db')
  const db = openDatabase(file)
  transact(db, (work) => createUser(work, { nickname: '小美' }))
  // Empties the index but leaves the user, as in a file from before there was one.
  db.delete(name_endings).run()
  const endings = openDatabase(file).select().from(name_endings).all()
  // A name is kept from each of its characters on, so two characters make two rows.
  expect(endings.map(({ ending }) => ending)).toEqual(['小美', '美'])
})

it('indexes groups from before they were listed', () => {
  const file = join(folder, 'groups.db')
  // Reads all that is derived from a group, so that the state before and after can be compared in
  // one go.
  const indexed = (db: Database) => [
    db.select({ newest: crowds.newest, written: crowds.written }).from(crowds).all(),
    db.select().from(crowd_endings).all().length,
    db.select({ title: moods.title, use_number: moods.use_number }).from(moods).all(),
  ]
  const db = openDatabase(file)
  transact(db, (work) => {
    const mei = createUser(work)
    const given = { crowd_name: '爬山', crowd_logo: '', crowd_labels: '[{"title":"运动"}]' }
    storeLetter(work, mei, createGroup(work, mei, given), { memo: '出发' })
  })
  const now = [[{ newest: 2, written: 2 }], 2, [{ title: '运动', use_number: 1 }]]
  expect(indexed(db)).toEqual(now)
  // The label in moods is not cleared, so indexing again must arrive at a use_number of 1 and not
  // count it up to 2.
  for (const table of [crowd_endings, crowd_labels]) db.delete(table).run()
  db.update(crowds).set({ newest: 0, written: 0 }).run()
  expect(indexed(openDatabase(file))).toEqual(now)
})

/** Somebody in a database of an earlier release, which lacks what a new account gets today. */
const earlyUser = (db: Database, waste_id: number, closed_at = 0) =>
  db
    .insert(users)
    .values({ waste_id, openid: `${waste_id}`, nickname: '', avatar: '', created_at: 0, closed_at })
    .returning()
    .get()

it('blurs the places of messages on the map from before this was done', () => {
  const file = join(folder, 'map.db')
  // The path is relative, so the tests have to run from the folder that contains server.
  const migrations = readMigrationFiles({ migrationsFolder: 'server/tables/migrations' })
  // Runs the migrations 0 to 8 only, which leaves the places as exact as they are stored.
  const older = openDatabase(file, migrations.slice(0, 9))
  const stored = { title: '', cate_id: 1, label_ids: [], pic: [], describe: '', address: '', city_code: '' }
  const expected = Array.from({ length: 100 }, (_, i) => {
    const user = earlyUser(older, i)
    // Spreads the points over the whole map, within -180 to 180 and -90 to 90. For i = 10 the
    // longitude is 371.23457 % 360 - 180 = -168.76543 and the latitude 177.65431 - 90 = 87.65431.
    const exact = { longitude: ((i * 37.123457) % 360) - 180, latitude: ((i * 17.765431) % 180) - 90 }
    const blurred = placeShown(user, exact)
    // Some messages stood there already.
    const place = i % 5 ? exact : blurred
    // Every fifth row, 20 of the 100, goes in blurred. Blurring must leave these where they are,
    // since the expected place is the same either way.
    older
      .insert(map_messages)
      .values({ ...stored, ...place, user_id: user.id, createtime: 0 })
      .run()
    // The cell belongs to the blurred place; taken from the exact one it could differ.
    return { ...blurred, cell: cellOf(blurred) }
  })
  const { longitude, latitude, cell } = map_messages
  const found = openDatabase(file).select({ longitude, latitude, cell }).from(map_messages).all()
  expect(found).toEqual(expected)
})

it('calls people in notices as they are called now, where an earlier release tells who it was', () => {
  const file = join(folder, 'notices.db')
  const migrations = readMigrationFiles({ migrationsFolder: 'server/tables/migrations' })
  // Finds the first migration that mentions the column and stops right before it, so the number of
  // migrations may grow without harm to this test.
  const naming = migrations.findIndex(({ sql }) => sql.join().includes('`by_id`'))
  const older = openDatabase(file, migrations.slice(0, naming))
  const [mei, bo] = [1, 2].map((waste_id) => earlyUser(older, waste_id))
  // The first number in an event is the person who acted. The third notice has no event, so
  // nothing tells who that was.
  for (const [event, memo] of [
    [`follow:${bo!.id}:${mei!.id}`, '阿波关注了你'],
    [`like-map:${bo!.id}:7`, '阿波赞了你的地图信息'],
    [null, '阿波评论了你的作品'],
  ])
    older.run(sql`insert into notices (user_id, classify, memo, event, createtime)
      values (${mei!.id}, 1, ${memo}, ${event}, 0)`)
  const found = openDatabase(file).select({ by_id: notices.by_id, memo: notices.memo }).from(notices).all()
  // The name leaves the text only where by_id can stand in for it. Without an event the notice
  // keeps its old words, or nobody could tell whom it is about.
  expect(found).toEqual([
    { by_id: bo!.id, memo: '关注了你' },
    { by_id: bo!.id, memo: '赞了你的地图信息' },
    { by_id: null, memo: '阿波评论了你的作品' },
  ])
})

/** A database as it was while small tasks had a purse of their own. */
function openWithPurses(file: string) {
  const migrations = readMigrationFiles({ migrationsFolder: 'server/tables/migrations' })
  // Goes by the first migration that mentions this currency in quotes, and leaves it and all later
  // ones out.
  const ending = migrations.findIndex(({ sql }) => sql.join().includes("'reward_tasks'"))
  return openDatabase(file, migrations.slice(0, ending))
}

it('returns as star coins what lay in the purse that small tasks had', () => {
  const file = join(folder, 'purses.db')
  const older = openWithPurses(file)
  // The amounts serve as waste_id too, so they have to differ. Only the first person gets star
  // coins, as there is nothing to book for 0.
  const people = [500, 0].map((cents) => {
    const user = earlyUser(older, cents)
    if (cents) transact(older, (work) => book(work, { to: user, cents, reason: 'desk', memo: '' }))
    return user
  })
  // Each purse gets two entries, and the later one tells what is in it: 100, not 340 and not the
  // sum of both.
  for (const { id } of people)
    for (const after of [340, 100])
      older.run(sql`insert into ledger (user_id, currency, before, after, reason, memo, created_at)
        values (${id}, 'reward_tasks', 0, ${after}, 'reward_task', '', 0)`)
  // Another 240 of the first person are on hold, still in the currency of the old purse.
  older.run(
    sql`insert into holds values ('reward_task', '1', ${people[0]!.id}, null, 'reward_tasks', 240, '', 0)`,
  )

  const db = openDatabase(file)
  // 500 star coins and 100 from the purse make 600; the other person has just the 100. What is on
  // hold doesn't count yet.
  expect(people.map((user) => balanceOf(db, user))).toEqual([600, 100])
  transact(db, (work) => giveBack(work, { reason: 'reward_task', subject: 1 }, ''))
  // The hold must have changed its currency as well, so that giving it back adds to the star
  // coins: 600 + 240 = 840.
  expect(balanceOf(db, people[0]!)).toBe(840)
})

it('frees places in tasks that nobody could earn any more', () => {
  const file = join(folder, 'places.db')
  const older = openWithPurses(file)
  // The numbers are the closed_at of each user, so the third account is closed, and the position
  // becomes the waste_id.
  const [mei, bo, gone] = [0, 0, 1].map((closed_at, place) => earlyUser(older, place, closed_at))
  const written = { category_id: 1, category_memo: '', use_devices: 0, people_type: 0, task_direction: '' }
  const task = { ...written, task_code: '1', task_title: '', price: 100, settlement_time: 9, createtime: 0 }
  older
    .insert(tasks)
    .values({ ...task, user_id: mei!.id, task_number: 3, grant_number: 3, state: 1 })
    .run()
  // The three places differ in state, in the number of applications and in whether the account of
  // their user is still open.
  const places = [
    { user_id: bo!.id, state: -1, apply_number: 0 },
    { user_id: gone!.id, state: 0, apply_number: 3 },
    { user_id: bo!.id, state: 1, apply_number: 2 },
  ]
  for (const [i, place] of places.entries())
    older
      .insert(task_orders)
      .values({ ...place, order_sn: `${i}`, task_id: 1, sort_num: i + 1, taken_at: 0 })
      .run()
  // Two places come back, so task_number goes from 3 to 5, while grant_number stays as it was.
  expect(openDatabase(file).select().from(tasks).get()).toMatchObject({ task_number: 5, grant_number: 3 })
})

it('finds the last letters of conversations from before these were kept', () => {
  const file = join(folder, 'letters.db')
  const db = openDatabase(file)
  const newest = (db: Database) =>
    db
      .select()
      .from(members)
      .all()
      .map((member) => member.newest)
  transact(db, (work) => {
    const [mei, bo] = [createUser(work), createUser(work)]
    const talk = openConversation(work, mei, bo)
    storeLetter(work, mei, talk, { memo: '一' })
    storeLetter(work, bo, talk, { memo: '二', state: REFUSED })
  })
  // The refused second letter counts for Bo, who wrote it, but not for Mei, whose newest stays the
  // first.
  expect(newest(db)).toEqual([1, 2])
  // With 0 in both rows, the right numbers can only come from the letters themselves when the file
  // is opened again.
  db.update(members).set({ newest: 0 }).run()
  expect(newest(openDatabase(file))).toEqual([1, 2])
})

it('finds what refers to a row that goes by an index', () => {
  // Their rows stay for good. Whatever else is deleted would make SQLite look through all that may refer to it.
  const lasting =
    'users conversations games gifts mentor_orders red_packets red_packet_claims rating_tags rooms topics video_keywords'
  // Lists each column that refers to another table, unless it is an INTEGER primary key, which
  // SQLite finds rows by directly, or comes first in some index. A later place in an index is not
  // enough, because a search by that column alone could not use it. A new table that fails here
  // shows up by name, as table.column.
  const slow = openDatabase().all(sql`
    select child.name || '.' || reference."from" as refers, reference."table" as to_row
    from sqlite_schema as child, pragma_foreign_key_list(child.name) as reference
    where child.type = 'table' and ${notInArray(sql`reference."table"`, lasting.split(' '))}
      and reference."from" not in (
        select name from pragma_table_info(child.name) where pk = 1 and type = 'INTEGER'
        union all
        select first.name from pragma_index_list(child.name) as list, pragma_index_info(list.name) as first
          where first.seqno = 0
      )`)
  expect(slow).toEqual([])
})

it.each([
  ['a damaged file', (file: string) => writeFileSync(file, 'no database'.repeat(100)), 'damaged'],
  ['newer tables', (file: string) => migrate(file, Number.MAX_SAFE_INTEGER), 'newer'],
  ['tables of its own', (file: string) => migrate(file, 0), 'already exists'],
])('tells what is wrong with %s', (name, make, reason) => {
  const file = join(folder, name)
  // migrate expects its own openDatabase to fail, but the table it made and the record of its
  // migration stay in the file. With the largest time the file then seems newer than this server;
  // with 0 the real migrations run and meet a users table that is already there.
  make(file)
  const open = () => {
    try {
      openDatabase(file)
    } catch (error) {
      return whyUnusable(error)
    }
  }
  // If the file opened after all, open would return undefined and this would fail too.
  expect(open()).toContain(reason)
})

/** Leaves tables that this server can't use. */
const migrate = (file: string, folderMillis: number) =>
  expect(() =>
    openDatabase(file, [{ sql: ['create table users (id)'], bps: true, hash: '', folderMillis }]),
  ).toThrow('no such')

it('tells that the disk is full, and goes on once it is not', () => {
  const db = openDatabase(join(folder, 'full.db'))
  const pages = (most: number) => db.get(sql`PRAGMA max_page_count = ${sql.raw(`${most}`)}`)
  // The character takes three bytes, so the text needs about 3 MB, far more than free space in
  // existing pages could hold.
  const fill = () => transact(db, (work) => createUser(work, { bio: '满'.repeat(1e6) }))
  pages(1)
  expect(fill).toThrow('database or disk is full')
  pages(1e9)
  expect(fill).not.toThrow()
  // One user, not two: the attempt that failed left nothing behind.
  expect(db.select().from(users).all()).toHaveLength(1)
})

it('writes nothing more once a row finds the disk full, and logs which', () => {
  const db = openDatabase()
  db.run(sql`create table files (content)`)
  const { page_count } = db.get<{ page_count: number }>(sql`PRAGMA page_count`)
  // Leaves room for five more pages. That is enough for a row of one byte, but not for a million,
  // even with the largest pages of 65,536 bytes that SQLite knows.
  db.get(sql`PRAGMA max_page_count = ${sql.raw(`${page_count + 5}`)}`)
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const write = (_: Work, size: number) => void db.run(sql`insert into files values (zeroblob(${size}))`)
  // The third row would fit again, so it shows whether withEach really stops at the second.
  expect(() => transact(db, (work) => withEach(work, [1, 1e6, 1], write))).toThrow()
  // The first row had been written, but goes with the rest of the transaction.
  expect(db.all(sql`select * from files`)).toEqual([])
  expect(log.mock.calls.map(([, text]) => text)).toEqual([expect.stringContaining('insert into files')])
  log.mockRestore()
})

it('gathers all data in one file, which alone is a copy', () => {
  const [file, copy] = ['running.db', 'copy.db'].map((name) => join(folder, name)) as [string, string]
  const db = openDatabase(file)
  transact(db, (work) => createUser(work))
  // Has to come before the copy, which takes this one file alone: rows that SQLite still kept in a
  // file beside it would be missing. The database stays open meanwhile, as on a running server.
  gather(db)
  copyFileSync(file, copy)
  expect(openDatabase(copy).select().from(users).all()).toHaveLength(1)
})

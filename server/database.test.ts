import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { openDatabase, transact } from './database'
import { createUser } from './rules/accounts'
import { notices } from './tables/notices'
import { users } from './tables/users'

it('keeps what refers to a table that a migration makes anew', () => {
  const folder = mkdtempSync(join(tmpdir(), 'wenlo-database-'))
  const file = join(folder, 'wenlo.db')
  transact(openDatabase(file), (work) => createUser(work))

  const sql = [
    'create table new_users as select * from users',
    'drop table users',
    'alter table new_users rename to users',
  ]
  const db = openDatabase(file, [{ sql, bps: true, hash: '', folderMillis: Number.MAX_SAFE_INTEGER }])
  expect([db.select().from(users).all().length, db.select().from(notices).all().length]).toEqual([1, 1])
  rmSync(folder, { recursive: true })
})

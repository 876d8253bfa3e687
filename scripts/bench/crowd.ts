import { sql } from 'drizzle-orm'
import { OrderState } from '#contract/orderStates'
import { RoomGroup } from '#contract/roomRoles'
import { CallState } from '#contract/voiceCalls'
import { type Database, openDatabase } from '../../server/database'
import { seed } from '../../server/seed/seed'

/** How many rows each table gets that grows with the number of users. */
const ROWS = 100_000

/** What nobody has thousands of. */
const FEW = ['devices', 'sessions', 'game_cards', 'decisions', 'coupons']

/** What the server relies on beyond references. */
const promises = [
  // Orders and red packets whose money isn't held are over.
  `update mentor_orders set state = ${OrderState.completed} where order_code not in (select subject from holds)`,
  `update red_packets set expired = 1 where id not in (select subject from holds where reason = 'red_packet')`,
  // Whoever offers a service has made a deposit.
  `insert or ignore into holds (reason, subject, user_id, currency, left)
    select 'mentor_fee', card_id, user_id, 'account_money', 100
    from mentors join game_cards on game_cards.id = card_id`,
  // So is what tasks cost.
  `insert or ignore into holds (reason, subject, user_id, currency, left)
    select 'task', task_code, user_id, 'account_money', price * task_number from tasks`,
  `insert or ignore into holds (reason, subject, user_id, currency, left)
    select 'reward_task', id, user_id, 'reward_tasks', price * left from reward_tasks`,
  // A room has one owner.
  `delete from room_staff where group_id = ${RoomGroup.owner}
    and rowid not in (select min(room_staff.rowid) from room_staff join rooms using (room_num)
      where group_id = ${RoomGroup.owner} group by room_num)`,
  // Nobody is in a call that is paid by the minute: what it costs can't be spent.
  `delete from meters`,
  // Each call began with a letter.
  `insert or ignore into letters (session_code, initiate_id, accept_id, call_id, call_type, createtime)
    select id, caller_id, callee_id, id, ${CallState.invited}, begin_time from calls`,
]

interface Column {
  name: string
  type: string
  /** The table whose rows it names, if any. */
  owner: string | null
  /** No two rows have the same value. */
  single: number
}

/**
 * Opens a database with 100,000 users, posts, letters and so on: the sample rows over and over, spread over all users.
 * Each hundredth belongs to the first user, conversation or post, which makes these as busy as any will be. What a
 * table needs is asked of the database, so new ones fill by themselves.
 */
export function openGroup(file?: string) {
  const db = openDatabase(file)
  seed(db)
  const tables = db.all<{ name: string }>(
    sql`select name from sqlite_schema where type = 'table' and name not glob 'sqlite_*' and name not glob '__*'`,
  )
  const columns = new Map(tables.map(({ name }) => [name, columnsOf(db, name)]))
  const grows = (table: string) =>
    ['users', 'conversations'].includes(table) || columns.get(table)!.some(({ owner }) => owner)
  const sizes = new Map(tables.map(({ name }) => [name, grows(name) ? ROWS : sizeOf(db, name)]))

  db.run(sql`pragma foreign_keys = off`)
  db.transaction((tx) => {
    for (const [name, own] of columns) if (grows(name)) fill(tx, name, own, sizes)
    for (const promise of promises) tx.run(sql.raw(promise))
  })
  db.run(sql`pragma foreign_keys = on`)
  return db
}

const sizeOf = (db: Database, table: string) =>
  db.get<{ size: number }>(sql`select count(*) as size from ${sql.identifier(table)}`).size

const columnsOf = (db: Database, table: string) =>
  db.all<Column>(sql`
    select name, type,
      (select "table" from pragma_foreign_key_list(${table}) where "from" = name) as owner,
      name in (
        select max(part.name) from pragma_index_list(${table}) as list, pragma_index_info(list.name) as part
        where list."unique" group by list.name having count(*) = 1
      ) as single
    from pragma_table_info(${table})`)

function fill(db: Database, table: string, columns: Column[], sizes: Map<string, number>) {
  const name = sql.identifier(table)
  const size = sizeOf(db, table)
  const values = columns.map(({ name, type, owner, single }, place) => {
    const isNumber = type === 'INTEGER'
    // An id, which SQLite counts on by itself.
    if (name === 'id' || (name === 'session_code' && !owner)) return sql`null`
    if (owner && isNumber) {
      const any = sql`1 + n * ${7919 + 2 * place} % ${sizes.get(owner)}`
      const some = FEW.includes(table) ? any : sql`iif(n % 100 = ${place}, 1, ${any})`
      return size ? sql`iif(sample.${sql.identifier(name)} is null, null, ${some})` : some
    }
    if (single || (owner && !size)) return isNumber ? sql`10000000 + n` : sql`'copy' || n`
    return size ? sql`sample.${sql.identifier(name)}` : sql`${isNumber ? 1 : '[]'}`
  })
  db.run(sql`
    with recursive counted(n) as (select ${sql.raw(`${size + 1}`)} union all select n + 1 from counted where n < ${ROWS})
    insert or ignore into ${name}
    select ${sql.join(values, sql`, `)}
    from counted left join ${name} as sample on sample.rowid = 1 + n % ${size}
    where n <= ${ROWS}`)
}

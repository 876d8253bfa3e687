import {
  and,
  count,
  eq,
  gt,
  gte,
  lt,
  lte,
  type Placeholder,
  type SQL,
  sql,
  type SQLWrapper,
} from 'drizzle-orm'
import type { SQLiteColumn, SQLiteSelect, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { PagedData } from '#contract/call'
import type { Database } from './database'

interface Built<Row> {
  prepare(): { get(values: Record<string, unknown>): Row }
}

/**
 * Finds a row that nearly every call needs, or adds one to a table that grows all the time. To build a query takes
 * longer than to run it, so that is done once for each database; the values that are named come with each run.
 *
 *     const userOf = prepared(['mobile'], (db, { mobile }) => db.select().from(users).where(eq(users.mobile, mobile)))
 *     const user = userOf(db, { mobile: '13800000001' })
 */
export function prepared<Name extends string, Row>(
  names: Name[],
  build: (db: Database, values: Record<Name, Placeholder>) => Built<Row>,
) {
  const placeholders: Record<string, Placeholder> = Object.fromEntries(
    names.map((name) => [name, sql.placeholder(name)]),
  )
  const known = new WeakMap<Database, ReturnType<Built<Row>['prepare']>>()
  return (db: Database, values: Record<Name, string | number | null>) => {
    const query = known.get(db) ?? build(db, placeholders).prepare()
    known.set(db, query)
    return query.get(values)
  }
}

/** Counts rows at once; Drizzle's own `$count` would answer only after the transaction. */
export function countOf(db: Database, table: SQLiteTable, where?: SQL) {
  return db.select({ total: count() }).from(table).where(where).get()!.total
}

/** What calls of paged lists are sent, see `paging` of the contract. */
export interface Paging {
  page: number
  pagesize: number
}

export interface Query<Row> extends SQLWrapper {
  all(): Row[]
  $dynamic(): unknown
}

/** The rows of a page, however far down the list. */
export const readRows = <Row>(query: Query<Row>, { page, pagesize }: Paging, most = pagesize) =>
  (query.$dynamic() as SQLiteSelect)
    .limit(most)
    .offset((page - 1) * pagesize)
    .all() as Row[]

/** No list of what everybody adds to goes on for longer: all rows above a page are read for it, too. */
const FURTHEST = 5000
export const isBeyondLists = ({ page, pagesize }: Paging) => (page - 1) * pagesize >= FURTHEST

/** Only the rows of a page. `most` may ask for some of the next one, too. */
export const rowsOfPage = <Row>(query: Query<Row>, paging: Paging, most?: number) =>
  isBeyondLists(paging) ? [] : readRows(query, paging, most)

/**
 * One page of a query's rows: `pageOf(db, db.select()….orderBy(…), { page, pagesize })`.
 * Order by something unique in the end, or pages may repeat rows.
 */
export function pageOf<Row>(db: Database, query: Query<Row>, paging: Paging): PagedData<Row> {
  const { page, pagesize } = paging
  // An order of its own keeps SQLite from sorting all rows of the query only to count them.
  const { total } = db.get<{ total: number }>(sql`select count(*) as total from ${query} order by total`)
  return {
    total,
    per_page: pagesize,
    current_page: page,
    last_page: Math.max(1, Math.ceil(total / pagesize)),
    data: readRows(query, paging),
  }
}

/**
 * The same for a list that nothing counts, since that takes longer with each new row. While more rows follow, `total` is
 * one more than what came so far. With `readRows` it goes on to its end.
 */
export function uncountedPage<Row>(
  query: Query<Row>,
  paging: Paging,
  read = rowsOfPage<Row>,
): PagedData<Row> {
  const { page, pagesize } = paging
  const found = read(query, paging, pagesize + 1)
  const data = found.slice(0, pagesize)
  const more = found.length - data.length
  return {
    total: (page - 1) * pagesize + found.length,
    per_page: pagesize,
    current_page: page,
    last_page: page + more,
    data,
  }
}

/** What `pageOf` answers where there are no rows yet. */
export function emptyPage({ page, pagesize }: Paging): PagedData<never> {
  return { total: 0, per_page: pagesize, current_page: page, last_page: 1, data: [] }
}

/** Whether a column in a query has a value; always where none is asked for. */
export const matches = (column: SQLiteColumn, value?: string | number) =>
  value === undefined ? undefined : eq(column, value)

/** Whether a text in a query begins with a part. Small and capital letters differ. An index on the text helps. */
export const beginsWith = (column: SQLWrapper, part: SQLWrapper | string) =>
  and(gte(column, part), lt(column, sql`${part} || char(0x10ffff)`))

export const idsOf = (rows: { id: number }[]) => rows.map(({ id }) => id)

/** The next ids behind a place in the order of `id`, which goes around at the end. */
export function idsFrom(db: Database, place: number, most: number, id: SQLiteColumn, where: SQL) {
  const part = (side: SQL) =>
    db
      .select({ id: sql<number>`${id}` })
      .from(id.table)
      .where(and(where, side))
      .orderBy(id)
      .limit(most)
      .all()
  return idsOf([...part(gt(id, place)), ...part(lte(id, place))]).slice(0, most)
}

import { count, type SQL, sql } from 'drizzle-orm'
import type { SQLiteSelect, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { PagedData } from '#contract/call'
import type { Database } from './database'

/** Counts rows at once; Drizzle's own `$count` would answer only after the transaction. */
export function countOf(db: Database, table: SQLiteTable, where?: SQL) {
  return db.select({ total: count() }).from(table).where(where).get()!.total
}

type RowOf<Query extends SQLiteSelect> = ReturnType<Query['all']> extends (infer Row)[] ? Row : never

/**
 * One page of a query's rows: `pageOf(db, db.select()….orderBy(…).$dynamic(), { page, pagesize })`.
 * Order by something unique in the end, or pages may repeat rows.
 */
export function pageOf<Query extends SQLiteSelect>(
  db: Database,
  query: Query,
  { page, pagesize }: { page: number; pagesize: number },
): PagedData<RowOf<Query>> {
  const { total } = db.get<{ total: number }>(sql`select count(*) as total from ${query}`)
  return {
    total,
    per_page: pagesize,
    current_page: page,
    last_page: Math.max(1, Math.ceil(total / pagesize)),
    data: query
      .limit(pagesize)
      .offset((page - 1) * pagesize)
      .all() as RowOf<Query>[],
  }
}

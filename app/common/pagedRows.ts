import { keepRowFocused } from '@/kit/focus'
import { type Ref, shallowRef } from 'vue'
import { untilReached } from './untilAnswered'

interface RowsPage<Row> {
  total: number
  data: Row[]
}

/** A list that was scrolled further than this many pages begins anew with them. */
const REFRESHED = 10

/**
 * Rows of a paged list, fetched one page at a time and held once each. `load` answers nothing when a page
 * can't be had; it has told why. Some calls want the `total` of the last answer back: 0 at first. An answer that
 * a newer question has overtaken is dropped.
 */
export function usePagedRows<Row>(
  load: (page: number, total: number) => Promise<RowsPage<Row> | undefined>,
  idOf: (row: Row) => unknown,
) {
  const rows = shallowRef<Row[]>([])
  keepRowFocused(rows)
  const total = shallowRef(0)
  const loading = shallowRef(false)
  /** All rows are here. */
  const complete = shallowRef(false)
  /** What was asked for last could not be had. Without a network the list goes on asking by itself. */
  const failed = shallowRef(false)
  let held = 0
  let round = 0
  /** The first and the last of the pages that were asked for last. */
  let wanted: [first: number, last: number] = [1, 1]

  /** Puts pages behind the rows that are here; the first page begins the list anew. */
  const fetchPages = untilReached(async (first: number, last: number) => {
    const asked = round
    let found = false
    loading.value = true
    try {
      const numbers = Array.from({ length: last - first + 1 }, (_, place) => first + place)
      const answers = await Promise.all(numbers.map((page) => load(page, total.value)))
      if (asked !== round) return
      const pages = answers.filter((answer) => answer !== undefined)
      const newest = pages.at(-1)
      if (!newest || pages.length < answers.length) return

      const all = new Map(first === 1 ? [] : rows.value.map((row) => [idOf(row), row]))
      for (const row of pages.flatMap(({ data }) => data)) if (!all.has(idOf(row))) all.set(idOf(row), row)
      rows.value = [...all.values()]
      total.value = newest.total
      complete.value = !newest.data.length || all.size >= newest.total
      held = last
      found = true
    } finally {
      if (asked === round) {
        loading.value = false
        failed.value = !found
      }
    }
  })

  async function ask(first: number, last = first) {
    wanted = [first, last]
    failed.value = false
    await fetchPages(first, last)
  }

  /** Starts over with the first page; the old rows stay until it is here. */
  async function renew() {
    round++
    complete.value = false
    await ask(1)
  }

  return {
    idOf,
    rows,
    total,
    loading,
    complete,
    failed,
    /** Fetches the next page, or the one that failed, unless it is on its way or there is none. */
    async more() {
      if (complete.value) return
      const [first, last] = failed.value ? wanted : [held + 1]
      // The user has asked, so they see that it is being tried.
      failed.value = false
      if (!loading.value) await ask(first, last)
    },
    renew,
    /** Starts over with the first page, and without the old rows. */
    async restart() {
      held = 0
      rows.value = []
      total.value = 0
      await renew()
    },
    /** Fetches anew what is here already; the old rows stay until then. */
    async refresh() {
      round++
      await ask(1, Math.min(Math.max(held, 1), REFRESHED))
    },
  }
}

export type PagedRows<Row> = ReturnType<typeof usePagedRows<Row>>
/** A list of any rows, of which a page may leave out some. */
export type AnyPagedRows = Omit<PagedRows<unknown>, 'rows' | 'idOf'> & { rows: Readonly<Ref<unknown[]>> }

export interface ListTexts {
  /** Stands below the last row. */
  end?: string
  /** Stands below the rows while there are more, which then load once the user gets there. */
  more?: string
  /** Stands in the place of rows. */
  empty?: string
  /** Stands beside the sign that further rows are on their way. */
  waiting?: string
}

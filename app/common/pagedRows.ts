import { shallowRef } from 'vue'

interface RowsPage<Row> {
  total: number
  data: Row[]
}

/**
 * Rows of a paged list, fetched one page at a time and held once each. `load` answers nothing when a page
 * can't be had; it has told why. An answer that `restart` has overtaken is dropped.
 */
export function usePagedRows<Row>(
  load: (page: number) => Promise<RowsPage<Row> | undefined>,
  idOf: (row: Row) => unknown,
) {
  const rows = shallowRef<Row[]>([])
  const total = shallowRef(0)
  const loading = shallowRef(false)
  /** All rows are here. */
  const complete = shallowRef(false)
  let held = 0
  let round = 0

  async function fetchNext() {
    const asked = round
    loading.value = true
    try {
      const answer = await load(held + 1)
      if (asked !== round || !answer) return
      const known = new Set(rows.value.map(idOf))
      rows.value = [...rows.value, ...answer.data.filter((row) => !known.has(idOf(row)))]
      total.value = answer.total
      complete.value = !answer.data.length || rows.value.length >= answer.total
      held++
    } finally {
      if (asked === round) loading.value = false
    }
  }

  return {
    rows,
    total,
    loading,
    complete,
    /** Fetches the next page, unless it is on its way or there is none. */
    async more() {
      if (!loading.value && !complete.value) await fetchNext()
    },
    /** Starts over with the first page. */
    async restart() {
      round++
      held = 0
      rows.value = []
      total.value = 0
      complete.value = false
      await fetchNext()
    },
  }
}

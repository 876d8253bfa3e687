import type { Goods } from './Goods.vue'

// What a list of goods is made of. Each list is a record of these, in `lists/`.

/**
 * What a list is narrowed to, beside its page: the code of the chosen tab and the chosen category, empty without one.
 */
export interface Asked {
  page: number
  code: number | string
  category: number | ''
}

export interface SortTab<Row> {
  label: string
  /** What is sent: one code, or two that further taps change between. An arrow then shows which one is in force. */
  codes: [number | string] | [up: number, down: number]
  /** The phone puts each page in this order by itself. */
  by?: (row: Row) => number
  /** The largest comes first, and last by the second arrow. Without this it is the other way round. */
  falling?: true
}

/** A row of the drawer. Without an id it is a heading. */
export interface Category {
  id?: number
  name: string
  picture?: string
}

/** How the records of a shop are drawn. */
export interface GoodsRecord<Row> {
  idOf: (row: Row) => number | string
  show: (row: Row) => Goods
  /** The address of its page. */
  open: (row: Row) => string
}

export interface GoodsListOf<Row> extends GoodsRecord<Row> {
  title?: string
  /** A picture above the goods. */
  banner?: string
  load: (asked: Asked) => Promise<Row[] | undefined>
  tabs?: SortTab<Row>[]
  /** A tap on the chosen tab does nothing, unless it has arrows. Other lists load anew. */
  calm?: true
  /** Sent until a tab is tapped, where that is not the code of the first one. */
  firstCode?: number | string
  /** What stands in the place of the tabs. */
  headline?: () => string
  /** What the list can be narrowed to. */
  categories?: () => Promise<Category[] | undefined>
  /** The icon of the categories stands there, though there are none to choose from. */
  bareIcon?: true
  /** The category that the list begins with. */
  category?: number
  /** Why no category can be chosen now, by the code of the tab. */
  refuses?: (code: number | string) => string | undefined
  /** The list ends with the page that brings it beyond so many rows. */
  most: number
}

/** Whether the smallest comes first. */
export const isRising = (tab: { falling?: true } | undefined, isDown: boolean) => !tab?.falling !== isDown

/** Sorts a page as its tab says. Rows that are alike keep their order. */
export function sorted<Row>(rows: Row[], tab: SortTab<Row> | undefined, isDown: boolean) {
  const by = tab?.by
  if (!by) return rows
  const sign = isRising(tab, isDown) ? 1 : -1
  return rows.toSorted((one, other) => sign * (by(one) - by(other)))
}

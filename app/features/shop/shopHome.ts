import { visit } from '@/common/navigation'
import type { Goods } from './Goods.vue'
import type { Platform } from './platforms'

// What the home of a catalogue is made of. Each home is a record of these, in `homes/`.

/** A page to open. Its query is encoded on the way. */
export interface Way {
  to: string
  query: Record<string, string | number>
}
export const go = ({ to, query }: Way) => visit(to, { query })

export interface Slide {
  picture: string
  /** What the picture says. */
  title: string
  /** The colour behind the title bar while the slide is in view. */
  background?: string
  open?: () => unknown
}

export interface Chip {
  name: string
  way: Way
}

export interface Entry {
  title: string
  /** A path below the root of the shop pages' pictures. */
  icon: string
  way: Way
}

export interface HomeGoods {
  id: number | string
  goods: Goods
  way: Way
  /** To goods that are like this one. */
  similar?: () => Way
}

type Load<Row> = (page: number) => Promise<Row[] | undefined>

export interface ShopHome {
  platform: Platform
  /** The first chip stands for the whole catalogue. */
  name: string
  search: string
  entries: Entry[]
  /** Goods begin with one of so many pages, so that each visit offers others. */
  pages: number
  slides: () => Slide[] | Promise<Slide[] | undefined>
  chips: () => Promise<Chip[] | undefined>
  /** Slides and chips are fetched once, not each time the page shows. */
  steady?: true
  goods: Load<HomeGoods>
  flashSale: Load<HomeGoods>
  hotSale: Load<HomeGoods>
}

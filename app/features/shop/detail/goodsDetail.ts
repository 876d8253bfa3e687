import { dateFormat } from '@/common/texts'
import type { ShopApp } from '@/kit/device'
import type { Component } from 'vue'
import type { Footprint } from '../footprints'

// What the page of a goods is made of. Each service is a record of these: `pinduoduo.ts`, `taobao.ts` and `jd.ts`.

/** "券后价" over "79.00元", and below it how long that is valid. */
interface Figure {
  label: string
  value: string
  note?: string
}

/** Something else to know: a text, or a few short ones. */
interface Remark {
  icon?: Component
  label?: string
  text?: string
  tags?: string[]
}

/** A goods as its page shows it. */
export interface ShownGoods {
  title: string
  pictures: string[]
  video?: string
  /** The video is the first of the pictures, and not offered by a button. */
  filmFirst?: true
  /** Missing where the shop tells none. Yuan; `ratio` is the part of the former price that is left. */
  price?: { now: number | string; former: number | string; ratio: number }
  /** "销量: 1.2万+" */
  sales: string
  /** What the row that offers a coupon says; empty without one. */
  coupon?: string
  figures: Figure[]
  shop: { name: string; logo?: string; facts: string[] }
  remarks: Remark[]
  /** Pictures that tell more, one below the other. */
  details?: string[]
}

/** The way to a goods that earns its owner the rebate. */
export interface GoodsLink {
  /** What the app of the shop opens. */
  launch: string
  /** What the browser opens where the app is missing. */
  browser?: string
  /** What is shared. */
  web: string
  /** Tells the shop server that the user has gone to buy. */
  leave: () => Promise<unknown>
}

export interface GoodsDetailOf<Goods> {
  /** Answers nothing once the user knows why. */
  load: () => Promise<Goods | undefined>
  link: (goods: Goods) => Promise<GoodsLink | undefined>
  /** `ratio` is the part of the commission that the user gets. */
  show: (goods: Goods, ratio: number) => ShownGoods
  footprint: (goods: Goods) => Footprint
  /** The text of the title bar, where the route has none. */
  title?: (goods: Goods) => string
  /** What the QR code of the goods says. */
  code: (goods: Goods) => string
  app: ShopApp
  /** Said where the app is missing. */
  missing: string
  /** The route of the home that the goods belongs to. */
  home: string
  buyText?: string
  shareText: string
}

/** The days of a coupon: "07.03-07.10 有效" */
export const valid = (start: number, end: number) => `${dateFormat(start)}-${dateFormat(end)} 有效`

/** The page of the goods that a scanned text leads to. */
export const goodsPageIn = (text: string) =>
  /\/pages\/(product\/product|tb\/tb_detail|jtt\/jt_(search_)?detail)\?.+/.exec(text)?.[0]

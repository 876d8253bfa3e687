import type { JdUnionGoods, JttGoods } from '#contract/shop/jd'
import type { PddGoods } from '#contract/shop/pinduoduo'
import type { TbGoods } from '#contract/shop/taobao'
import { readList, writeStored } from '@/kit/storage'

// The goods that the user has looked at last, of all shops, as their shops describe them.

interface Visited<Platform> {
  platform: Platform
  /** Ticked on the page of footprints. */
  checked: boolean
}
export type Footprint =
  | (PddGoods & Visited<'pdd'>)
  | (TbGoods & Visited<'tb'>)
  | (JttGoods & Visited<'jtt'>)
  | (JdUnionGoods & Visited<'jtt'>)

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The newest first. */
    goodsRecords: Footprint[]
  }
}

const MOST = 20

/** By what a goods is known again. The two records of one JD goods are two footprints. */
export function keyOf(goods: Footprint) {
  if (goods.platform === 'pdd') return `goods_sign ${goods.goods_sign}`
  if (goods.platform === 'tb') return `id ${goods.id}`
  return 'skuId' in goods ? `skuId ${goods.skuId}` : `goods_id ${goods.goods_id}`
}

/** Nothing where something else is stored in their place. */
export const readFootprints = () => readList('goodsRecords')

export const writeFootprints = (footprints: Footprint[]) => writeStored('goodsRecords', footprints)

/** Puts a goods in front, once. */
export function addFootprint(goods: Footprint) {
  const others = readFootprints()?.filter((one) => keyOf(one) !== keyOf(goods))
  if (others) writeFootprints([goods, ...others].slice(0, MOST))
}

import { $shop } from '@/common/http'
import type { openPage } from '@/kit/pages'
import type { Footprint } from '../footprints'

// The pages that draw a goods as a poster. All are told its QR code; some the goods itself, the others its number.

/** What opens the poster of a goods. */
export function posterOf(goods: Footprint, code: string): Parameters<typeof openPage> {
  if (goods.platform !== 'jtt')
    return ['/pages/product/sharefriend', { query: { param: JSON.stringify(goods), code } }]
  return 'skuId' in goods
    ? ['/pages/jtt/jt_search_sharefriend', { query: { goodsId: goods.skuId, code } }]
    : ['/pages/jtt/jt_sharefriend', { query: { goodsId: goods.goods_id, code } }]
}

/** Answers nothing where there is no such goods. */
export type LoadGoods = () => Promise<Footprint | undefined>

type Query = { param?: string; goodsId?: string }

export const sharefriend =
  ({ param }: Query): LoadGoods =>
  async () => {
    try {
      return JSON.parse(param ?? '') as Footprint
    } catch {
      return undefined
    }
  }

export const jt_sharefriend =
  ({ goodsId: keyword = '' }: Query): LoadGoods =>
  async () => {
    const { code, data } = await $shop('jtt/jttgoodslist', 'post', { keyword })
    return code === 1 && data[0] ? { ...data[0], platform: 'jtt', checked: true } : undefined
  }

export const jt_search_sharefriend =
  ({ goodsId: keyword = '' }: Query): LoadGoods =>
  async () => {
    const { code, data } = await $shop('jtt/jttsearch', 'post', { keyword, pageSize: '1' })
    return code === 1 && data[0] ? { ...data[0], platform: 'jtt', checked: true } : undefined
  }

/*
 * Describes the detail page of an older JD goods by borrowing the settings of `jt_search_detail`
 * and replacing how goods are loaded and shown. `load` reshapes the prices for the borrowed
 * `show`, whose result is then overlaid with what the address brought along.
 */
import type { JdUnionGoods, OldJdGoods } from '#contract/shop/jd'
import { $shop } from '@/common/http'
import { oldJdData } from '../oldJd'
import type { GoodsDetailOf } from './goodsDetail'
import { jt_search_detail } from './jd'

type Query = Partial<Record<'skuid' | 'price' | 'couponprice' | 'count' | 'shopname', string>>
type Goods = JdUnionGoods & Pick<OldJdGoods, 'detailImages' | 'video_urls'>

/**
 * `show` is taken out of the settings because the `show` below calls it and builds on its result.
 */
const { show, ...settings } = jt_search_detail({})

/** A goods of the older JD service. What its list knows of the goods comes with the address. */
export const jd_detail = ({ skuid = '0', ...known }: Query): GoodsDetailOf<Goods> => ({
  ...settings,
  async load() {
    // When there is no data, the empty array leaves `goods` undefined, and `load` resolves with
    // nothing.
    const [goods] = (await oldJdData($shop('dravin/detail', 'post', { skuid: Number(skuid) }))) ?? []
    if (!goods) return
    const { lowestCouponPrice, lowestPrice } = goods.priceInfo
    const priceInfo = { lowestCouponPrice, lowestprice: lowestPrice, goods_price: lowestPrice }
    return { ...goods, priceInfo }
  },
  show(goods, ratio) {
    const shown = show(goods, ratio)
    // The defaults step in just for values absent from the address. Those present are strings,
    // hence `Number` for the ratio: 80 now and 100 before give 0.8.
    const { couponprice: now = shown.price!.now, price: former = shown.price!.former } = known
    return {
      ...shown,
      video: goods.video_urls?.[0],
      price: { now, former, ratio: Number(now) / Number(former) },
      sales: `销量: ${known.count ?? goods.inOrderCount30Days}`,
      shop: { ...shown.shop, name: known.shopname ?? shown.shop.name },
      details: goods.detailImages?.split(','),
    }
  },
  buyText: '省钱购买',
  shareText: '分享好友',
})

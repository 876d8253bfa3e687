import type { JdUnionGoods, OldJdGoods } from '#contract/shop/jd'
import { $shop } from '@/common/http'
import { oldJdData } from '../oldJd'
import type { GoodsDetailOf } from './goodsDetail'
import { jt_search_detail } from './jd'

type Query = Partial<Record<'skuid' | 'price' | 'couponprice' | 'count' | 'shopname', string>>
type Goods = JdUnionGoods & Pick<OldJdGoods, 'detailImages' | 'video_urls'>

/** A goods of the older JD service. What its list knows of the goods comes with the address. */
export const jd_detail = ({ skuid = '0', ...known }: Query): GoodsDetailOf<Goods> => ({
  ...jt_search_detail({}),
  async load() {
    const [goods] = (await oldJdData($shop('dravin/detail', 'post', { skuid: Number(skuid) }))) ?? []
    if (!goods) return
    const { lowestCouponPrice, lowestPrice } = goods.priceInfo
    const priceInfo = { lowestCouponPrice, lowestprice: lowestPrice, goods_price: lowestPrice }
    return { ...goods, priceInfo }
  },
  show({ priceInfo, categoryInfo: path, ...goods }) {
    const { couponprice: now = priceInfo!.lowestCouponPrice, price: former = priceInfo!.goods_price } = known
    return {
      title: goods.skuName,
      pictures: goods.imageInfo.imageList.map(({ url }) => url),
      video: goods.video_urls?.[0],
      filmFirst: true,
      price: { now, former, ratio: Number(now) / Number(former) },
      sales: `销量: ${known.count ?? goods.inOrderCount30Days}`,
      figures: [],
      shop: {
        name: known.shopname ?? goods.shopInfo?.shopName ?? '',
        facts: path ? [`${path.cid1Name}>${path.cid2Name}>${path.cid3Name}`] : [],
      },
      remarks: [],
      details: goods.detailImages?.split(','),
    }
  },
  buyText: '省钱购买',
  shareText: '分享好友',
})

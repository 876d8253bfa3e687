import type { JdFlags, JdUnionGoods, JttGoods } from '#contract/shop/jd'
import { commissionOf } from '#contract/shop/rebateRules'
import { addressOf } from '../media/addresses'
import { type Goods, itemPage } from './goods'
import { couponTimes, picturesFor, type Reader } from './reader'

/** What the tags of a goods say. */
export function flagsOf({ draw, sales }: Goods): JdFlags {
  const mark = (flag: string) => Number(!draw(flag, 4))
  return {
    is_flagship_store: mark('flagship'),
    is_good_shop: mark('good shop'),
    is_jd_market: mark('market'),
    is_import: mark('import'),
    is_bug_goods: mark('bug'),
    is_remote_post: mark('remote'),
    isHot: Number(sales > 30_000),
  }
}

/** What both records have under the same names. */
const common = (reader: Reader, goods: Goods) => ({
  ...flagsOf(goods),
  brandName: goods.brand,
  inOrderCount30Days: goods.sales,
  comments: goods.sales * 3,
  goodCommentsShare: 90 + goods.draw('reviews', 10),
  discount_price: goods.coupon / 100,
  ...(goods.coupon && { discount_link: itemPage(goods, 'jtt', reader.origin) }),
})

export function jttGoods(reader: Reader, goods: Goods): JttGoods {
  const { draw, coupon } = goods
  const pictures = picturesFor(reader, goods)
  const { start, end } = couponTimes(reader, goods)
  const score = (what: string) => (90 + draw(what, 10)) / 10
  return {
    ...common(reader, goods),
    goods_id: goods.sku,
    goods_name: goods.title,
    short_name: goods.shortTitle,
    goods_img: pictures[0]!,
    imageUrl: pictures[0]!,
    imageList: JSON.stringify(pictures.map((url) => ({ url }))),
    jd_videoList: goods.video ? [addressOf(goods.video, reader.origin)] : [],
    final_price: goods.finalPrice / 100,
    goods_price: goods.listPrice / 100,
    secKillPrice: goods.finalPrice / 100,
    discount_count: goods.coupons - goods.couponsTaken,
    get_start_time: coupon && start,
    get_end_time: coupon && end,
    commissionShare: goods.commissionRate / 10,
    cid3: goods.subcategory,
    shop_id: 1000 + draw('shop', 9000),
    shop_name: goods.mall,
    score: JSON.stringify({
      scoreRankRateGrade: 3 + draw('stars', 3),
      userEvaluateScore: score('goods'),
      logisticsLvyueScore: score('delivery'),
      afterServiceScore: score('service'),
    }),
  }
}

export function jdUnionGoods(reader: Reader, goods: Goods): JdUnionGoods {
  const { coupon, finalPrice, price, commissionRate } = goods
  const { start, end } = couponTimes(reader, goods)
  const best = { isBest: 1, discount_price: coupon / 100, useStartTime: start, useEndTime: end }
  return {
    ...common(reader, goods),
    skuId: goods.sku,
    skuName: goods.title,
    priceInfo: {
      lowestCouponPrice: coupon && finalPrice / 100,
      lowestprice: price / 100,
      goods_price: goods.listPrice / 100,
    },
    commissionInfo: { couponCommission: commissionOf(finalPrice, commissionRate) / 100 },
    couponInfo: { couponList: coupon ? [best] : [] },
    imageInfo: { imageList: picturesFor(reader, goods).map((url) => ({ url })) },
    shopInfo: { shopName: goods.mall },
    categoryInfo: {
      cid1Name: goods.categoryName,
      cid2Name: goods.subcategoryName,
      cid3Name: goods.shortTitle.slice(goods.brand.length),
    },
    goods_link: itemPage(goods, 'jtt', reader.origin),
    commissionshare: commissionRate / 10,
  }
}

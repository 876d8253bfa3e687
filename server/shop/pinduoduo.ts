import type { PddGoods } from '#contract/shop/pinduoduo'
import { addressOf } from '../media/addresses'
import type { Goods } from './goods'
import { couponTimes, picturesFor, type Reader } from './reader'

const salesTip = (sales: number) => (sales < 10_000 ? String(sales) : `${Math.floor(sales / 1000) / 10}万+`)

const tags = ['退货包运费', '全场包邮', '7天无理由退货', '48小时发货', '坏单包赔', '假一赔十']
const scores = ['高', '高', '中', '高', '低']

export function pddGoods(reader: Reader, goods: Goods): PddGoods {
  const { draw, coupon, coupons } = goods
  const pictures = picturesFor(reader, goods)
  const { start, end } = couponTimes(reader, goods)
  const hasMallCoupon = !draw('mall coupon', 3)
  const promised = tags.filter((tag) => draw(tag, 2))
  return {
    goods_sign: goods.sign,
    search_id: '',
    goods_name: goods.title,
    goods_thumbnail_url: pictures[0]!,
    goods_image_url: pictures[0]!,
    goods_gallery_urls: pictures,
    video_urls: goods.video ? [addressOf(goods.video, reader.origin)] : [],
    min_group_price: goods.price,
    min_normal_price: goods.listPrice,
    has_coupon: coupon > 0,
    coupon_discount: coupon,
    coupon_remain_quantity: coupons - goods.couponsTaken,
    coupon_start_time: coupon && start,
    coupon_end_time: coupon && end,
    promotion_rate: goods.commissionRate,
    sales_tip: salesTip(goods.sales),
    mall_name: goods.mall,
    mall_img_url: pictures.at(-1)!,
    desc_txt: scores[draw('description', scores.length)]!,
    serv_txt: scores[draw('service', scores.length)]!,
    lgst_txt: scores[draw('delivery', scores.length)]!,
    has_mall_coupon: hasMallCoupon,
    mall_coupon_total_quantity: hasMallCoupon ? 500 * (1 + draw('mall coupons', 9)) : 0,
    mall_coupon_min_order_amount: hasMallCoupon ? 100 : 0,
    mall_coupon_max_discount_amount: hasMallCoupon ? 500 : 0,
    mall_coupon_start_time: hasMallCoupon ? start : 0,
    mall_coupon_end_time: hasMallCoupon ? end : 0,
    ...(promised.length && { unified_tags: promised }),
    category_name: goods.categoryName,
  }
}

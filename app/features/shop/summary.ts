/*
 * Turns a remembered goods of any shop into one common shape. `platform` tells the first two kinds
 * apart; what remains has two shapes, told apart by whether there is a `skuId`. Prices leave here
 * in yuan, and `page` leads back to the goods in its own shop.
 */
import { unionPrice } from '#contract/shop/jd'
import type { Footprint } from './footprints'

/** A goods in the same words, whichever shop it comes from. */
export interface Summary {
  title: string
  picture: string
  category?: string
  mall?: string
  /** Yuan; missing where the shop tells none. `final` is what is left to pay with the coupon. */
  price?: { now: number; former: number; final: number }
  /** The address of its page. */
  page: string
}

export function summaryOf(goods: Footprint): Summary {
  if (goods.platform === 'tb') {
    const { actualPrice: final, originalPrice: former } = goods
    return {
      title: goods.title,
      picture: goods.mainPic,
      mall: goods.shopName,
      price: { now: final, former, final },
      page: `/pages/tb/tb_detail?id=${goods.id}`,
    }
  }
  if (goods.platform === 'pdd') {
    // Prices and coupon come in hundredths. With a group price of 2990 and a coupon of 500, `now`
    // is 29.9 and `final` is (2990 - 500) / 100 = 24.9.
    const { min_group_price, min_normal_price, coupon_discount, goods_sign } = goods
    return {
      title: goods.goods_name,
      picture: goods.goods_thumbnail_url,
      category: goods.category_name,
      mall: goods.mall_name,
      price: {
        now: min_group_price / 100,
        former: min_normal_price / 100,
        final: (min_group_price - coupon_discount) / 100,
      },
      page: `/pages/product/product?goods_sign=${encodeURIComponent(goods_sign)}`,
    }
  }
  if ('skuId' in goods) {
    const { priceInfo, imageInfo, categoryInfo, shopInfo } = goods
    // Undefined without `priceInfo`, and then the whole price is left out below. That check is
    // also what makes the `priceInfo!` there hold.
    const final = priceInfo && unionPrice(priceInfo)
    return {
      title: goods.skuName,
      picture: imageInfo.imageList[0]?.url ?? '',
      category: categoryInfo?.cid3Name,
      mall: shopInfo?.shopName,
      price: final === undefined ? undefined : { now: final, former: priceInfo!.goods_price, final },
      page: `/pages/jtt/jt_search_detail?skuIds=${goods.skuId}`,
    }
  }
  const { final_price: final, goods_price: former } = goods
  return {
    title: goods.goods_name,
    picture: goods.goods_img,
    mall: goods.shop_name,
    price: { now: final, former, final },
    page: `/pages/jtt/jt_detail?skuIds=${goods.goods_id}`,
  }
}

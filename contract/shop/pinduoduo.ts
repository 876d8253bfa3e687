import { z } from 'zod'
import { call } from '../call'
import { amount, listOf, nested, text, whole } from '../fields'
import type { JsonText } from '../jsonText'
import { choice, page, rows, yes } from './fields'

/** A goods as Pinduoduo describes it. Money is whole fen, times are Unix seconds. */
export interface PddGoods {
  /** The key of the goods. */
  goods_sign: string
  search_id: string
  goods_name: string
  goods_thumbnail_url: string
  goods_image_url: string
  goods_gallery_urls: string[]
  video_urls: string[]
  /** Before the coupon: in a group, and for a single buyer. */
  min_group_price: number
  min_normal_price: number
  has_coupon: boolean
  coupon_discount: number
  coupon_remain_quantity: number
  coupon_start_time: number
  coupon_end_time: number
  /** The commission, per mille of the price. */
  promotion_rate: number
  /** "1.2万+" */
  sales_tip: string
  mall_name: string
  mall_img_url: string
  /** Scores: "高". */
  desc_txt: string
  serv_txt: string
  lgst_txt: string
  has_mall_coupon: boolean
  mall_coupon_total_quantity: number
  mall_coupon_min_order_amount: number
  mall_coupon_max_discount_amount: number
  mall_coupon_start_time: number
  mall_coupon_end_time: number
  /** Missing where the shop promises nothing. */
  unified_tags?: string[]
  category_name: string
}

interface PddOption {
  opt_id: number
  opt_name: string
  parent_opt_id: number
}

interface PddCategory {
  cat_id: number
  cat_name: string
  parent_cat_id: number
}

/** The way to a goods that earns its owner the rebate. */
interface PddLink {
  /** Opens Pinduoduo's app. */
  schema_url: string
  /** The same goods on the web. */
  url: string
  mobile_url: string
  we_app_info: { page_path: string }
}

export const pinduoduoCalls = {
  /** Recommended goods; with a `goods_sign_list`, those that are like them. */
  'vendor/index': call<{ goods_basic_detail_response: { list: PddGoods[]; list_id: string } }>()({
    channel_type: text.optional(),
    limit: rows,
    offset: whole.pipe(z.int().min(0)).default(0),
    goods_sign_list: listOf(text, 20).default([]),
    /** As the last answer gave it. */
    list_id: text.or(whole).optional(),
  }),
  /** What the goods lists can be narrowed to: 0 asks for the first level. */
  'vendor/opt': call<{ goods_opt_get_response: { goods_opt_list: PddOption[] } }>()({
    parent_opt_id: choice,
  }),
  /** Goods of a category, an option or any of the activities. Without a `page` all of them, up to 100. */
  'vendor/mixin': call<PddGoods[]>()({
    page: page.unwrap().optional(),
    page_size: rows,
    opt_id: choice,
    cat_id: choice,
    activity_tags: listOf(whole, 10).default([]),
    with_coupon: yes,
  }),
  'vendor/getCats': call<JsonText<{ goods_cats_get_response: { goods_cats_list: PddCategory[] } }>>()({
    /** 0 asks for the first level. */
    pid: choice,
  }),
  'vendor/search': call<PddGoods[]>()({ keyword: text, page_size: rows }),
  'vendor/details': call<{ goods_detail_response: { goods_details: PddGoods[] } }>()({
    goods_sign: text,
    search_id: text.optional(),
  }),
  'vendor/generate': call<{
    goods_promotion_url_generate_response: { goods_promotion_url_list: PddLink[] }
  }>()({
    goods_sign_list: listOf(text, 20),
    custom_parameters: nested(
      z.object({
        /** The user's own number. */
        uid: whole,
        time: whole,
        platform: text,
        openid: text,
        page_sign: text,
      }),
    ),
  }),
  /** The user has gone to buy a goods. */
  'vendor/vendor/leave': call<null>()({
    goods_sign: text,
    url: text,
    promotion_rate: amount,
    commission: amount,
    min_group_price: amount,
    min_normal_price: amount,
    coupon_discount: amount,
    promotion_rate_real: amount,
  }),
  /** Orders of the demonstration pages: there are none. */
  'vendor/getOrder': call<{ order_list_get_response: { order_list: never[] } }>()({
    start_update_time: whole,
    end_update_time: whole,
  }),
}

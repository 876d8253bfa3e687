import { call } from '../call'
import { amount, text, whole } from '../fields'
import type { JsonText } from '../jsonText'
import { choice, page, rows } from './fields'

// JD's goods come in two records, and each goods in both. Money is yuan, times are Unix seconds.

/** 1: it applies. Any other value, or none: it doesn't. */
export type JdFlags = Partial<
  Record<
    | 'is_flagship_store'
    | 'is_good_shop'
    | 'is_jd_market'
    | 'is_import'
    | 'is_bug_goods'
    | 'is_remote_post'
    | 'isHot',
    number
  >
>

/** A goods as the shop server's JD catalogue describes it. */
export interface JttGoods extends JdFlags {
  /** JD's number of the goods. */
  goods_id: number
  goods_name: string
  short_name: string
  goods_img: string
  /** The same picture, as the flash sale names it. */
  imageUrl: string
  imageList: JsonText<{ url: string }[]>
  jd_videoList: string[]
  /** After the coupon. */
  final_price: number
  goods_price: number
  secKillPrice: number
  /** The value of the coupon. In "jtt/subsidygoods" it is the price with the subsidy. */
  discount_price: number
  discount_count: number
  /** Missing without a coupon. */
  discount_link?: string
  get_start_time: number
  get_end_time: number
  /** The commission in percent. */
  commissionShare: number
  inOrderCount30Days: number
  cid3: number
  shop_id: number
  shop_name: string
  brandName: string
  score: JsonText<{
    scoreRankRateGrade: number
    userEvaluateScore: number
    logisticsLvyueScore: number
    afterServiceScore: number
  }>
  comments: number
  /** Percent. */
  goodCommentsShare: number
}

/** The same goods as JD Union describes it, which may leave out whole groups of fields. */
export interface JdUnionGoods extends JdFlags {
  skuId: number
  skuName: string
  /** `lowestCouponPrice` is 0 without a coupon. */
  priceInfo?: { lowestCouponPrice: number; lowestprice: number; goods_price: number }
  /** Yuan, on the price with the coupon. */
  commissionInfo?: { couponCommission: number }
  couponInfo: {
    couponList: { isBest: number; discount_price: number; useStartTime: number; useEndTime: number }[]
  }
  imageInfo: { imageList: { url: string }[] }
  shopInfo?: { shopName: string }
  categoryInfo?: { cid1Name: string; cid2Name: string; cid3Name: string }
  brandName: string
  inOrderCount30Days: number
  comments: number
  goodCommentsShare: number
  discount_link?: string
  goods_link: string
  commissionshare: number
  discount_price: number
}

/** The price of a JD Union goods: the one with the coupon where there is one. */
export const unionPrice = ({ lowestCouponPrice, lowestprice }: NonNullable<JdUnionGoods['priceInfo']>) =>
  lowestCouponPrice || lowestprice

/** The same goods as the older JD service describes it. */
export interface OldJdGoods extends Omit<JdUnionGoods, 'priceInfo'> {
  priceInfo: { lowestCouponPrice: number; lowestPrice: number }
  /** Addresses of pictures, joined by commas. */
  detailImages?: string
  video_urls?: string[]
}

/** What the older service answers; `code` 200 is a success. */
export type OldJdAnswer = JsonText<{ code: number; message: string; data: OldJdGoods[] }>

interface JdCategory {
  J_cid: number
  cname: string
  cpic: string
  subcategories: { subcid: number; subcname: string; scpic: string; parent_id: number }[]
}

interface JdBanner {
  banner_img: string
  goods_info: JttGoods
  background: string
}

const paging = { pageIndex: page, pageSize: rows }
const list = call<JttGoods[]>()
/** What the lists of an entry of the home are narrowed to. `h` is the hour on the phone. */
const entry = { ...paging, goods_type: choice, eliteId: text.optional(), h: whole.optional() }
/** One goods. Pages send its number twice. */
const lookup = { keyword: text, skuIds: text.optional() }

export const jdCalls = {
  'jtt/jttbanner': call<JdBanner[]>()({ num: rows }),
  /** All categories, or a single one. */
  'jtt/jttsupercategory': call<JdCategory[]>()({ goods_type: choice, ...paging }),
  'jtt/jttgoodslist': list({
    ...entry,
    /** The same as `pageIndex`. */
    page: page.unwrap().optional(),
    goods_second_type: choice,
    /** The number of a single goods, with the fields of `lookup`. */
    keyword: text.optional(),
    skuIds: text.optional(),
  }),
  'jtt/subsidygoods': list(entry),
  'jtt/jttsekill': list(entry),
  /** Goods that are like another one. */
  'jtt/jttrelated': list({ ...paging, goods_id: whole }),
  /** `eliteId`: "discountReal", "inOrderCount30Days" or "discountCount". */
  'jtt/jtttodaytop': list({ ...paging, eliteId: text, goods_second_type: choice }),

  /** What people search for. */
  'jtt/jtthotsearch': call<string[]>()({}),
  /** By words or by the number of a goods. */
  'jtt/jttsearch': call<JdUnionGoods[]>()({ ...lookup, pageSize: rows }),
  'jtt/jttdetail': call<{ img_array: string[] }[]>()({ ...lookup, pageSize: rows }),

  'jtt/jttgoodslink': call<{ link: string }>()({
    unionid: whole,
    /** The user's own number, or the shop's position at JD. */
    positionid: whole,
    /** The user's own number and "_app". */
    subUnionId: text.optional(),
    gid: whole,
    coupon_url: text.default(''),
    chainType: whole.optional(),
  }),
  /** The user has gone to buy a goods. */
  'jtt/jttleave': call<null>()(
    { user_id: whole, goods_id: whole, goods_name: text, cid3: whole, shop_id: whole, shopName: text },
    { goods_id: whole, url: text, commissionshare: amount, discount_price: amount },
  ),

  'dravin/goods': call<OldJdAnswer>()({ id: whole }),
  'dravin/detail': call<OldJdAnswer>()({ skuid: whole }),
}

import { call } from '../call'
import { purchaseId, text, whole } from '../fields'

/** What the shop server adds to each order of an outside shop. */
interface OrderRecord {
  /** One of `RebateState`. */
  krv_status: number
  /** Orders the records of all shops: the newest has the smallest. */
  get_time: number
}

/** Money is whole fen. */
export interface PddOrder extends OrderRecord {
  goods_name: string
  order_sn: string
  goods_thumbnail_url: string
  order_amount: number
  promotion_amount: number
  /** 1: bought after a comparison of prices, which earns nothing. */
  price_compare_status: number
  fail_reason: string
  order_pay_time: number
  /** 0 to 2 in review, 3 confirmed, 4 failed, 5 settled. */
  order_status: number
}

/** Money is yuan. */
export interface TbOrder extends OrderRecord {
  item_title: string
  trade_parent_id: string
  item_img: string
  pay_price: number
  /** "2026-05-01 12:00:00" */
  tb_paid_time: string
  /** 12 in review, 14 confirmed, 13 failed, 3 settled. */
  tk_status: number
  /** The commission as expected, and as settled. */
  pub_share_pre_fee: number
  total_commission_fee: number
}

/** Money is yuan. */
export interface JdOrder extends OrderRecord {
  goods_name: string
  orderId: string
  imageUrl: string
  goods_price: number
  /** "2026-05-01 12:00:00" */
  orderTime: string
  /** Below 15 failed, 16 in review, 17 confirmed, 18 settled. */
  validCode: number
  /** The commission as expected, and as settled. */
  estimateFee: number
  actualFee: number
}

export interface RebateOrders {
  pdd_order: PddOrder[]
  tb_order: TbOrder[]
  jd_order: JdOrder[]
  /** Yuan that can be withdrawn, and those that were applied for. */
  balance: number
  tx: number
}

interface Payout {
  money: number
  /** One of `PayoutState`. */
  status: number
  createtime: number
}

export const rebateCalls = {
  'account/orderrecord': call<RebateOrders>()({}),
  /** The oldest first. `status` 1 answers all that are neither rejected nor paid. */
  'account/applylist': call<Payout[]>()({ uid: whole, status: whole }),
}

/** Asked of the app server. */
export const payoutCalls = {
  'account/applymoney': call<null>()({
    purchase_id: purchaseId,
    /** As it was typed. */
    money: text,
    /** The user's own number. */
    uid: whole,
    platform: text.optional(),
  }),
}

import { RebateState } from '#contract/shop/rebateRules'
import type { JdOrder, PddOrder, TbOrder } from '#contract/shop/rebates'
import { timeOf } from '../clock'
import { addressOf } from '../media/addresses'
import type { ShopOrder } from '../tables/shop'

// An order as its shop reports it.

const { review, confirmed, failed, settled } = RebateState
const pddStates: Record<number, number> = { [review]: 1, [confirmed]: 3, [failed]: 4, [settled]: 5 }
const tbStates: Record<number, number> = { [review]: 12, [confirmed]: 14, [failed]: 13, [settled]: 3 }
/** A failed order was cancelled. */
const jdStates: Record<number, number> = { [review]: 16, [confirmed]: 17, [failed]: 3, [settled]: 18 }

const common = ({ state, created_at }: ShopOrder) => ({ krv_status: state, get_time: -created_at })

export const pddOrder = (order: ShopOrder, origin: string): PddOrder => ({
  ...common(order),
  goods_name: order.title,
  order_sn: order.order_sn,
  goods_thumbnail_url: addressOf(order.picture, origin),
  order_amount: order.paid,
  promotion_amount: order.commission,
  // It is the only thing that fails an order without a reason.
  price_compare_status: Number(order.state === failed && !order.fail_reason),
  fail_reason: order.fail_reason,
  order_pay_time: order.created_at,
  order_status: pddStates[order.state]!,
})

export const tbOrder = (order: ShopOrder, origin: string): TbOrder => ({
  ...common(order),
  item_title: order.title,
  trade_parent_id: order.order_sn,
  item_img: addressOf(order.picture, origin),
  pay_price: order.paid / 100,
  tb_paid_time: timeOf(order.created_at),
  tk_status: tbStates[order.state]!,
  pub_share_pre_fee: order.commission / 100,
  total_commission_fee: order.state === settled ? order.commission / 100 : 0,
})

export const jdOrder = (order: ShopOrder, origin: string): JdOrder => ({
  ...common(order),
  goods_name: order.title,
  orderId: order.order_sn,
  imageUrl: addressOf(order.picture, origin),
  goods_price: order.paid / 100,
  orderTime: timeOf(order.created_at),
  validCode: jdStates[order.state]!,
  estimateFee: order.commission / 100,
  actualFee: order.state === settled ? order.commission / 100 : 0,
})

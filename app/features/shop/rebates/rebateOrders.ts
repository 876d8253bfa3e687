import { rebateOf, RebateState, type ShopService } from '#contract/shop/rebateRules'
import type { JdOrder, PddOrder, RebateOrders, TbOrder } from '#contract/shop/rebates'
import { timestampToTime } from '@/common/showTime'
import { keepTwoNum } from '@/common/texts'

// The orders of three shops, each with fields and states of its own, as rows that look alike.

export interface RebateOrderRow {
  platform: ShopService
  order_id: string
  goods_name: string
  order_img: string
  /** Yuan, as the shop has it. */
  price: number | string
  /** Yuan that the user can expect; empty where the shop reports a state that nobody knows. */
  back: string
  /** One of `RebateState`, if the shop's own is known. */
  order_status: number | undefined
  /** Why there is no rebate. */
  failure: string
  create_order_time: string
  get_time: number
}

/** Tells orders apart: two shops may use the same number. */
export const keyOf = ({ platform, order_id }: RebateOrderRow) => `${platform} ${order_id}`

const { review, confirmed, failed, settled } = RebateState
/** What each state is called, and its colour. */
export const rebateStates: Record<number, [text: string, colour: string]> = {
  [review]: ['订单审核', 'var(--gold-ink)'],
  [confirmed]: ['审核成功', 'var(--brand)'],
  [failed]: ['审核失败', 'var(--ink-faint)'],
  [settled]: ['订单结算', 'var(--success)'],
}

const pddStates: Record<number, number> = {
  0: review,
  1: review,
  2: review,
  3: confirmed,
  4: failed,
  5: settled,
}
const tbStates: Record<number, number> = { 12: review, 14: confirmed, 13: failed, 3: settled }
const jdStates: Record<number, number> = { 16: review, 17: confirmed, 18: settled }
/** Codes of JD below this one stand for a reason to fail. */
const JD_FAILED = 15

const comparedPrices = '无效-比价订单'
const jdFailures: Record<number, string> = {
  1: '未知',
  2: '无效-拆单',
  3: '无效-取消',
  4: '无效-京东帮订单',
  5: '无效-账号异常',
  6: '无效-赠品类目',
  7: '无效-校园订单',
  8: '无效-企业订单',
  9: '无效-团购订单',
  10: '无效-开增值税专用发票订单',
  11: '无效-乡村推广员下单',
  12: '无效-自己推广自己下单',
  13: '无效-违规订单',
  14: '无效-来源与备案网址不符',
}

const rebate = (service: ShopService, commission: number) => keepTwoNum(rebateOf(service, commission))

/** What a commission in yuan brings, by the state of its order. */
function rebateIn(
  state: number | undefined,
  service: ShopService,
  { expected, actual }: Record<'expected' | 'actual', number>,
) {
  if (!state) return ''
  if (state === failed) return '0'
  return rebate(service, Math.round((state === settled ? actual : expected) * 100))
}

function pddRow(order: PddOrder): RebateOrderRow {
  const isCompared = order.price_compare_status === 1
  return {
    platform: 'pdd_order',
    order_id: order.order_sn,
    goods_name: order.goods_name,
    order_img: order.goods_thumbnail_url,
    price: keepTwoNum(order.order_amount),
    back: isCompared ? '0' : rebate('pdd_order', order.promotion_amount),
    order_status: pddStates[order.order_status],
    failure: order.fail_reason || (order.price_compare_status ? comparedPrices : ''),
    create_order_time: timestampToTime(order.order_pay_time),
    get_time: order.get_time,
  }
}

function tbRow(order: TbOrder): RebateOrderRow {
  const state = tbStates[order.tk_status]
  const commission = { expected: order.pub_share_pre_fee, actual: order.total_commission_fee }
  return {
    platform: 'tb_order',
    order_id: order.trade_parent_id,
    goods_name: order.item_title,
    order_img: order.item_img,
    price: order.pay_price,
    back: rebateIn(state, 'tb_order', commission),
    order_status: state,
    failure: '',
    create_order_time: order.tb_paid_time,
    get_time: order.get_time,
  }
}

function jdRow(order: JdOrder): RebateOrderRow {
  const { validCode } = order
  const hasFailed = validCode < JD_FAILED
  const state = hasFailed ? failed : jdStates[validCode]
  const commission = { expected: order.estimateFee, actual: order.actualFee }
  return {
    platform: 'jd_order',
    order_id: order.orderId,
    goods_name: order.goods_name,
    order_img: order.imageUrl,
    price: order.goods_price,
    back: rebateIn(state, 'jd_order', commission),
    order_status: state,
    failure: hasFailed ? (jdFailures[validCode] ?? (validCode ? comparedPrices : '')) : '',
    create_order_time: order.orderTime,
    get_time: order.get_time,
  }
}

/** The orders shop by shop. */
export const rebateRows = ({ pdd_order, tb_order, jd_order }: RebateOrders) => [
  ...pdd_order.map(pddRow),
  ...tb_order.map(tbRow),
  ...jd_order.map(jdRow),
]

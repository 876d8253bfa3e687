import { expect, it } from 'vitest'
import type { JdOrder, PddOrder, RebateOrders, TbOrder } from '#contract/shop/rebates'
import { rebateRows } from './rebateOrders'

const common = { krv_status: 1, get_time: 1 }
const pdd = {
  ...common,
  goods_name: '',
  order_sn: '',
  goods_thumbnail_url: '',
  order_amount: 7900,
  promotion_amount: 1580,
  price_compare_status: 0,
  fail_reason: '',
  order_pay_time: 0,
  order_status: 1,
}
const tb = {
  ...common,
  item_title: '',
  trade_parent_id: '',
  item_img: '',
  pay_price: 79,
  tb_paid_time: '',
  tk_status: 12,
  pub_share_pre_fee: 15.8,
  total_commission_fee: 10,
}
const jd = {
  ...common,
  goods_name: '',
  orderId: '',
  imageUrl: '',
  goods_price: 79,
  orderTime: '',
  validCode: 16,
  estimateFee: 15.8,
  actualFee: 10,
}

function rowOf(orders: { pdd?: Partial<PddOrder>; tb?: Partial<TbOrder>; jd?: Partial<JdOrder> }) {
  const records: RebateOrders = {
    pdd_order: orders.pdd ? [{ ...pdd, ...orders.pdd }] : [],
    tb_order: orders.tb ? [{ ...tb, ...orders.tb }] : [],
    jd_order: orders.jd ? [{ ...jd, ...orders.jd }] : [],
    balance: 0,
    tx: 0,
  }
  const { order_status, back, failure } = rebateRows(records)[0]!
  return [order_status, back, failure]
}

it.each([
  [{ pdd: {} }, 1, '6.32', ''],
  [{ pdd: { order_status: 4, fail_reason: '买家退货' } }, 3, '6.32', '买家退货'],
  [{ pdd: { order_status: 4, price_compare_status: 1 } }, 3, '0', '无效-比价订单'],
  [{ tb: { tk_status: 14 } }, 2, '6.32', ''],
  [{ tb: { tk_status: 3 } }, 4, '4.00', ''],
  [{ tb: { tk_status: 13 } }, 3, '0', ''],
  [{ jd: { validCode: 17 } }, 2, '3.16', ''],
  [{ jd: { validCode: 18 } }, 4, '2.00', ''],
  [{ jd: { validCode: 3 } }, 3, '0', '无效-取消'],
  [{ jd: { validCode: -1 } }, 3, '0', '无效-比价订单'],
  [{ jd: { validCode: 15 } }, undefined, '', ''],
])('reads what each shop reports: %j', (order, state, back, failure) => {
  expect(rowOf(order)).toEqual([state, back, failure])
})

import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { $http } from '@/common/http'
import { requestPayment, type Payment } from '@/kit/payment'

type CoinOrder = Omit<Sent<AppCalls['account/order']>, 'classify' | 'platform'>

export const ALIPAY = 1
export const WECHAT = 2

interface Outcome {
  /** 'refused': there is no order. 'unsigned': the payment could not begin. 'failed': cancelled, or not paid. */
  state: 'refused' | 'unsigned' | 'failed' | 'paid'
  /** What the server says to the first two. */
  msg: string
}

/** Orders star coins and lets the user pay them. The server books them by itself. */
export async function payForCoins(order: CoinOrder): Promise<Outcome> {
  // One whose answer gets lost stays unpaid.
  const ordered = await $http('account/order', 'post', { ...order, classify: 0 })
  if (ordered.code !== 1) return { state: 'refused', msg: ordered.msg }
  return payOrder(ordered.data, Number(order.pay_type))
}

/** Lets the user pay an order in Alipay or WeChat. Its trade number comes from whichever call has made it. */
export async function payOrder(trade_no: string, pay_type: number): Promise<Outcome> {
  const payment = await (pay_type === ALIPAY ? alipay : wxpay)(trade_no)
  if (typeof payment === 'string') return { state: 'unsigned', msg: payment }
  return { state: (await requestPayment(payment)) ? 'paid' : 'failed', msg: '' }
}

async function alipay(out_trade_no: string): Promise<Payment | string> {
  const { code, data, msg } = await $http('alipay/alipay', 'post', { out_trade_no })
  return code === 1 ? { provider: 'alipay', orderInfo: data } : msg
}

async function wxpay(trade_no: string): Promise<Payment | string> {
  const { code, data, msg } = await $http('account/wxapppay', 'post', { trade_no })
  return code === 1 ? { provider: 'wxpay', orderInfo: { ...data, package: 'Sign=WXPay' } } : msg
}

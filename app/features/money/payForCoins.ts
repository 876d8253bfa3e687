import type { AppCalls } from '#contract/calls'
import type { Sent } from '#contract/call'
import { buy } from '@/common/buy'
import { direct } from '@/common/http'
import { requestPayment, type Payment } from '@/kit/payment'

type Order = Omit<Sent<AppCalls['account/order']>, 'classify'>

interface Outcome {
  /** 'refused': there is no order. 'unsigned': the payment could not begin. 'failed': cancelled, or not paid. */
  state: 'refused' | 'unsigned' | 'failed' | 'paid'
  /** What the server says to the first two. */
  msg: string
}

/** Orders star coins and lets the user pay them. The server books them by itself. */
export async function payForCoins(order: Order): Promise<Outcome> {
  const ordered = await buy({ ...order, classify: 0 }, (order) => direct('account/order', 'post', order))
  if (ordered.code !== 1) return { state: 'refused', msg: ordered.msg }
  const payment = await (Number(order.pay_type) === 1 ? alipay : wxpay)(ordered.data)
  if (typeof payment === 'string') return { state: 'unsigned', msg: payment }
  return { state: (await requestPayment(payment)) ? 'paid' : 'failed', msg: '' }
}

async function alipay(out_trade_no: string): Promise<Payment | string> {
  const { code, data, msg } = await direct('alipay/alipay', 'post', { out_trade_no })
  return code === 1 ? { provider: 'alipay', orderInfo: data } : msg
}

async function wxpay(trade_no: string): Promise<Payment | string> {
  const { code, data, msg } = await direct('account/wxapppay', 'post', { trade_no })
  return code === 1 ? { provider: 'wxpay', orderInfo: { ...data, package: 'Sign=WXPay' } } : msg
}

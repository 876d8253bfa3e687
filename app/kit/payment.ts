import type { paymentCalls, WechatOrder } from '#contract/money'
import { promiseTimeout } from '@vueuse/core'
import { device } from './device'
import { askOutside } from './messages'
import { callerOf } from './services'

export type Payment =
  /** `orderInfo`: the order as the app server has signed it. */
  | { provider: 'alipay'; orderInfo: string }
  | { provider: 'wxpay'; orderInfo: WechatOrder & { package: 'Sign=WXPay' } }

const apps = { alipay: '支付宝', wxpay: '微信支付' }

const askService = callerOf<typeof paymentCalls>('payment')

/** Whether the phone has the payment app. */
export const hasPaymentApp = (provider: Payment['provider']) =>
  !!device[provider === 'alipay' ? 'alipay' : 'wechat']

/** A lost answer leaves open whether the order is paid, so the payment app asks until it knows. It pays once. */
async function pay(order: string) {
  for (let tries = 10; ; tries--) {
    try {
      return (await askService('pay', { order })).code === 1
    } catch (failure) {
      if (!tries) throw failure
      await promiseTimeout(2000)
    }
  }
}

/** Hands an order to a payment app. Resolves true once it is paid, false when the user cancels or it fails. */
export async function requestPayment({ provider, orderInfo }: Payment) {
  const order = typeof orderInfo === 'string' ? orderInfo : orderInfo.prepayid
  const { code, data } = await askService('look', { order })
  if (code !== 1) return false
  const pays = await askOutside({
    app: apps[provider],
    title: `￥${data.money.toFixed(2)}`,
    text: data.title,
    choices: [
      { text: '确认付款', value: true },
      { text: '付款失败', value: false },
      { text: '取消', value: false },
    ],
  })
  return pays && pay(order)
}

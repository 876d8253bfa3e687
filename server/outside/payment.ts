import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { paymentCalls, type WechatOrder } from '#contract/money'
import { Refusal } from '../answer'
import { confirmPayment } from '../rules/money/payments'
import { unpaidOrder } from '../rules/money/recharges'
import { serve } from '../serve'
import type { Recharge } from '../tables/recharges'

// Stands in for Alipay and WeChat Pay. Both take an order that the app server has signed, let the user pay it
// on the phone, and tell the app server themselves.

/** Orders live for minutes, so the key need not outlive the server. */
const key = randomBytes(32)
const signOf = (text: string) => createHmac('sha256', key).update(text).digest('base64url')

function signed(fields: Record<string, string>) {
  const text = new URLSearchParams(fields).toString()
  return `${text}&sign=${signOf(text)}`
}

/** The trade number of an order that carries our signature. */
function tradeNumber(order: string) {
  const [text = '', sign = ''] = order.split('&sign=')
  const expected = Buffer.from(signOf(text))
  const given = Buffer.from(sign)
  if (given.length !== expected.length || !timingSafeEqual(given, expected))
    throw new Refusal('订单签名不正确')
  return new URLSearchParams(text).get('out_trade_no') ?? ''
}

export function alipayOrder({ trade_no, title, money }: Recharge) {
  return signed({ subject: title, total_amount: (money / 100).toFixed(2), out_trade_no: trade_no })
}

export function wechatOrder({ trade_no }: Recharge, now: number): WechatOrder {
  const prepayid = signed({ out_trade_no: trade_no })
  const noncestr = randomBytes(16).toString('hex')
  const order = { appid: 'wenlo', partnerid: 'wenlo', prepayid, noncestr, timestamp: String(now) }
  return { ...order, sign: signOf(Object.values(order).join('\n')) }
}

export const payment = serve(paymentCalls, {
  look: ({ db }, { order }) => {
    const { title, money } = unpaidOrder(db, tradeNumber(order))
    return { title, money: money / 100 }
  },
  pay: (work, { order }) => {
    confirmPayment(work, tradeNumber(order))
    return null
  },
})

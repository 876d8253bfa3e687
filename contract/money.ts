import { z } from 'zod'
import { call, openCall } from './call'
import { amount, purchaseId, text, wasteId, whole } from './fields'

/** Balances are decimal numbers of coins. */
export interface Account {
  /** Star coins: one costs a yuan. */
  account_money: number
  account_diamond_currency: number
  /** Stars, earned by signing in and by tasks. */
  account_common_virtual_price: number
  /** The star coins again, as the me page reads them. */
  balance: number
  get_gift_number: number
}

/** What WeChat's payment interface takes. */
export interface WechatOrder {
  appid: string
  partnerid: string
  prepayid: string
  noncestr: string
  timestamp: string
  sign: string
}

export const moneyCalls = {
  'ucenter/account': call<Account>()({}),
  /** Orders star coins and answers the trade number. */
  'account/order': call<string>()({
    purchase_id: purchaseId,
    title: text.max(100),
    memo: text.max(100),
    /** Yuan. */
    money: amount,
    /** 1 Alipay, 2 WeChat Pay. */
    pay_type: whole.pipe(z.union([z.literal(1), z.literal(2)])),
    /** 0: star coins. */
    classify: whole.pipe(z.literal(0)),
    /** Whom the coins are for, if not the user. */
    ta: wasteId.optional(),
  }),
  /** Answers the signed order that Alipay takes. */
  'alipay/alipay': call<string>()({ out_trade_no: text }),
  'account/wxapppay': call<WechatOrder>()({ trade_no: text }),
}

/** What the phone's payment apps ask of their own service, under `/outside/payment/`. */
export const paymentCalls = {
  look: openCall<{ title: string; money: number }>()({ order: text }),
  pay: openCall<null>()({ order: text }),
}

import { z } from 'zod'
import { call, openCall } from './call'
import { amount, purchaseId, text, wasteId, whole } from './fields'
import type { Coupon } from './stars'

/** Star coins, star diamonds and stars, by their names in the account record. */
export const currencies = [
  'account_money',
  'account_diamond_currency',
  'account_common_virtual_price',
] as const
export type Currency = (typeof currencies)[number]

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
  /** How often the user may still withdraw today, and the percentage that the service keeps. */
  tx_money_count: number
  tx_money_ratio: number
  bundle: Coupon[]
}

/** What speaking costs, as whoever pays for it reads. */
export const perMinute = (price: number) => `${price}星币/分钟`

/** A movement of one balance, in coins. */
export interface BalanceChange {
  id: number
  /** 50 daily sign-in, 53 daily task, 70 star shop; 0 for all others. */
  event: number
  memo: string
  createtime: number
  before: number
  after: number
}

/** Where a user has money sent. */
export interface PayoutAccount {
  id: number
  /** One of `PayoutType`. */
  type: number
  /** 1: chosen unless the user chooses another one. */
  is_default: number
  wechat_name: string
  /** A full address; empty without a picture. */
  wechat_avatar: string
  /** Of bank cards only. */
  card_number: string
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

  /** The newest movements of a balance first. */
  'bundle/revenuedetails': call<{ data: BalanceChange[] }>()({
    /** Stars also go by their name in the user record. */
    fields: z.enum([...currencies, 'common_virtual_price']),
  }),

  'withdrawal/paywithdrawal': call<{ data: PayoutAccount[] }>()({}),
  'withdrawal/addbankcard': call<null>()({ cardnumber: text, uname: text, bankinfo: text }),
  /** Binds the Alipay account that a code was given for. */
  'alipay/aliopenid': call<null>()({ code: text }),
  'withdrawal/dowithdraw': call<null>()({
    purchase_id: purchaseId,
    /** The payout account. */
    oid: whole,
    /** Yuan, the fee included. */
    money: amount,
  }),
}

/** What the phone's payment apps ask of their own service, under `/outside/payment/`. */
export const paymentCalls = {
  look: openCall<{ title: string; money: number }>()({ order: text }),
  pay: openCall<null>()({ order: text }),
}

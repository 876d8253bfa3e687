import { z } from 'zod'
import { call, openCall } from '../call'
import { amount, text, whole } from '../fields'
import type { PddGoods } from './pinduoduo'

/** What the user record holds for the shop pages. */
export interface ShopProfile {
  /** The part of the commission that the goods pages promise the user. */
  buy_ratio: number
  /** 0 secret, 1 male, 2 female. */
  sex: number
  /** By which the operator pays the user: the WeChat account and its payment code, a path in the bucket. */
  wechat: string
  wechat_money_qr: string
  /** A picture that was chosen on this phone; only the phone keeps it. */
  head_pic?: string
  email?: string
}

/** What "user/sendcaptcha" sends the codes of "user/adduserinfo" for. */
export const ACCOUNT_CODE = 'shopaccount'

/** Why something can't be a payment password: it has 6 to 16 letters and digits, some of each. */
export function paymentPasswordRefusal(password: string) {
  if (/^\d{6,16}$/.test(password)) return '密码不能全是数字'
  if (!/^(?=.*\d)(?=.*[a-z])[a-z\d]{6,16}$/i.test(password)) return '密码过于简单'
}

/** The answer of the shop server's "common/upload": a full address under both names. */
export interface ShopUpload {
  url: string
  fullurl: string
}

export const accountCalls = {
  'user/register': openCall<null>()({ username: text, password: text, mobile: text }),

  /** Changes what `type` names. Each takes its own fields only. */
  'user/adduserinfo': call<null>()(
    {
      type: z.literal('username'),
      username: text,
      password: text,
      confirm_password: text,
      mobile: text,
      code: text,
    },
    { type: z.literal('mobile'), mobile: text, code: text },
    /** The new password, and the old one; that is empty where there was none yet. */
    { type: z.literal('password'), value: text, old: text },
    /** The payment password. The code has gone to the user's own number. */
    { type: z.literal('paypwd'), value: text, code: text },
    { type: z.enum(['nickname', 'sex', 'email']), value: text.or(whole).optional() },
  ),
  /** The account has no address for mail, so nothing is sent. */
  'user/sendemail': call<null>()({ email: text.optional() }),
  /** How the operator can pay the user. `paycode` is the address or the path of an uploaded picture. */
  'user/registerchannel': call<null>()({ wechat: text, yphone: text, paycode: text }),

  /** The goods that a copied text leads to. Without one the answer is a refusal. */
  'shop/url': call<PddGoods>()({
    /** Encoded as a part of an address. */
    url: text,
  }),

  'payed/payOrder': call<null>()({}),
  /**
   * Orders star coins for reward tasks and answers the trade number, which `payOrder` of `features/money` pays.
   * The same `trade_no` is ordered once.
   */
  'payed/payorder': call<string>()({ trade_no: text.regex(/^\d{15,17}$/), pay_money: amount }),
}

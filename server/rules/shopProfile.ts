import type { ShopProfile } from '#contract/shop/account'
import type { User } from '../tables/users'

/** What the shop pages show of the user. */
export const shopProfile = ({ gender }: User): ShopProfile => ({
  buy_ratio: 0.4,
  sex: [0, 2, 1][gender] ?? 0,
  wechat: '',
  wechat_money_qr: '',
})

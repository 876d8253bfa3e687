import type { ShopProfile } from '#contract/shop/account'
import type { Database } from '../../database'
import type { User } from '../../tables/users'
import { paymentCode } from './rebates'

/** What the shop pages show of the user. */
export function shopProfile(db: Database, { id, gender }: User): ShopProfile {
  const code = paymentCode(db, id)
  return {
    buy_ratio: 0.4,
    // The app counts women first, the shop pages men.
    sex: [0, 2, 1][gender] ?? 0,
    wechat: code?.wechat ?? '',
    wechat_money_qr: code?.picture ?? '',
  }
}

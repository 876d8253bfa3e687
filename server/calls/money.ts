import { eq } from 'drizzle-orm'
import { moneyCalls } from '#contract/money'
import { Refusal } from '../answer'
import type { Database } from '../database'
import { alipayOrder, wechatOrder } from '../outside/payment'
import { countOf } from '../queries'
import { balanceOf } from '../rules/ledger'
import { once } from '../rules/purchases'
import { orderCoins, unpaidRecharge } from '../rules/recharges'
import { serve } from '../serve'
import { gift_records } from '../tables/gifts'
import type { User } from '../tables/users'

export const money = serve(moneyCalls, {
  'ucenter/account': ({ db, user }) => {
    const account_money = balanceOf(db, user) / 100
    return {
      account_money,
      account_diamond_currency: balanceOf(db, user, 'account_diamond_currency') / 100,
      account_common_virtual_price: balanceOf(db, user, 'account_common_virtual_price') / 100,
      balance: account_money,
      get_gift_number: countOf(db, gift_records, eq(gift_records.receiver_id, user.id)),
    }
  },

  'account/order': (work, { purchase_id, ...order }) =>
    once(work, purchase_id, () => orderCoins(work, work.user, order)),

  'alipay/alipay': ({ db, user }, { out_trade_no }) => alipayOrder(ownRecharge(db, user, out_trade_no)),

  'account/wxapppay': ({ db, user, now }, { trade_no }) => wechatOrder(ownRecharge(db, user, trade_no), now),
})

function ownRecharge(db: Database, user: User, trade_no: string) {
  const order = unpaidRecharge(db, trade_no)
  if (order.user_id !== user.id) throw new Refusal('订单不存在或已支付')
  return order
}

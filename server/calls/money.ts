import { and, desc, eq } from 'drizzle-orm'
import { moneyCalls } from '#contract/money'
import { PayoutType } from '#contract/withdrawals'
import { accepted, Refusal } from '../answer'
import type { Database } from '../database'
import { addressOf } from '../media/addresses'
import { alipayOrder, wechatOrder } from '../outside/payment'
import { alipayAccount } from '../outside/signIn'
import { countOf } from '../queries'
import { couponsOf } from '../rules/stars/coupons'
import { balanceOf, spendable } from '../rules/money/ledger'
import { decipher } from '../rules/account/passwords'
import { once } from '../rules/money/purchases'
import { orderCoins, unpaidOrder } from '../rules/money/recharges'
import {
  addPayoutAccount,
  FEE_PERCENT,
  payoutAccounts,
  withdraw,
  withdrawalsLeft,
} from '../rules/money/withdrawals'
import { serve } from '../serve'
import { gift_records } from '../tables/gifts'
import { ledger, reasons } from '../tables/ledger'
import type { User } from '../tables/users'

/** A balance history is one answer, not a paged list. */
const HISTORY = 300

export const money = serve(moneyCalls, {
  'ucenter/account': (work) => {
    const { db, user } = work
    const account_money = spendable(work, user) / 100
    return {
      account_money,
      account_diamond_currency: balanceOf(db, user, 'account_diamond_currency') / 100,
      account_common_virtual_price: balanceOf(db, user, 'account_common_virtual_price') / 100,
      balance: account_money,
      get_gift_number: countOf(db, gift_records, eq(gift_records.receiver_id, user.id)),
      tx_money_count: withdrawalsLeft(work, user),
      tx_money_ratio: FEE_PERCENT,
      bundle: couponsOf(work, user),
    }
  },

  'account/order': (work, { classify: _, ...order }) => orderCoins(work, work.user, order),

  'alipay/alipay': ({ db, user }, { out_trade_no }) => alipayOrder(ownOrder(db, user, out_trade_no)),

  'account/wxapppay': ({ db, user, now }, { trade_no }) => wechatOrder(ownOrder(db, user, trade_no), now),

  'bundle/revenuedetails': ({ db, user }, { fields }) => {
    const currency = fields === 'common_virtual_price' ? 'account_common_virtual_price' : fields
    const rows = db
      .select()
      .from(ledger)
      .where(and(eq(ledger.user_id, user.id), eq(ledger.currency, currency)))
      .orderBy(desc(ledger.id))
      .limit(HISTORY)
      .all()
    const data = rows.map(({ id, reason, memo, created_at, before, after }) => ({
      id,
      event: reasons[reason].event,
      memo,
      createtime: created_at,
      before: before / 100,
      after: after / 100,
    }))
    return { data }
  },

  'withdrawal/paywithdrawal': ({ db, user, origin }) => {
    const data = payoutAccounts(db, user).map(({ id, type, wechat_name, account_number }, place) => ({
      id,
      type,
      is_default: Number(!place),
      wechat_name,
      // The stand-in for WeChat knows no pictures, so the account has that of its user.
      wechat_avatar: type === PayoutType.wechat ? addressOf(user.avatar, origin) : '',
      card_number: type === PayoutType.bank ? (decipher(account_number) ?? '') : '',
    }))
    return { data }
  },

  'withdrawal/addbankcard': (work, { cardnumber, uname, bankinfo }) => {
    const account_number = cardnumber.replace(/\s/g, '')
    if (!/^\d{12,19}$/.test(account_number)) throw new Refusal('请输入正确的银行卡号！')
    const wechat_name = short(uname, '收款人')
    const branch = short(bankinfo, '开户行信息')
    const card = { type: PayoutType.bank, wechat_name, account_number, bankinfo: branch }
    addPayoutAccount(work, work.user, card)
    return accepted('添加成功')
  },

  'alipay/aliopenid': (work, { code }) => {
    const account = alipayAccount(work, code)
    if (!account) throw new Refusal('支付宝授权未完成，请重试！')
    const { nickname, openid } = account
    addPayoutAccount(work, work.user, {
      type: PayoutType.alipay,
      wechat_name: nickname,
      account_number: openid,
    })
    return accepted('添加成功')
  },

  'withdrawal/dowithdraw': (work, { purchase_id, ...wanted }) => {
    once(work, purchase_id, () => withdraw(work, work.user, wanted))
    return accepted('提现申请已提交，请等待审核')
  },
})

function ownOrder(db: Database, user: User, trade_no: string) {
  const order = unpaidOrder(db, trade_no)
  if (order.user_id !== user.id) throw new Refusal('订单不存在或已支付')
  return order
}

/** One line, as the operator reads it among others. */
function short(typed: string, what: string) {
  const text = typed.trim().replace(/\s+/g, ' ')
  if (!text) throw new Refusal(`请输入${what}!`)
  if (text.length > 50) throw new Refusal(`${what}最多50个字！`)
  return text
}

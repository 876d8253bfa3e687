import { and, desc, eq, gte } from 'drizzle-orm'
import { amountRefusal, feeOf, PayoutType } from '#contract/withdrawals'
import { Refusal } from '../../answer'
import { startOfDay } from '../../clock'
import type { Database, Work } from '../../database'
import { countOf } from '../../queries'
import type { PendingDecision } from '../../tables/decisions'
import type { User } from '../../tables/users'
import { payout_accounts, withdrawals } from '../../tables/withdrawals'
import { hold, giveBack, newTradeNumber, settle, yuan } from './ledger'
import { identityOf } from '../account/identities'
import { askOperator, because, tellOutcome } from '../operator'
import { decipher, encipher } from '../account/passwords'

const MOST_A_DAY = 10
const MOST_ACCOUNTS = 20
/** What the service keeps of each withdrawal. */
export const FEE_PERCENT = 3

type PayoutAccount = typeof payout_accounts.$inferSelect
const kinds: Record<number, string> = {
  [PayoutType.bank]: '银行卡',
  [PayoutType.alipay]: '支付宝',
  [PayoutType.wechat]: '微信',
}

/** Adds an account of the user's own. One that is there already gets its newest name. */
export function addPayoutAccount(
  { db, now }: Work,
  user: User,
  account: Pick<PayoutAccount, 'type' | 'wechat_name' | 'account_number'> & { bankinfo?: string },
) {
  if (countOf(db, payout_accounts, eq(payout_accounts.user_id, user.id)) >= MOST_ACCOUNTS)
    throw new Refusal(`最多添加${MOST_ACCOUNTS}个收款账户`)
  const { user_id, type, account_number } = payout_accounts
  const row = { ...account, account_number: encipher(account.account_number), user_id: user.id, used_at: now }
  db.insert(payout_accounts)
    .values(row)
    .onConflictDoUpdate({ target: [user_id, type, account_number], set: row })
    .run()
}

/** The WeChat account that a user signs in with takes money without being added. Any other one is preferred to it. */
export function keepWechatAccount({ db }: Work, user: User, nickname: string) {
  const { user_id, type, account_number } = payout_accounts
  const row = {
    user_id: user.id,
    type: PayoutType.wechat,
    wechat_name: nickname,
    account_number: encipher(user.openid),
    used_at: 0,
  }
  db.insert(payout_accounts)
    .values(row)
    .onConflictDoUpdate({ target: [user_id, type, account_number], set: { wechat_name: nickname } })
    .run()
}

/** The user's accounts; the one that was added or paid to last comes first. */
export const payoutAccounts = (db: Database, user: User) =>
  db
    .select()
    .from(payout_accounts)
    .where(eq(payout_accounts.user_id, user.id))
    .orderBy(desc(payout_accounts.used_at), desc(payout_accounts.id))
    .all()

/** How often the user may still withdraw today. */
export function withdrawalsLeft({ db, now }: Work, user: User) {
  const today = and(eq(withdrawals.user_id, user.id), gte(withdrawals.created_at, startOfDay(now)))
  return Math.max(0, MOST_A_DAY - countOf(db, withdrawals, today))
}

/** Takes the money from the balance, lets an operator pay it out, and answers the trade number. */
export function withdraw(work: Work, user: User, { oid, money }: { oid: number; money: number }) {
  const { db, now } = work
  if (!user.mobile) throw new Refusal('用户还未绑定手机号!')
  if (user.real_authentication !== 2) throw new Refusal('用户还未实名认证!')
  const own = and(eq(payout_accounts.id, oid), eq(payout_accounts.user_id, user.id))
  const account = db.update(payout_accounts).set({ used_at: now }).where(own).returning().get()
  if (!account) throw new Refusal('请选择收款账户！')

  const refusal = amountRefusal(String(money))
  if (refusal) throw new Refusal(refusal)
  if (!withdrawalsLeft(work, user)) throw new Refusal('今日提现次数已用完!')

  const cents = Math.round(money * 100)
  const trade_no = newTradeNumber(work)
  const title = `提现到${kinds[account.type]}`
  hold(work, { from: user, cents, reason: 'withdrawal', subject: trade_no, memo: title })
  const withdrawal = db
    .insert(withdrawals)
    .values({
      trade_no,
      title,
      user_id: user.id,
      created_at: now,
      money: cents,
      fee: Math.round(feeOf(money, FEE_PERCENT) * 100),
      payee: encipher(payeeOf(account)),
    })
    .returning()
    .get()
  askOperator(work, { kind: 'withdrawal', user_id: user.id, target_id: withdrawal.id })
  return trade_no
}

const payeeOf = ({ type, wechat_name, account_number, bankinfo }: PayoutAccount) =>
  [
    `收款人：${wechat_name}`,
    type === PayoutType.bank && `银行卡号：${decipher(account_number)}`,
    bankinfo && `开户行：${bankinfo}`,
  ]
    .filter(Boolean)
    .join('\n')

const withdrawalOf = (db: Database, { target_id }: PendingDecision) =>
  db.select().from(withdrawals).where(eq(withdrawals.id, target_id!)).get()!

export const withdrawalCheck = {
  title: 'Withdrawal',
  accepting: 'pay it out',

  /** Whom to pay is deciphered only while an operator looks. */
  show(db: Database, decision: PendingDecision) {
    const { title, money, fee, payee, user_id } = withdrawalOf(db, decision)
    const amount = `${title}：${yuan(money - fee)}（申请${yuan(money)}，手续费${yuan(fee)}）`
    // The agreement promises that the payee is the proven user.
    const name = `实名：${decipher(identityOf(db, user_id).card_name) || '无'}`
    return { lines: [amount, name, ...(decipher(payee) ?? '').split('\n')], pictures: [] }
  },

  decide(work: Work, decision: PendingDecision, accept: boolean, reason: string) {
    const { id, trade_no, user_id, money, fee } = withdrawalOf(work.db, decision)
    const matter = { reason: 'withdrawal', subject: trade_no } as const
    if (accept) settle(work, matter)
    else giveBack(work, matter, '提现未通过，金额已退回')
    work.db
      .update(withdrawals)
      .set({ state: accept ? 1 : 2 })
      .where(eq(withdrawals.id, id))
      .run()
    const memo = accept
      ? `你申请提现${yuan(money)}，扣除手续费后${yuan(money - fee)}已转入你的收款账户。`
      : `你申请的提现${yuan(money)}未通过，金额已退回钱包。${because(reason)}`
    tellOutcome(work, user_id, { title: '提现', memo, url: '/pages/user/wallet' })
  },
}

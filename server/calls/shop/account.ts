import { eq } from 'drizzle-orm'
import { ACCOUNT_CODE, accountCalls, paymentPasswordRefusal } from '#contract/shop/account'
import { accepted, Refusal } from '../../answer'
import { countUse, forgiveUse } from '../../limits'
import { bucketPlaceOf } from '../../media/addresses'
import { createUser, userByAccount, userByMobile } from '../../rules/account/accounts'
import { checkMobile, redeemCaptcha } from '../../rules/account/captchas'
import { changeMobile } from '../../rules/account/mobiles'
import { hashPassword, isPassword } from '../../rules/account/passwords'
import { once } from '../../rules/money/purchases'
import { orderPayment } from '../../rules/money/recharges'
import { tellOfSignOut } from '../../rules/push'
import { goodsInText } from '../../rules/shop/links'
import { savePaymentCode } from '../../rules/shop/rebates'
import { type Context, serve, waitFor } from '../../serve'
import { revokeSessions } from '../../sessions'
import { pddGoods } from '../../shop/pinduoduo'
import { type User, users } from '../../tables/users'

/** Yuan. */
const MOST_TOP_UP = 99_999

function checkUsername(username: string) {
  if (!/^[\w-]{6,16}$/.test(username)) throw new Refusal('用户名不符合规范')
}

function checkNewPassword(password: string) {
  if (password.length < 8) throw new Refusal('密码至少8个字符')
  if (password.length > 100) throw new Refusal('密码最多100个字符')
}

/**
 * Guesses at the password of somebody whose phone was left signed in. Whoever asks again because the answer got lost has
 * the new password already.
 */
async function proveOldPassword(
  { user, address }: Pick<Context, 'user' | 'address'>,
  { old, value }: Record<'old' | 'value', string>,
) {
  if (!user.password_hash) return
  const guess = { passwordGuessesByAddress: `${user.id} ${address}`, passwordGuesses: user.id }
  countUse(guess)
  if (!(await isPassword(old, user.password_hash)) && !(await isPassword(value, user.password_hash)))
    throw new Refusal('原密码不正确')
  forgiveUse(guess)
}

/** The password changes without the old one, so the owner's phone has to agree. */
function expectOwner(
  context: Context,
  { username, mobile, code }: Record<'username' | 'mobile' | 'code', string>,
) {
  const { db, user } = context
  if (user.mobile && mobile !== user.mobile) throw new Refusal('请使用已绑定的手机号')
  if (user.mobile) redeemCaptcha(context, mobile, ACCOUNT_CODE, code)
  else changeMobile(context, mobile, ACCOUNT_CODE, code)
  const holder = userByAccount(db, username)
  if (holder && holder.id !== user.id) throw new Refusal('用户名已被使用')
}

const change = ({ db, user }: Context, changed: Partial<User>) =>
  db.update(users).set(changed).where(eq(users.id, user.id)).run()

/** Whoever knew the old password is out: only this phone stays signed in. */
function changePassword(context: Context, changed: Partial<User>) {
  change(context, changed)
  tellOfSignOut(context, context.user)
  revokeSessions(context.db, context.user, context.token)
  return accepted('保存成功，其他手机已退出登录')
}

/** The shop server shares its accounts with the app server. */
export const account = serve(accountCalls, {
  'user/register': waitFor(
    ({ address }, { username, password, mobile }) => {
      checkUsername(username)
      if (!/^[a-z\d]{6,18}$/i.test(password)) throw new Refusal('密码不符合规范')
      checkMobile(mobile)
      countUse({ registrations: address })
      return hashPassword(password)
    },
    (work, { username, mobile }, password_hash) => {
      if (userByAccount(work.db, username)) throw new Refusal('用户名已被使用')
      if (userByMobile(work.db, mobile)) throw new Refusal('手机号已注册，请直接登录')
      // Nothing proves the number yet. Its owner binds it later, with a code.
      createUser(work, { username, password_hash })
      return accepted('注册成功，请登录后绑定手机号')
    },
  ),

  'user/adduserinfo': waitFor(
    async (context, fields) => {
      if (fields.type === 'username') {
        checkUsername(fields.username)
        checkNewPassword(fields.password)
        if (fields.password !== fields.confirm_password) throw new Refusal('确认密码输入不一致')
        countUse({ registrations: context.address })
        return hashPassword(fields.password)
      }
      if (fields.type === 'paypwd') {
        const refused = paymentPasswordRefusal(fields.value)
        if (refused) throw new Refusal(refused)
        countUse({ registrations: context.address })
        return hashPassword(fields.value)
      }
      if (fields.type !== 'password') return undefined
      checkNewPassword(fields.value)
      await proveOldPassword(context, fields)
      return hashPassword(fields.value)
    },
    (context, fields, password_hash) => {
      switch (fields.type) {
        case 'username':
          expectOwner(context, fields)
          return changePassword(context, { username: fields.username, password_hash })
        case 'mobile':
          changeMobile(context, fields.mobile, ACCOUNT_CODE, fields.code)
          return accepted('保存成功')
        case 'password':
          return changePassword(context, { password_hash })
        case 'paypwd':
          if (!context.user.mobile) throw new Refusal('请先绑定手机号')
          redeemCaptcha(context, context.user.mobile, ACCOUNT_CODE, fields.code)
          change(context, { payment_password_hash: password_hash })
          return accepted('保存成功')
        default:
          // The form of the others has nothing to fill in, and sends what it was opened with.
          return accepted('资料没有变化')
      }
    },
  ),

  'user/sendemail': () => {
    throw new Refusal('暂不支持发送邮件，请使用手机验证码')
  },

  'user/registerchannel': ({ db, user, origin }, { wechat, yphone, paycode }) => {
    if (!wechat.trim() || wechat.length > 50) throw new Refusal('请正确填写微信账号!')
    checkMobile(yphone)
    const picture = paycode && bucketPlaceOf(paycode, origin)
    savePaymentCode(db, user, { wechat, mobile: yphone, picture })
    return accepted('保存成功')
  },

  'shop/url': (context, { url }) => {
    const goods = goodsInText(context.db, decoded(url), 'pdd')
    if (!goods || goods.isGone) throw new Refusal('商品没有参加活动')
    return pddGoods(context, goods)
  },

  'payed/payOrder': () => null,
  'payed/payorder': (context, { trade_no, pay_money }) => {
    const cents = Math.round(pay_money * 100)
    if (cents <= 0 || cents / 100 !== pay_money) throw new Refusal('请输入正确的金额')
    if (pay_money > MOST_TOP_UP) throw new Refusal(`单笔充值最高${MOST_TOP_UP}元`)
    const order = { title: '任务充值', memo: '任务充值', goods: 'coins', pay_type: 1 } as const
    return once(context, `top-up ${trade_no}`, () => orderPayment(context, context.user, { ...order, cents }))
  },
})

function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

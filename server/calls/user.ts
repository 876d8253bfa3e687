import { and, desc, eq, ne, notInArray } from 'drizzle-orm'
import { withoutTurns } from '#contract/titles'
import { userCalls } from '#contract/user'
import { accepted, Refusal } from '../answer'
import type { Work } from '../database'
import { countUse, forgiveUse } from '../limits'
import { carrierNumber, wechatAccount } from '../outside/signIn'
import { createUser, userByAccount, userByMobile, userByOpenid } from '../rules/account/accounts'
import { checkMobile, forCard, redeemCaptcha, sendCaptcha, SIGN_IN } from '../rules/account/captchas'
import { decipher, isPassword } from '../rules/account/passwords'
import { userRecord } from '../rules/people/profiles'
import { keepWechatAccount } from '../rules/money/withdrawals'
import { serve, waitFor } from '../serve'
import { closeSession, hashOf, openSession } from '../sessions'
import { devices } from '../tables/devices'
import type { User } from '../tables/users'

/** So many phones of one user get notices: the latest. */
const PHONES = 10

export const user = serve(userCalls, {
  'user/sendcaptcha': (context, { mobile, event, card_id }) => {
    sendCaptcha(context, mobile, card_id ? forCard(event, card_id) : event)
    return accepted('验证码已发送')
  },

  'user/captchalogin': (context, { mobile, captcha }) => {
    checkMobile(mobile)
    redeemCaptcha(context, mobile, SIGN_IN, captcha)
    return signInByMobile(context, mobile)
  },

  'user/login': waitFor(
    async ({ db, address }, { account, password }) => {
      const user = userByAccount(db, account)
      const who = user?.id ?? account
      const guess = {
        passwordGuessesByAddress: `${who} ${address}`,
        passwordGuesses: who,
        guessesFromAddress: address,
      }
      countUse(guess)
      const isRight = await isPassword(decipher(password) ?? '', user?.password_hash)
      if (!user || !isRight) return undefined
      countUse({ signIns: user.id })
      forgiveUse(guess)
      return user.password_hash
    },
    (work, { account }, provedHash) => {
      const user = userByAccount(work.db, account)
      if (!user || !provedHash || user.password_hash !== provedHash) throw new Refusal('用户名或密码不正确')
      return signIn(work, user)
    },
  ),

  'user/appwxlogin': (work, { code }) => {
    const account = wechatAccount(work, code)
    if (!account) throw new Refusal('微信授权已失效，请重试')
    const { openid, nickname } = account
    // Without a nickname of its own, the account shows the one from WeChat.
    const newcomer = { openid, nickname: '', nickname_wechat: withoutTurns(nickname) }
    const user = userByOpenid(work.db, openid) ?? createUser(work, newcomer)
    keepWechatAccount(work, user, newcomer.nickname_wechat)
    return signIn(work, user).userinfo
  },

  'user/univerify': (work, { access_token }) => {
    const mobile = carrierNumber(work, access_token)
    if (!mobile) throw new Refusal('号码认证已失效，请重试')
    return signInByMobile(work, mobile)
  },

  'user/logout': ({ db }, { token }) => {
    closeSession(db, token)
  },

  'user/review': (context) => ({
    userinfo: { ...userRecord(context, context.user), token: context.token },
  }),

  'user/savecid': ({ db, user, now, token }, { cid }) => {
    // A phone that changes hands is a new one: what still waits for its former user goes.
    db.delete(devices)
      .where(and(eq(devices.cid, cid), ne(devices.user_id, user.id)))
      .run()
    const registration = { cid, user_id: user.id, registered_at: now, session: hashOf(token) }
    db.insert(devices)
      .values(registration)
      .onConflictDoUpdate({ target: devices.cid, set: registration })
      .run()
    const own = eq(devices.user_id, user.id)
    const inUse = db.select({ cid: devices.cid }).from(devices).where(own)
    db.delete(devices)
      .where(and(own, notInArray(devices.cid, inUse.orderBy(desc(devices.registered_at)).limit(PHONES))))
      .run()
  },
})

/** Only for a number that has been proved. */
function signInByMobile(work: Work, mobile: string) {
  return signIn(work, userByMobile(work.db, mobile) ?? createUser(work, { mobile }))
}

function signIn(work: Work, user: User) {
  return { userinfo: { ...userRecord(work, user), token: openSession(work, user) } }
}

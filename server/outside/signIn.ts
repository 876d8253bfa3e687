import { createHash, randomBytes } from 'node:crypto'
import { signInCalls } from '#contract/signIn'
import type { Work } from '../database'
import { checkMobile } from '../rules/account/captchas'
import { serve } from '../serve'

// Stands in for WeChat, Alipay and the carriers. The phone gets a code from them that works once, and our server has
// them say whose it is.

const MINUTES = 5

interface Grant {
  from: 'wechat' | 'alipay' | 'carrier'
  /** The name of a WeChat or Alipay account, or a phone number. */
  owner: string
  expires_at: number
}

const grants = new Map<string, Grant>()

function grant({ now }: Work, from: Grant['from'], owner: string) {
  for (const [code, { expires_at }] of grants) if (expires_at <= now) grants.delete(code)
  const code = randomBytes(24).toString('base64url')
  grants.set(code, { from, owner, expires_at: now + MINUTES * 60 })
  return code
}

function redeem({ now }: Work, from: Grant['from'], code: string) {
  const granted = grants.get(code)
  grants.delete(code)
  return granted?.from === from && granted.expires_at > now ? granted.owner : undefined
}

/** Open to this machine only: whoever asks here can sign in as anybody. */
export const signInServices = serve(signInCalls, {
  wechat: (work, { account }) => ({ code: grant(work, 'wechat', account) }),
  alipay: (work, { account }) => ({ auth_code: grant(work, 'alipay', account) }),
  carrier: (work, { mobile }) => {
    checkMobile(mobile)
    return { access_token: grant(work, 'carrier', mobile) }
  },
})

/** The account that WeChat or Alipay has given a code for; nothing if the code does not hold. */
function accountOf(work: Work, from: 'wechat' | 'alipay', code: string) {
  const nickname = redeem(work, from, code)
  return nickname && { nickname, openid: createHash('sha256').update(nickname).digest('hex').slice(0, 28) }
}

export const wechatAccount = (work: Work, code: string) => accountOf(work, 'wechat', code)
export const alipayAccount = (work: Work, code: string) => accountOf(work, 'alipay', code)

/** The phone number that a carrier has vouched for. */
export const carrierNumber = (work: Work, access_token: string) => redeem(work, 'carrier', access_token)

import { randomInt } from 'node:crypto'
import { and, eq, gt, lte } from 'drizzle-orm'
import { Refusal } from '../../answer'
import type { Work } from '../../database'
import { countUse, forgiveUse } from '../../limits'
import { sendSms } from '../../phones/sms'
import type { OpenContext } from '../../serve'
import { captchas } from '../../tables/captchas'

const MINUTES = 5

export function checkMobile(mobile: string) {
  if (!/^1[3-9]\d{9}$/.test(mobile)) throw new Refusal('手机号不正确')
}

/** What the login page asks a code for. */
export const SIGN_IN = 'rlogin'

/**
 * Anybody can have codes sent to a number. Those that sign its owner in are counted by themselves: whoever uses them up
 * by asking keeps sending the owner one that works.
 */
function sendingTo(mobile: string, event: string) {
  const number = event === SIGN_IN ? mobile : `${mobile} signed in`
  return { codesInARow: number, codesToNumber: number }
}

/** What a code for a single game card serves, so that it proves nothing for another. */
export const forCard = (event: string, card_id: number) => `${event} ${card_id}`

/** Sends a code that serves one purpose (`event`) of one number. */
export function sendCaptcha(context: OpenContext, mobile: string, event: string) {
  checkMobile(mobile)
  countUse({ ...sendingTo(mobile, event), codesFromAddress: context.address })

  // From 1000 up: a number field would lose a leading 0.
  const code = String(randomInt(1000, 10000))
  const captcha = { code, expires_at: context.now + MINUTES * 60 }
  context.db
    .insert(captchas)
    .values({ mobile, event, ...captcha })
    .onConflictDoUpdate({ target: [captchas.mobile, captchas.event], set: captcha })
    .run()
  sendSms(context, mobile, `【Wenlo交友】验证码${code}，${MINUTES}分钟内有效，请勿告诉他人。`, code)
}

/** Uses a code up, or refuses. Wrong guesses count for the number, whichever code they were at. */
export function redeemCaptcha(
  { db, now, address }: OpenContext,
  mobile: string,
  event: string,
  code: string,
) {
  const own = and(eq(captchas.mobile, mobile), eq(captchas.event, event))
  const captcha = db
    .select()
    .from(captchas)
    .where(and(own, gt(captchas.expires_at, now)))
    .get()
  if (!captcha) throw new Refusal('验证码已失效，请重新获取')

  const guess = {
    codeGuessesByAddress: `${mobile} ${address}`,
    codeGuesses: mobile,
    guessesFromAddress: address,
  }
  countUse(guess)
  if (captcha.code !== code) throw new Refusal('验证码不正确')
  forgiveUse({ ...guess, ...sendingTo(mobile, event) })
  db.delete(captchas).where(own).run()
}

export function forgetCaptchas({ db, now }: Work) {
  db.delete(captchas).where(lte(captchas.expires_at, now)).run()
}

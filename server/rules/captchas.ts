import { randomInt } from 'node:crypto'
import { and, eq, lte } from 'drizzle-orm'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { sendSms } from '../outside/sms'
import { captchas } from '../tables/captchas'

const MINUTES = 5
const TRIES = 5

export function checkMobile(mobile: string) {
  if (!/^1[3-9]\d{9}$/.test(mobile)) throw new Refusal('手机号不正确')
}

/** Sends a code that serves one purpose (`event`) of one number. */
export function sendCaptcha(work: Work, mobile: string, event: string) {
  checkMobile(mobile)
  // From 1000 up: a number field would lose a leading 0.
  const code = String(randomInt(1000, 10000))
  const captcha = { code, tries_left: TRIES, expires_at: work.now + MINUTES * 60 }
  work.db
    .insert(captchas)
    .values({ mobile, event, ...captcha })
    .onConflictDoUpdate({ target: [captchas.mobile, captchas.event], set: captcha })
    .run()
  sendSms(work, mobile, `【Wenlo交友】验证码${code}，${MINUTES}分钟内有效，请勿告诉他人。`, code)
}

/**
 * Uses a code up, or tells why it does not hold. Return that refusal instead of throwing it:
 * the wrong guess must be remembered.
 */
export function refuseCaptcha({ db, now }: Work, mobile: string, event: string, code: string) {
  const own = and(eq(captchas.mobile, mobile), eq(captchas.event, event))
  const captcha = db.select().from(captchas).where(own).get()
  if (!captcha || captcha.expires_at <= now || !captcha.tries_left)
    return new Refusal('验证码已失效，请重新获取')

  if (captcha.code !== code) {
    db.update(captchas)
      .set({ tries_left: captcha.tries_left - 1 })
      .where(own)
      .run()
    return new Refusal('验证码不正确')
  }
  db.delete(captchas).where(own).run()
}

export function forgetCaptchas({ db, now }: Work) {
  db.delete(captchas).where(lte(captchas.expires_at, now)).run()
}

import { eq } from 'drizzle-orm'
import { Refusal } from '../../answer'
import type { Context } from '../../serve'
import { users } from '../../tables/users'
import { userByMobile } from './accounts'
import { checkMobile, redeemCaptcha } from './captchas'
import { countChange } from '../profileChanges'

/** Gives the user another phone number, which a code proves that was sent for `event`. */
export function changeMobile(context: Context, mobile: string, event: string, captcha: string) {
  const { db, user } = context
  checkMobile(mobile)
  if (mobile === user.mobile) return
  redeemCaptcha(context, mobile, event, captcha)
  // Only whoever has the number learns that it is taken.
  if (userByMobile(db, mobile)) throw new Refusal('该手机号已绑定其他账号！')
  countChange(context, user, 'mobile')
  db.update(users).set({ mobile }).where(eq(users.id, user.id)).run()
}

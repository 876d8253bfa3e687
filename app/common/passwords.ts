import { paymentPasswordRefusal } from '#contract/shop/account'
import { showToast } from '@/kit/messages'

/** Whether a password has 6 to 16 letters and digits, some of each. The user learns why not. */
export function VerifyPassword(password: string) {
  const refusal = paymentPasswordRefusal(password)
  showToast(refusal, { duration: 3000 })
  return !refusal
}

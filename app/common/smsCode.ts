import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import { showToast } from '@/kit/messages'
import { useCountdown } from './countdown'
import { $http } from './http'

/** Sends codes to phone numbers, and counts down the seconds until the next one. Without a code there is no wait. */
export function useSmsCode(rest: number) {
  const { left, start } = useCountdown()

  async function send(asked: Sent<AppCalls['user/sendcaptcha']>) {
    start(rest)
    let isSent = false
    try {
      const { code, msg } = await $http('user/sendcaptcha', 'post', asked)
      isSent = code === 1
      showToast(msg)
    } finally {
      if (!isSent) start(0)
    }
  }
  return { left, send }
}

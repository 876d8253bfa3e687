import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import { showToast } from '@/kit/messages'
import { useCountdown } from './countdown'
import { $http } from './http'

/**
 * Sends codes to phone numbers, and counts down the seconds until the next one. What never reached the server starts no
 * wait; a refusal does only with `evenRefused`.
 */
export function useSmsCode(rest: number, evenRefused = false) {
  const { left, start } = useCountdown()

  async function send(asked: Sent<AppCalls['user/sendcaptcha']>) {
    start(rest)
    let rests = false
    try {
      const { code, msg } = await $http('user/sendcaptcha', 'post', asked)
      rests = code === 1 || evenRefused
      showToast(msg)
    } finally {
      if (!rests) start(0)
    }
  }
  return { left, send }
}

import type { Answer } from '#contract/call'
import type { CarrierProof } from '#contract/signIn'
import type { UserInfo } from '#contract/user'
import { useBusy } from '@/common/busy'
import { $http } from '@/common/http'
import { showToast, withMask } from '@/kit/messages'
import { authoriseWechat } from '@/kit/oauth'
import { enter } from './enter'

// The ways to sign in. Each tells the user what is wrong, or ends on the own page.

/** Sends what proves the user. Without a `failure` text the server says itself what is wrong. */
const { busy: logining, run: signIn } = useBusy(
  (send: () => Promise<Answer<UserInfo | { userinfo: UserInfo }>>, failure?: string) =>
    withMask('正在登录···', async () => {
      const { code, data, msg } = await send()
      if (code === 1) await enter('userinfo' in data ? data.userinfo : data)
      else showToast(failure ?? msg)
    }),
)
export { logining }

export function phoneCaptchaLogin(mobile: string, captcha: string) {
  if (!/^1[3-9]+\d{9}$/.test(mobile)) return showToast('手机号不正确!')
  return signIn(() => $http('user/captchalogin', 'post', { mobile, captcha }))
}

/** The password arrives enciphered. */
export const toLogin = (account: string, password: string) =>
  signIn(() => $http('user/login', 'post', { account, password }))

export async function wechatLogin() {
  const code = await withMask('申请获取微信授权..', authoriseWechat).catch((error: Error) =>
    showToast(error.message, { icon: 'error', mask: true, duration: 1000 }),
  )
  if (code) await signIn(() => $http('user/appwxlogin', 'get', { code }), '登录失败')
}

export const univerify = (proof: CarrierProof) =>
  signIn(() => $http('user/univerify', 'post', proof), '登录失败')

import type { DataOf, Answer, Sent } from '#contract/call'
import type { signInCalls } from '#contract/signIn'
import { appServer } from '@/settings'
import { device } from './device'
import { askOutside } from './messages'
import { request } from './request'

type Calls = typeof signInCalls

/** Asks a service that knows who holds this phone. Rejects with a message for the user. */
async function prove<From extends keyof Calls>(from: From, sent: Sent<Calls[From]>) {
  const { data } = await request(`${appServer}/outside/sign-in/${from}`, {
    method: 'POST',
    data: sent,
    header: { 'content-type': 'application/json' },
  })
  const answer = data as Answer<DataOf<Calls[From]>>
  if (answer.code !== 1) throw new Error(answer.msg)
  return answer.data
}

/** WeChat asks its user, then gives a code that works once. Rejects with a message for the user. */
export async function authoriseWechat() {
  if (!device.wechat) throw new Error('请先安装并登录微信')
  const allowed = await askOutside({
    app: '微信',
    title: 'Wenlo交友 申请使用',
    text: `你的微信账号“${device.wechat}”`,
    choices: [
      { text: '允许', value: true },
      { text: '拒绝', value: false },
    ],
  })
  if (!allowed) throw new Error('已取消微信授权')
  return (await prove('wechat', { account: device.wechat })).code
}

/** How the carrier's page looks. */
export interface UniverifyStyle {
  backgroundColor: string
  backgroundImage: string
  icon: { path: string }
  phoneNum: { color: string }
  slogan: { color: string }
  authButton: { title: string; normalColor: string; textColor: string }
  otherLoginButton: { title: string; textColor: string }
  privacyTerms: {
    defaultCheckBoxState: boolean
    textColor: string
    termsColor: string
    prefix: string
    suffix: string
    fontSize: number
    privacyItems: { title: string; url: string }[]
  }
}

/** A carrier knows the number of a phone that is online through its SIM. */
export const offersCarrier = () => device.sim !== '' && device.mobile_data && device.network

export const proveNumber = () => prove('carrier', { mobile: device.sim })

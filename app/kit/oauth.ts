import type { Answer } from '#contract/call'
import type { signInCalls } from '#contract/signIn'
import { device } from './device'
import { askOutside } from './messages'
import { callerOf } from './services'

const askWhoHolds = callerOf<typeof signInCalls>('sign-in')

function proofIn<Proof>(answer: Answer<Proof>) {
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
  return proofIn(await askWhoHolds('wechat', { account: device.wechat })).code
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

/** Rejects with a message for the user. */
export const proveNumber = async () => proofIn(await askWhoHolds('carrier', { mobile: device.sim }))

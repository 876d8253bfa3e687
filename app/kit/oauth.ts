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

async function allows(app: '微信' | '支付宝', account: string) {
  if (!account) throw new Error(`请先安装并登录${app}`)
  return askOutside({
    app,
    title: 'Wenlo交友 申请使用',
    text: `你的${app}账号“${account}”`,
    choices: [
      { text: '允许', value: true },
      { text: '拒绝', value: false },
    ],
  })
}

/** WeChat asks its user, then gives a code that works once. Rejects with a message for the user. */
export async function authoriseWechat() {
  if (!(await allows('微信', device.wechat))) throw new Error('已取消微信授权')
  return proofIn(await askWhoHolds('wechat', { account: device.wechat })).code
}

/** Alipay does the same for the app that asks. Without a code its user has refused. */
export async function authoriseAlipay(
  asked: Record<'appId' | 'scheme' | 'scope' | 'state', string>,
): Promise<{ auth_code?: string }> {
  if (!(await allows('支付宝', device.alipay))) return {}
  return proofIn(await askWhoHolds('alipay', { ...asked, account: device.alipay }))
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
export const offersCarrier = () => device.mobile !== '' && device.mobile_data && device.network

/** Rejects with a message for the user. */
export const proveNumber = async () => proofIn(await askWhoHolds('carrier', { mobile: device.mobile }))

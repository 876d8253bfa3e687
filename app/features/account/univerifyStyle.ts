import type { UniverifyStyle } from '@/kit/oauth'
import { appServer } from '@/settings'
import backgroundImage from '@/static/bg.png'
import logo from '@/static/logo200.png'

export const univerifyStyle: UniverifyStyle = {
  backgroundColor: '#fff',
  backgroundImage,
  icon: { path: logo },
  phoneNum: { color: 'var(--ink)' },
  slogan: { color: 'var(--ink-faint)' },
  authButton: { title: '本机号码一键登录', normalColor: 'var(--brand)', textColor: '#fff' },
  otherLoginButton: { title: '其他登录方式', textColor: 'var(--ink-soft)' },
  privacyTerms: {
    defaultCheckBoxState: false,
    textColor: 'var(--ink-soft)',
    termsColor: 'var(--brand)',
    prefix: '我已阅读并同意',
    suffix: '并使用本机号码登录',
    fontSize: 12,
    privacyItems: [
      { title: '用户服务协议', url: `${appServer}/policy/wenlo-agreement.html` },
      { title: '隐私政策', url: `${appServer}/policy/wenlo-privacy.html` },
    ],
  },
}

import type { UniverifyStyle } from '@/kit/oauth'
import { appServer } from '@/settings'
import backgroundImage from '@/static/bg.png'
import logo from '@/static/logo200.png'

export const univerifyStyle: UniverifyStyle = {
  backgroundColor: '#fff',
  backgroundImage,
  icon: { path: logo },
  phoneNum: { color: '#1f2329' },
  slogan: { color: '#9ba1ad' },
  authButton: { title: '本机号码一键登录', normalColor: '#5b5fef', textColor: '#fff' },
  otherLoginButton: { title: '其他登录方式', textColor: '#636975' },
  privacyTerms: {
    defaultCheckBoxState: false,
    textColor: '#636975',
    termsColor: '#5b5fef',
    prefix: '我已阅读并同意',
    suffix: '并使用本机号码登录',
    fontSize: 12,
    privacyItems: [
      { title: '用户服务协议', url: `${appServer}/policy/wenlo-agreement.html` },
      { title: '隐私政策', url: `${appServer}/policy/wenlo-privacy.html` },
    ],
  },
}

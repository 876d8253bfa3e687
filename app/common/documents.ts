import { visit } from './navigation'

/** The documents of the app server by code: the title of the page and the path of the document. */
export const documents = {
  agreement: { title: '用户协议', path: 'policy/wenlo-agreement.html' },
  policy: { title: '隐私政策', path: 'policy/wenlo-privacy.html' },
  obtainInfo: { title: '个人信息收集明细', path: 'policy/wenlo-obtainInfo.html' },
  agreementRule: { title: '用户行为规范', path: 'policy/norm/user-norm.html' },
  mentorRule: { title: '导师行为规范', path: 'policy/norm/mentor-norm.html' },
  communityRule: { title: '社区行为规范', path: 'policy/norm/community-norm.html' },
  voiceroomRule: { title: '语音室规范', path: 'policy/norm/voice-norm.html' },
  recharge: { title: '用户充值服务协议', path: 'policy/norm/recharge-agreement.html' },
  usersetmodule: { title: '用户设置', path: 'policy/operating/userset.html' },
  'o-introduction': { title: '功能介绍', path: 'operation/user/o-introduction.html' },
  'o-starcoins': { title: '虚拟币获取/使用', path: 'operation/user/o-starcoins.html' },
  'o-tutor': { title: '导师说明', path: 'operation/user/o-tutor.html' },
  'o-voicechat': { title: '语音聊天相关', path: 'operation/user/o-voicechat.html' },
  'o-group': { title: '群功能说明', path: 'operation/user/o-group.html' },
  'o-problem': { title: '用户问题解答', path: 'operation/user/o-problem.html' },
  'o-edition': { title: '版本更新说明', path: 'operation/user/o-edition.html' },
  'o-soundlab': { title: '语音室', path: 'operation/team/o-soundlab.html' },
  'o-area': { title: '地区代理', path: 'operation/team/o-area.html' },
  'o-city': { title: '城市代理', path: 'operation/team/o-city.html' },
  'o-decommend': { title: '如何获得推荐收益?', path: 'operation/user/o-decommend.html' },
}

export type DocumentCode = keyof typeof documents

export const openDocument = (code: DocumentCode) => visit('/pages/set/rule', { query: { code } })

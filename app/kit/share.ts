import { device } from './device'
import { askOutside } from './messages'

/** Where in WeChat a message goes: to a chat, or to the moments of all friends. */
export type WechatScene = 'WXSceneSession' | 'WXSceneTimeline'

export interface WechatMessage {
  kind: 'web' | 'text' | 'image' | 'music' | 'video'
  title: string
  summary: string
  /** What a tap on the message opens. */
  href: string
  /** The picture of a web page, or the one that is shared. */
  imageUrl?: string
  /** The address of the sound or video itself. */
  mediaUrl?: string
}

const scenes = { WXSceneSession: '发送给朋友', WXSceneTimeline: '分享到朋友圈' }

/** Hands a message to WeChat. Resolves true once its user has sent it. */
export async function shareToWechat(scene: WechatScene, { title, summary, href, imageUrl }: WechatMessage) {
  if (!device.wechat) return false
  return askOutside({
    app: '微信',
    title: scenes[scene],
    text: [title, summary, href].filter(Boolean).join('\n'),
    picture: imageUrl,
    choices: [
      { text: '发送', value: true },
      { text: '取消', value: false },
    ],
  })
}

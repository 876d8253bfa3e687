import { serverUrl } from '@/common/mediaUrl'

const icon = (name: string) => serverUrl(`assets/play/share/${name}.png`)

/** Where things are shared to. `type` 1 and 2 are WeChat's; the others are not open yet. */
export const shareList = [
  { type: 1, icon: icon('icon_weixin'), text: '微信好友' },
  { type: 2, icon: icon('icon_pengyouquan'), text: '朋友圈' },
  { type: 3, icon: icon('icon_qq'), text: 'QQ好友' },
  { type: 4, icon: icon('icon_QQkongjian'), text: 'QQ空间' },
  { type: 5, icon: icon('icon_weibo'), text: '微博' },
  { type: 6, icon: icon('ic_xiaochengxu'), text: '小程序' },
  { type: 7, icon: icon('icon_more'), text: '小程序' },
]

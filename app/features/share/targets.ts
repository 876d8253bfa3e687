const icons = 'assets/play/share'

/** Where things are shared to. `type` 1 and 2 are WeChat's; the others are not open yet. */
export const shareList = [
  { type: 1, icon: `${icons}/icon_weixin.png`, text: '微信好友' },
  { type: 2, icon: `${icons}/icon_pengyouquan.png`, text: '朋友圈' },
  { type: 3, icon: `${icons}/icon_qq.png`, text: 'QQ好友' },
  { type: 4, icon: `${icons}/icon_QQkongjian.png`, text: 'QQ空间' },
  { type: 5, icon: `${icons}/icon_weibo.png`, text: '微博' },
  { type: 6, icon: `${icons}/ic_xiaochengxu.png`, text: '小程序' },
  { type: 7, icon: `${icons}/icon_more.png`, text: '小程序' },
]

import IconAlipay from '~icons/mingcute/alipay-fill'
import IconWechat from '~icons/mingcute/wechat-pay-fill'
import { ALIPAY, WECHAT } from './pay'

// The payment apps as users know them, with the pay type of each.

export const alipay = { value: ALIPAY, name: '支付宝', icon: IconAlipay, color: '#1677ff' }
export const wechat = { value: WECHAT, name: '微信', icon: IconWechat, color: '#07c160' }

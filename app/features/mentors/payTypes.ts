import StarCoin from '@/components/StarCoin.vue'
import { ALIPAY, WECHAT } from '@/features/money/pay'
import IconAlipay from '~icons/mingcute/alipay-fill'
import IconWechat from '~icons/mingcute/wechat-pay-fill'

/** How a mentor's service can be paid, by the code that its order carries. `app` names the payment app for `payOrder`. */
export const payTypeArray = [
  { name: '星币', icon: StarCoin, color: '', app: 0 },
  { name: '微信', icon: IconWechat, color: '#07c160', app: WECHAT },
  { name: '支付宝', icon: IconAlipay, color: '#1677ff', app: ALIPAY },
]

import StarCoin from '@/components/StarCoin.vue'
import { alipay, wechat } from '@/features/money/paymentApps'

/** How a mentor's service can be paid, by the code that its order carries. `value` is the pay type for `payOrder`. */
export const payTypeArray = [{ value: 0, name: '星币', icon: StarCoin, color: '' }, wechat, alipay]

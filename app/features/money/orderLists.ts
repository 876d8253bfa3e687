import IconOther from '~icons/mingcute/bill-fill'
import IconVoice from '~icons/mingcute/phone-call-fill'
import IconGift from '~icons/mingcute/gift-fill'
import IconTask from '~icons/mingcute/task-2-fill'
import IconWallet from '~icons/mingcute/wallet-4-fill'

const movements = ['收入订单', '支出订单'] as const

/** The order lists by their codes. */
export const orderLists = {
  1: {
    path: 'rechage',
    title: '充值提现',
    subtitle: '我的订单和提现订单记录!',
    tags: ['充值订单', '提现订单'],
    icon: IconWallet,
    colour: '#f5a623',
  },
  2: {
    path: 'voice',
    title: '语音订单',
    subtitle: '语音相关产生的订单记录!',
    tags: movements,
    icon: IconVoice,
    colour: '#2fbf9b',
  },
  3: {
    path: 'imgtext',
    title: '图文订单',
    subtitle: '图文交互产生的订单记录!',
    tags: movements,
    icon: IconGift,
    colour: '#f0628f',
  },
  4: {
    path: 'task',
    title: '任务订单',
    subtitle: '任务相关产生的订单记录!',
    tags: movements,
    icon: IconTask,
    colour: '#ff8a5c',
  },
  5: {
    path: 'other',
    title: '其他订单',
    subtitle: '其他相关产生的订单记录!',
    tags: movements,
    icon: IconOther,
    colour: '#6f7bff',
  },
}

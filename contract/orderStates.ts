/** The states of a mentor order. */
export const OrderState = {
  unpaid: -1,
  waiting: 0,
  accepted: 1,
  completed: 2,
  rated: 3,
  cancelled: -2,
  refused: -3,
  complained: -4,
  examined: -5,
  /** A complaint was settled. */
  settled: -6,
} as const

/** While an order has one of these, somebody's money waits for the outcome. */
export const openOrderStates = [
  OrderState.waiting,
  OrderState.accepted,
  OrderState.complained,
  OrderState.examined,
]

export const orderStateTexts: Record<number, string> = {
  [OrderState.refused]: '已拒绝',
  [OrderState.cancelled]: '已取消',
  [OrderState.unpaid]: '待支付',
  [OrderState.waiting]: '待接单',
  [OrderState.accepted]: '已接单',
  [OrderState.completed]: '已完成',
  [OrderState.rated]: '已评价',
  [OrderState.complained]: '已投诉',
  [OrderState.examined]: '投诉处理中',
  [OrderState.settled]: '已完成',
}

/** What a mentor can say to a buyer whose order is refused. A phone sends the place in this list, counted from 1. */
export const refuseArray = [
  '感谢下单,现在有些不方便!',
  '不好意思,现在有些不方便!',
  '我太菜了,不想拖累你!',
  '你是不是吃饭了,有点重,本神水平有限!',
  '对不起,你是个好人!',
  'WIFI走丢了,流量去找它了!',
  '手机电量不足,NO POWER!',
]

import { OrderList, orderListCalls } from '#contract/orderLists'
import { coinMovements, orderList } from '../rules/money/orderLists'
import { serve } from '../serve'

export const orderLists = serve(orderListCalls, {
  'order/orderlist': ({ db, user }, { code, in_out, order_state, total: _, ...paging }) => {
    const wanted = { code, outgoing: in_out === 1 }
    if (code === OrderList.voice) return coinMovements(db, user, wanted, paging)
    return orderList(db, user, { ...wanted, state: order_state === '' ? undefined : order_state }, paging)
  },
})

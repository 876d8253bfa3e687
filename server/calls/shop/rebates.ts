import { payoutCalls, rebateCalls } from '#contract/shop/rebates'
import { accepted } from '../../answer'
import { expectSelf } from '../../rules/account/accounts'
import { balanceOf } from '../../rules/money/ledger'
import { once } from '../../rules/money/purchases'
import { appliedFor, applyForPayout, payoutsIn, shopOrders } from '../../rules/shop/rebates'
import { serve } from '../../serve'
import { jdOrder, pddOrder, tbOrder } from '../../shop/orderRecords'

export const rebates = serve(rebateCalls, {
  'account/orderrecord': ({ db, user, origin }) => {
    const orders = shopOrders(db, user)
    const of = (shop: string) => orders.filter((order) => order.shop === shop)
    return {
      pdd_order: of('pdd').map((order) => pddOrder(order, origin)),
      tb_order: of('tb').map((order) => tbOrder(order, origin)),
      jd_order: of('jtt').map((order) => jdOrder(order, origin)),
      balance: balanceOf(db, user, 'rebates') / 100,
      tx: appliedFor(db, user) / 100,
    }
  },

  'account/applylist': (context, { uid, status }) => {
    expectSelf(context, uid)
    return payoutsIn(context.db, context.user, status).map(({ money, status, created_at }) => ({
      money: money / 100,
      status,
      createtime: created_at,
    }))
  },
})

/** The one call of the shop pages that the app server answers. */
export const rebatePayouts = serve(payoutCalls, {
  'account/applymoney': (context, { purchase_id, money, uid }) => {
    expectSelf(context, uid)
    once(context, purchase_id, () => applyForPayout(context, context.user, money))
    return accepted('申请已提交，请等待审核')
  },
})

import { z } from 'zod'
import { call, type PagedData } from './call'
import { flag, paging, whole } from './fields'
import type { Currency } from './money'

/** The order lists, by the number that they are asked for with. */
export const OrderList = { recharge: 1, voice: 2, imgtext: 3, task: 4, other: 5 } as const

interface Listed {
  /** Unique within a list. */
  id: string
  createtime: number
}

/** An order, or a movement of money that no order stands behind. */
export interface OrderListRow extends Listed {
  trade_no: string
  /** 0 unpaid, 1 completed, 2 neither: it was refused. */
  state: number
  title: string
  /** In coins of that currency. */
  money: number
  currency: Currency
}

/** What the voice list shows instead: a balance before and after, in star coins. */
export interface CoinLedgerRow extends Listed {
  before: number
  after: number
  memo: string
}

export const orderListCalls = {
  'order/orderlist': call<PagedData<OrderListRow | CoinLedgerRow>>()({
    ...paging,
    total: whole.optional(),
    code: whole.pipe(z.enum(OrderList)),
    /** 0 money that came in, 1 money that went out. */
    in_out: flag,
    /** A `state`, or the empty text for all. */
    order_state: z.union([z.literal(''), flag]).default(''),
  }),
}

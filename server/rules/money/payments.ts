import { and, eq, isNotNull } from 'drizzle-orm'
import type { Work } from '../../database'
import { countOf } from '../../queries'
import { type Recharge, recharges } from '../../tables/recharges'
import { placePaidOrder } from '../mentors/ordering'
import { bookCoins, unpaidOrder } from './recharges'

/**
 * What follows from a payment, once its coins are on the receiver's balance, by the `goods` of the order. A refusal
 * leaves the order unpaid, and its payer keeps the money. To sell something else, add its name to the table
 * `recharges`, make the order with `orderPayment`, and say here what the coins are spent on.
 */
const deliver: Record<Recharge['goods'], (work: Work, order: Recharge) => void> = {
  coins: () => {
    // They stay on the balance.
  },
  mentor_order: (work, { trade_no }) => placePaidOrder(work, trade_no),
}

/**
 * Does so once; only the payment service may say that an order was paid. It says so again when our answer was lost.
 */
export function confirmPayment(work: Work, trade_no: string) {
  if (countOf(work.db, recharges, and(eq(recharges.trade_no, trade_no), isNotNull(recharges.paid_at)))) return
  const order = unpaidOrder(work.db, trade_no)
  work.db.update(recharges).set({ paid_at: work.now }).where(eq(recharges.trade_no, trade_no)).run()
  bookCoins(work, order)
  deliver[order.goods](work, order)
}

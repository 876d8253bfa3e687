import { and, eq, lte } from 'drizzle-orm'
import type { Work } from '../../database'
import type { Context } from '../../serve'
import { purchases } from '../../tables/purchases'

/** Whoever finds a draft whose answer got lost may send it again days later. */
const KEPT = 7 * 86_400

/**
 * Does what a user pays for once for each name that the phone gives it, and answers the same again when the first
 * answer was lost. A refusal is not kept: the same purchase goes through once there is enough money.
 *
 * Some purchases have only begun with the answer: an order waits for its payment, a red packet for its letter. For these
 * `giveUp` tells whether the user has changed their mind since, and takes back what was begun.
 */
export function once<Result extends string | number | object>(
  context: Context,
  purchase_id: string,
  buy: () => Result,
  giveUp?: (begun: Result) => boolean,
): Result {
  const { db, now, user } = context
  if (!purchase_id) return buy()
  const own = and(eq(purchases.user_id, user.id), eq(purchases.purchase_id, purchase_id))
  const known = db.select().from(purchases).where(own).get()
  if (known && !giveUp?.(known.answer as Result)) {
    context.repeat = true
    return known.answer as Result
  }
  const answer = buy()
  const row = { user_id: user.id, purchase_id, answer, created_at: now }
  const target = [purchases.user_id, purchases.purchase_id]
  db.insert(purchases).values(row).onConflictDoUpdate({ target, set: row }).run()
  return answer
}

export function forgetPurchases({ db, now }: Work) {
  db.delete(purchases)
    .where(lte(purchases.created_at, now - KEPT))
    .run()
}

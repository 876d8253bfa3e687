import { and, asc, eq, gt } from 'drizzle-orm'
import type { Coupon } from '#contract/stars'
import type { Work } from '../database'
import { coupons } from '../tables/stars'
import type { User } from '../tables/users'
import { shopItem } from './starShop'

/** What a full round of signing in brings. */
const GIFT_COUPON = 1

export function giveCoupon({ db, now }: Work, user: User) {
  const endtime = now + shopItem(GIFT_COUPON).use_day * 86_400
  db.insert(coupons).values({ user_id: user.id, item_id: GIFT_COUPON, createtime: now, endtime }).run()
}

/** The coupons that still hold, the next to end first. */
export function couponsOf({ db, now }: Work, user: User): Coupon[] {
  return db
    .select()
    .from(coupons)
    .where(and(eq(coupons.user_id, user.id), gt(coupons.endtime, now)))
    .orderBy(asc(coupons.endtime))
    .all()
    .map(({ id, item_id, createtime, endtime }) => {
      const { icon, title } = shopItem(item_id)
      return { id, icon, title, createtime, endtime }
    })
}

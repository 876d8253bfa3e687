import { and, asc, eq, gt } from 'drizzle-orm'
import type { Coupon } from '#contract/stars'
import type { Work } from '../../database'
import { coupons } from '../../tables/stars'
import type { User } from '../../tables/users'
import { shopItem } from './starShop'

/** Gives a user an item of the star shop. It holds from now on. */
export function giveCoupon({ db, now }: Work, user: User, item_id: number) {
  const item = shopItem(item_id)
  const endtime = now + item.use_day * 86_400
  db.insert(coupons).values({ user_id: user.id, item_id, createtime: now, endtime }).run()
  return item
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

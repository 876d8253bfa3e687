import { countUse } from '../../limits'
import type { Context } from '../../serve'
import type { ShopKey } from '../../shop/goods'
import { shop_choices } from '../../tables/shop'

/** Keeps what a phone tells of a goods that its user has gone to buy. */
export function keepChoice({ db, now, user }: Context, shop: ShopKey, record: Record<string, unknown>) {
  countUse({ shopChoices: user.id })
  db.insert(shop_choices).values({ user_id: user.id, shop, record, created_at: now }).run()
}

import { randomBytes } from 'node:crypto'
import { and, eq } from 'drizzle-orm'
import type { Database } from '../../database'
import type { Context } from '../../serve'
import { shops } from '../../shop/catalogue'
import type { Goods, ShopKey } from '../../shop/goods'
import { shop_links } from '../../tables/shop'

const linkPage = (code: string, origin: string) => `${origin}/shop/go/${code}`

/** The goods of a link, and whoever earns by it. */
export function linkByCode(db: Database, code: string) {
  const link = db.select().from(shop_links).where(eq(shop_links.code, code)).get()
  const goods = link && shops[link.shop].find(link.goods)
  return link && goods ? { ...link, goods } : undefined
}

/** The goods that a text leads to: by anybody's link or by its own page. */
export function goodsInText(db: Database, text: string, shop: ShopKey) {
  const code = /\/shop\/go\/([\w-]+)/.exec(text)?.[1]
  const link = code ? linkByCode(db, code) : undefined
  if (link) return link.shop === shop ? link.goods : undefined
  const sku = new RegExp(`/shop/goods/${shop}/(\\d+)\\.html`).exec(text)?.[1]
  return sku ? shops[shop].find(sku) : undefined
}

/** The link of the user to a goods, always the same one. */
export function linkTo({ db, now, user, origin }: Context, shop: ShopKey, { sign: goods }: Goods) {
  const own = and(eq(shop_links.user_id, user.id), eq(shop_links.shop, shop), eq(shop_links.goods, goods))
  const known = db.select().from(shop_links).where(own).get()
  const code = known?.code ?? randomBytes(12).toString('base64url')
  if (!known) db.insert(shop_links).values({ code, user_id: user.id, shop, goods, created_at: now }).run()
  return linkPage(code, origin)
}

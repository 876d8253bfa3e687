import { type Context, Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { html } from 'hono/html'
import { type Database, transact } from './database'
import { type Html, htmlPage } from './htmlPage'
import { countUse } from './limits'
import { addressOf } from './media/addresses'
import { isTradeNumber, newTradeNumber } from './rules/money/ledger'
import { linkByCode } from './rules/shop/links'
import { placeShopOrder } from './rules/shop/rebates'
import { highest, shops } from './shop/catalogue'
import { type Goods, itemPage, type ShopKey, shopNames } from './shop/goods'
import { addressOfPhone, originOf } from './thisMachine'

const { pdd } = shops
/** What the banners of Pinduoduo's home lead to. */
const sales = [
  { title: '今日热卖', goods: pdd.all.toSorted(highest('sales')) },
  { title: '九块九包邮', goods: pdd.all.filter(({ finalPrice }) => finalPrice <= 9_90) },
  { title: '精选好货', goods: pdd.pick('chosen') },
]

/** In bytes. The form has one short field, and anybody on the web can send it. */
const LARGEST_FORM = 10_000

/** Stands in for the outside shops: what a promotion link opens, and where its goods are ordered. */
export const shopPages = (db: Database) =>
  new Hono()
    .get('/go/:code', (c) => {
      const link = linkByCode(db, c.req.param('code'))
      if (!link || link.goods.isGone) return missing(c)
      // A number for the order that this page can place: however often its button is tapped, it is one order.
      const order_sn = transact(db, newTradeNumber)
      return page(
        c,
        link.shop,
        link.goods.title,
        html`${about(link.goods)}
          <form method="post">
            <input type="hidden" name="order_sn" value="${order_sn}" />
            <button>下单 ${yuan(link.goods.finalPrice)}</button>
          </form>`,
      )
    })
    .post('/go/:code', bodyLimit({ maxSize: LARGEST_FORM, onError: missing }), async (c) => {
      const link = linkByCode(db, c.req.param('code'))
      const form = await c.req.parseBody().catch(() => undefined)
      const order_sn = form?.order_sn
      if (!link || link.goods.isGone || typeof order_sn !== 'string' || !isTradeNumber(order_sn))
        return missing(c)
      countUse({ shopOrders: addressOfPhone(c) })
      const { user_id, shop, goods } = link
      transact(db, (work) => placeShopOrder(work, user_id, shop, goods, order_sn))
      return page(
        c,
        shop,
        '下单成功',
        html`<section>
          <img src="${addressOf(goods.pictures[0]!, '')}" alt="" />
          <h1>下单成功</h1>
          <p>${goods.title}</p>
          <p>订单号 ${order_sn}</p>
          <p class="hint">返佣归这个链接的主人，可在 Wenlo交友 的返佣订单里查看。</p>
        </section>`,
      )
    })
    .get('/goods/:shop/:file{\\d+\\.html}', (c) => {
      const shop = c.req.param('shop') as ShopKey
      const goods = Object.hasOwn(shops, shop) && shops[shop].find(parseInt(c.req.param('file')))
      if (!goods || goods.isGone) return missing(c)
      return page(
        c,
        shop,
        goods.title,
        html`${about(goods)}
          <p class="hint">在 Wenlo交友 里搜索这件商品，用自己的链接购买才有返佣。</p>`,
      )
    })
    // The QR code of a goods, read by something else than the app.
    .get('/pages/product/product', (c) => {
      const goods = shops.pdd.find(c.req.query('goods_sign') ?? '')
      return goods ? c.redirect(itemPage(goods, 'pdd', originOf(c))) : missing(c)
    })
    .get('/sale/:place', (c) => {
      const sale = sales[Number(c.req.param('place')) - 1]
      if (!sale) return missing(c)
      const origin = originOf(c)
      return page(
        c,
        'pdd',
        sale.title,
        html`<h1>${sale.title}</h1>
          <ul>
            ${sale.goods.slice(0, 40).map(
              (one) =>
                html`<li>
                  <a href="${itemPage(one, 'pdd', origin)}">
                    <img src="${addressOf(one.pictures[0]!, '')}" alt="" loading="lazy" />
                    ${one.title}<br /><strong>${yuan(one.finalPrice)}</strong>
                  </a>
                </li>`,
            )}
          </ul>`,
      )
    })

const yuan = (cents: number) => `¥${(cents / 100).toFixed(2)}`

const about = ({ pictures, title, mall, finalPrice, listPrice, coupon }: Goods) =>
  html`<img src="${addressOf(pictures[0]!, '')}" alt="" />
    <p class="price"><strong>${yuan(finalPrice)}</strong> <del>${yuan(listPrice)}</del></p>
    ${coupon ? html`<p class="coupon">优惠券 ${yuan(coupon)} 已使用</p>` : ''}
    <h1>${title}</h1>
    <p>${mall}</p>`

const missing = (c: Context) => page(c, undefined, '商品已下架', html`<h1>商品已下架</h1>`, 404)

async function page(
  c: Context,
  shop: ShopKey | undefined,
  title: string,
  body: Html,
  status: 200 | 404 = 200,
) {
  const content = html`<header>演示商店${shop && `：代替${shopNames[shop]}`}，不会真的付款和发货</header>
    <main>${body}</main>`
  return c.html(await htmlPage(title, style, content), status)
}

const style = `
  body {
    min-height: 100vh; margin: 0; color: #1f2329; background: #f5f5f8; overflow-wrap: anywhere;
    font: 15px/1.6 system-ui, "PingFang SC", "Noto Sans SC", sans-serif;
  }
  header { padding: 10px 16px; color: #7a4b00; background: #fff1cc; font-size: 13px; text-align: center; }
  main { max-width: 480px; margin: 0 auto; padding: 16px 16px calc(96px + env(safe-area-inset-bottom)); }
  main > img { display: block; width: 100%; aspect-ratio: 1; border-radius: 16px; background: #fff; }
  h1 { margin: 12px 0 4px; font-size: 18px; line-height: 1.45; }
  p { margin: 4px 0; color: #636975; }
  strong { color: #e02e24; font-size: 18px; }
  .price { margin-top: 14px; }
  .price strong { font-size: 28px; }
  .coupon { display: inline-block; padding: 0 10px; color: #e02e24; background: #ffe9e7; border-radius: 12px; font-size: 13px; }
  .hint { margin-top: 16px; font-size: 13px; }
  section { margin-top: 24px; padding: 28px 20px; background: #fff; border-radius: 16px; text-align: center; text-wrap: balance; }
  section img { width: 120px; border-radius: 16px; }
  form {
    position: fixed; right: 0; bottom: 0; left: 0; padding: 10px 16px calc(10px + env(safe-area-inset-bottom));
    background: #fff;
  }
  button {
    display: block; width: 100%; max-width: 480px; margin: 0 auto; color: #fff; background: #e02e24; border: 0;
    border-radius: 25px; font: inherit; font-size: 17px; font-weight: 600; line-height: 50px; cursor: pointer;
  }
  ul { display: grid; grid-template-columns: 1fr 1fr; gap: 12px; margin: 12px 0; padding: 0; list-style: none; }
  li { overflow: hidden; background: #fff; border-radius: 14px; }
  li a { display: block; padding: 0 10px 10px; color: inherit; font-size: 13px; text-decoration: none; }
  li img { display: block; width: calc(100% + 20px); margin: 0 -10px 8px; aspect-ratio: 1; }
`

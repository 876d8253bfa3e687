import { taobaoCalls } from '#contract/shop/taobao'
import { timeOf } from '../../clock'
import { addressOf } from '../../media/addresses'
import { expectSelf } from '../../rules/account/accounts'
import { linkTo } from '../../rules/shop/links'
import { serve } from '../../serve'
import { categoryTree, expectGoods, highest, isIn, lowest, rowsOn, shops } from '../../shop/catalogue'
import type { Goods } from '../../shop/goods'
import type { Reader } from '../../shop/reader'
import { banners, hotWords } from '../../shop/showcase'
import { isBranded, tbGoods } from '../../shop/taobao'
import { keepChoice } from './choices'

const shop = shops.tb

interface Paging {
  pageId: number
  pageSize: number
}

type Order = (one: Goods, other: Goods) => number

const listed = (reader: Reader, goods: Goods[], { pageId, pageSize }: Paging, order?: Order) =>
  rowsOn(order ? goods.toSorted(order) : goods, pageId, pageSize).map((one) => tbGoods(reader, one))

// What the sort codes mean.
const orders: Record<number, Order> = {
  2: highest('sales'),
  5: lowest('finalPrice'),
  6: highest('finalPrice'),
}
const commissionOrders: Record<number, Order> = {
  1: highest('sales'),
  2: lowest('sales'),
  3: highest('commissionRate'),
  4: lowest('commissionRate'),
}
const packetOrders: Record<number, Order> = {
  3: highest('sales'),
  4: lowest('sales'),
  6: highest('redPacket'),
  5: lowest('redPacket'),
}

const within = (least: number, most: number) =>
  shop.all.filter(({ finalPrice }) => finalPrice >= least * 100 && finalPrice <= most * 100)

const cheap = [within(0, 5.9), within(0, 9.9), within(0, 19.9)]
const priceRanges = [within(10, 20), within(20, 40), within(40, Infinity)]

const brands = shop.all.filter(isBranded)
const exclusive = shop.pick('exclusive')
const cheapestEver = shop.pick('cheapest ever')
const shownLive = shop.pick('shown live')
const halfPrice = shop.all.filter(({ finalPrice, listPrice }) => finalPrice <= listPrice / 2)
const popular = shop.all.filter(({ sales }) => sales > 300).toSorted(highest('sales'))
const rewarding = popular.filter(({ commissionRate }) => commissionRate >= 150)
const withPacket = popular.filter(({ redPacket }) => redPacket)
/** What is sold off in each hour that a sale begins at. */
const sales = Array.from({ length: 12 }, (_, i) => shop.pick(`sale ${i}`))
const rankings: Record<number, Goods[]> = { 2: shop.pick('day'), 7: shop.pick('searched for') }
const ofThisHour = shop.pick('hour')

export const taobao = serve(taobaoCalls, {
  'dataoke/tbbanner': ({ origin }) =>
    banners.map(({ title, picture, background }, place) => ({
      topicId: place + 1,
      topicName: title,
      background,
      banner: [addressOf(picture, origin)],
    })),

  'dataoke/tbcategory': ({ origin }) =>
    categoryTree.map(({ id, name, picture, subcategories }) => ({
      cid: id,
      cname: name,
      cpic: addressOf(picture, origin),
      subcategories: subcategories.map(({ id, name, picture }) => ({
        subcid: id,
        subcname: name,
        scpic: addressOf(picture, origin),
      })),
    })),

  'dataoke/tbgoodslist': (reader, { cids, subcid, sort, brand, like, ...paging }) => {
    if (like) return listed(reader, shop.like(expectGoods('tb', like)), paging, orders[sort])
    const place = subcid || cids
    return listed(reader, brand ? brands.filter(isIn(place)) : shop.shelf(place), paging, orders[sort])
  },
  'dataoke/tbdu': (reader, { cids, sort, ...paging }) =>
    listed(reader, exclusive.filter(isIn(cids)), paging, orders[sort]),
  'dataoke/tbdi': (reader, { cids, sort, ...paging }) =>
    listed(reader, cheapestEver.filter(isIn(cids)), paging, orders[sort]),
  'dataoke/tbzhe': (reader, { cids, sort, ...paging }) =>
    listed(reader, halfPrice.filter(isIn(cids)), paging, orders[sort]),
  'dataoke/tbzhu': (reader, paging) => listed(reader, shownLive, paging),
  'dataoke/tbmiao': (reader, paging) => {
    const sale = Math.floor(Number(timeOf(reader.now).slice(11, 13)) / 2)
    const ddqTime = `${String(sale * 2).padStart(2, '0')}:00`
    return { ddqTime, goodsList: listed(reader, sales[sale]!, paging) }
  },
  // Without a choice the first tab is marked.
  'dataoke/tbbao': (reader, { cids, PriceCid, ...paging }) => {
    const goods = priceRanges[(PriceCid || 1) - 1] ?? []
    return listed(reader, goods.filter(isIn(cids)), paging, highest('sales'))
  },
  'dataoke/tbjiu': (reader, { nineCid, ...paging }) =>
    listed(reader, cheap[nineCid - 1] ?? cheap.at(-1)!, paging, nineCid > 0 ? undefined : highest('sales')),
  'dataoke/tbheight': (reader, { cid, sort, ...paging }) =>
    listed(reader, rewarding.filter(isIn(cid)), paging, commissionOrders[sort]),
  'dataoke/tbbuy': (reader, { sort, ...paging }) => listed(reader, withPacket, paging, packetOrders[sort]),

  'dataoke/tbrankinglist': (reader, { cid, rankType, ...paging }) =>
    listed(reader, (rankings[rankType] ?? ofThisHour).filter(isIn(cid)), paging, highest('sales')),
  'dataoke/tbbannergoodslist': (reader, { topicId, ...paging }) =>
    listed(reader, banners[topicId - 1]?.categories.flatMap(shop.shelf) ?? [], paging),

  'dataoke/tbsearchrecord': () => hotWords,
  'dataoke/tbrubbishsearch': (reader, { keyWords, pageSize }) =>
    listed(reader, shop.search(keyWords), { pageId: 1, pageSize }),

  'dataoke/tbdetail': (reader, { id, goodsId }) =>
    tbGoods(reader, expectGoods('tb', id || goodsId.replace(/^tb/, ''))),
  'dataoke/tblink': (context, { goodsId, externalId }) => {
    expectSelf(context, externalId.user_id, externalId.openid)
    const link = linkTo(context, 'tb', expectGoods('tb', goodsId.replace(/^tb/, '')))
    return { shortUrl: link, kuaiZhanUrl: link }
  },
  'dataoke/savegoods': (context, { userid, ...record }) => {
    expectSelf(context, userid)
    keepChoice(context, 'tb', record)
  },
})

import { jdCalls, type JdFlags, type OldJdAnswer, type OldJdGoods } from '#contract/shop/jd'
import { addressOf } from '../../media/addresses'
import { expectSelf } from '../../rules/account/accounts'
import { linkTo } from '../../rules/shop/links'
import { serve } from '../../serve'
import { categoryTree, expectGoods, highest, isIn, rowsOn, shops } from '../../shop/catalogue'
import type { Goods } from '../../shop/goods'
import { flagsOf, jdUnionGoods, jttGoods } from '../../shop/jd'
import { picturesFor, type Reader } from '../../shop/reader'
import { banners, hotWords } from '../../shop/showcase'
import { keepChoice } from './choices'

const shop = shops.jtt

interface Paging {
  pageIndex: number
  pageSize: number
}

const listed = (reader: Reader, goods: Goods[], { pageIndex, pageSize }: Paging) =>
  rowsOn(goods, pageIndex, pageSize).map((one) => jttGoods(reader, one))

const marked = (flag: keyof JdFlags) => shop.all.filter((goods) => flagsOf(goods)[flag] === 1)

/** The entries of the home. */
const entries = new Map([
  ['sift', shop.all.filter(({ sales }) => sales > 300)],
  ['nineSift', shop.all.filter(({ finalPrice }) => finalPrice <= 9_90)],
  ['collage', shop.pick('collage')],
  ['self', shop.pick('self')],
  ['bugGoods', marked('is_bug_goods')],
  ['goodShop', marked('is_good_shop')],
  ['flagShop', marked('is_flagship_store')],
  ['jdMarket', marked('is_jd_market')],
  ['import', marked('is_import')],
])
const subsidised = shop.pick('subsidy')
const flashSale = shop.pick('flash sale')

const rankings = new Map([
  ['discountReal', shop.pick('hour').toSorted(highest('sales'))],
  ['inOrderCount30Days', shop.all.toSorted(highest('sales'))],
  ['discountCount', shop.all.toSorted(highest('couponsTaken'))],
])

/** What the older service offers: some of it with a video. */
const filmed = shop.all.filter(({ video }) => video)
const oldGoods = [...filmed.slice(0, 3), ...shop.all.filter(({ video }) => !video).slice(0, 9)]

const findAll = (keyword: string, most: number) => shop.search(keyword).slice(0, most)

const oldRecord = (reader: Reader, goods: Goods): OldJdGoods => {
  const { priceInfo, ...record } = jdUnionGoods(reader, goods)
  const { lowestCouponPrice, lowestprice: lowestPrice } = priceInfo!
  return {
    ...record,
    // Its pages show both prices of every goods.
    priceInfo: { lowestCouponPrice: lowestCouponPrice || lowestPrice, lowestPrice },
    detailImages: record.imageInfo.imageList.map(({ url }) => url).join(),
    video_urls: goods.video ? [addressOf(goods.video, reader.origin)] : [],
  }
}

const oldAnswer = (data: OldJdGoods[]): OldJdAnswer =>
  JSON.stringify(data.length ? { code: 200, message: '', data } : { code: 404, message: '商品已下架', data })

export const jd = serve(jdCalls, {
  'jtt/jttbanner': (reader, { num }) =>
    banners.slice(0, num).map(({ picture, background, categories }) => ({
      banner_img: addressOf(picture, reader.origin),
      background,
      goods_info: jttGoods(reader, shop.shelf(categories[0]!)[0]!),
    })),

  'jtt/jttsupercategory': ({ origin }, { goods_type }) =>
    categoryTree
      .filter(({ id }) => !goods_type || id === goods_type)
      .map(({ id: parent_id, name, picture, subcategories }) => ({
        J_cid: parent_id,
        cname: name,
        cpic: addressOf(picture, origin),
        subcategories: subcategories.map(({ id, name, picture }) => ({
          subcid: id,
          subcname: name,
          scpic: addressOf(picture, origin),
          parent_id,
        })),
      })),

  'jtt/jttgoodslist': (reader, { keyword, eliteId, goods_type, goods_second_type, page, ...paging }) => {
    if (keyword !== undefined)
      return findAll(keyword, paging.pageSize).map((goods) => jttGoods(reader, goods))
    const place = goods_second_type || goods_type
    const goods = eliteId ? (entries.get(eliteId) ?? []).filter(isIn(place)) : shop.shelf(place)
    return listed(reader, goods, { ...paging, pageIndex: page ?? paging.pageIndex })
  },
  'jtt/subsidygoods': (reader, { goods_type, ...paging }) =>
    listed(reader, subsidised.filter(isIn(goods_type)), paging).map((goods) => ({
      ...goods,
      discount_price: goods.final_price,
    })),
  'jtt/jttsekill': (reader, { goods_type, ...paging }) =>
    listed(reader, flashSale.filter(isIn(goods_type)), paging),
  'jtt/jttrelated': (reader, { goods_id, ...paging }) =>
    listed(reader, shop.like(expectGoods('jtt', goods_id)), paging),
  'jtt/jtttodaytop': (reader, { eliteId, goods_second_type, ...paging }) =>
    listed(reader, (rankings.get(eliteId) ?? []).filter(isIn(goods_second_type)), paging),

  'jtt/jtthotsearch': () => hotWords,
  'jtt/jttsearch': (reader, { keyword, pageSize }) =>
    findAll(keyword, pageSize).map((goods) => jdUnionGoods(reader, goods)),
  'jtt/jttdetail': (reader, { keyword }) =>
    findAll(keyword, 1).map((goods) => ({ img_array: picturesFor(reader, goods) })),

  'jtt/jttgoodslink': (context, { gid, positionid, subUnionId }) => {
    if (subUnionId !== undefined) for (const id of [positionid, parseInt(subUnionId)]) expectSelf(context, id)
    return { link: linkTo(context, 'jtt', expectGoods('jtt', gid)) }
  },
  'jtt/jttleave': (context, { user_id, ...record }) => {
    if (user_id !== undefined) expectSelf(context, user_id)
    keepChoice(context, 'jtt', record)
  },

  'dravin/goods': (reader) => oldAnswer(oldGoods.map((goods) => oldRecord(reader, goods))),
  'dravin/detail': (reader, { skuid }) => {
    const goods = shop.find(skuid)
    return oldAnswer(goods ? [oldRecord(reader, goods)] : [])
  },
})

import { z } from 'zod'
import { call } from '../call'
import { nested, text, whole } from '../fields'
import { choice, page, rows } from './fields'

/** A goods as the Taobao data service describes it. Money is yuan. */
export interface TbGoods {
  /** The number of the record, and Taobao's own number of the goods. */
  id: number
  goodsId: string
  title: string
  dtitle: string
  mainPic: string
  /** After the coupon. */
  actualPrice: number
  originalPrice: number
  monthSales: number
  /** A red packet that comes with the goods. */
  returnCashAmount: number
  /** Addresses of pictures, joined by commas. */
  imgs: string
  /** Empty without a video. */
  video: string
  /** Price and former price: 0.79. */
  discounts: number
  /** Percent. */
  commissionRate: number
  couponPrice: number
  couponTotalNum: number
  couponReceiveNum: number
  /** "2026-05-01 00:00:00" */
  couponStartTime: string
  couponEndTime: string
  /** The level of the shop. */
  couponConditions: string
  shopName: string
  /** May be empty. */
  brandName: string
  descScore: number
  shipScore: number
  serviceScore: number
  desc: string
  tbcid: number
  itemLink: string
  xid: string
  specialId: string
  channelId: string
}

interface TbCategory {
  cid: number
  cname: string
  cpic: string
  subcategories: { subcid: number; subcname: string; scpic: string }[]
}

interface TbBanner {
  topicId: number
  topicName: string
  banner: string[]
  background: string
}

interface TbLink {
  /** Opens Taobao's app. */
  shortUrl: string
  /** The same goods on the web. */
  kuaiZhanUrl: string
}

const paging = { pageId: page, pageSize: rows }
const list = call<TbGoods[]>()

export const taobaoCalls = {
  'dataoke/tbbanner': call<TbBanner[]>()({}),
  'dataoke/tbcategory': call<TbCategory[]>()({}),

  // Sort codes, where a list has no others: 2 most sold first, 5 cheapest first, 6 dearest first.
  'dataoke/tbgoodslist': list({
    ...paging,
    pageIndex: page,
    cids: choice,
    subcid: choice,
    sort: choice,
    /** 1: goods of known brands only. */
    brand: choice,
    /** The number of a goods: those that are like it, instead of a category. */
    like: choice,
  }),
  'dataoke/tbdu': list({ ...paging, cids: choice, sort: choice }),
  'dataoke/tbdi': list({ ...paging, cids: choice, sort: choice }),
  'dataoke/tbzhe': list({ ...paging, cids: choice, sort: choice }),
  'dataoke/tbzhu': list(paging),
  /** The goods of the sale that has begun at `ddqTime`: "20:00". */
  'dataoke/tbmiao': call<{ ddqTime: string; goodsList: TbGoods[] }>()(paging),
  /** `PriceCid` 1: 10 to 20 yuan, 2: 20 to 40, 3: above. */
  'dataoke/tbbao': list({ ...paging, cids: choice, PriceCid: choice }),
  /** `nineCid` 1, 2 and 3: up to 5.9, 9.9 and 19.9 yuan; -1: the best of them. */
  'dataoke/tbjiu': list({ ...paging, nineCid: choice }),
  /** `sort` 1 and 2: sales, 3 and 4: commission; the first one begins with the highest. */
  'dataoke/tbheight': list({ ...paging, cid: choice, sort: choice }),
  /** `sort` 3 and 4: sales, 6 and 5: red packets; the first one begins with the highest. */
  'dataoke/tbbuy': list({ ...paging, sort: choice }),

  /** `rankType` 1: of this hour, 2: of the day, 7: most searched for. */
  'dataoke/tbrankinglist': list({ ...paging, cid: choice, rankType: choice }),
  'dataoke/tbbannergoodslist': list({ ...paging, topicId: whole }),

  /** What people search for. */
  'dataoke/tbsearchrecord': call<string[]>()({}),
  'dataoke/tbrubbishsearch': list({ keyWords: text, pageSize: rows }),

  /** One of the two is enough. */
  'dataoke/tbdetail': call<TbGoods>()({ id: choice, goodsId: text.default('') }),
  'dataoke/tblink': call<TbLink>()({
    goodsId: text,
    /** The user's own number and openid. */
    externalId: nested(z.object({ user_id: whole, openid: text })),
    xid: text.default(''),
    specialId: text.default(''),
    channelId: text.default(''),
  }),
  /** The user has gone to buy a goods. */
  'dataoke/savegoods': call<null>()({
    userid: whole,
    goodsId: text,
    tbcid: whole,
    id: whole,
    title: text,
    mainPic: text,
    itemLink: text,
    shopName: text,
  }),
}

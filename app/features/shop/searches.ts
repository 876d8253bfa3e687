/*
 * Describes three shops in one shape, so that a search page can work with any of them without
 * knowing its fields. A page takes the suggestions from `hotWords` and hands the typed text to
 * `search`; `idOf`, `show` and `open` then turn a row of the answer into its key, its looks and
 * the address of its page. The records keep no state.
 */
import type { Answer } from '#contract/call'
import { type JdUnionGoods, unionPrice } from '#contract/shop/jd'
import type { PddGoods } from '#contract/shop/pinduoduo'
import type { TbGoods } from '#contract/shop/taobao'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { keepTwoNum } from '@/common/texts'
import type { GoodsRecord } from './goodsList'
import { jdKeyword } from './jdLinks'
import type { Platform } from './platforms'

// What the search pages of the shops are made of.

export interface GoodsSearchOf<Row> extends GoodsRecord<Row> {
  platform: Platform
  /** What others search for. */
  hotWords: () => Promise<string[] | undefined>
  search: (text: string) => Promise<Answer<Row[]>>
  /** Told in place of the server's words when a search fails. What was found before then goes, too. */
  failure?: string
}

export const taobaoSearch: GoodsSearchOf<TbGoods> = {
  platform: 'tb',
  // At most ten words; undefined passes through when no data came.
  hotWords: async () => (await dataOrTell($shop('dataoke/tbsearchrecord', 'post', {})))?.slice(0, 10),
  search: (keyWords) => $shop('dataoke/tbrubbishsearch', 'post', { keyWords, pageSize: '50' }),
  idOf: ({ goodsId }) => goodsId,
  show: ({ mainPic, title, actualPrice, originalPrice }) => ({
    picture: mainPic,
    title,
    price: actualPrice,
    former: originalPrice,
  }),
  open: ({ goodsId }) => `/pages/tb/tb_detail?goodsId=${goodsId}`,
}

/**
 * A fixed list, so these suggestions need no request and can't fail.
 */
const popular = ['键盘', '鼠标', '显示器', '电脑主机', '蓝牙音箱', '笔记本电脑', '鼠标垫', 'USB', 'USB3.0']

export const pinduoduoSearch: GoodsSearchOf<PddGoods> = {
  platform: 'pdd',
  hotWords: () => Promise.resolve(popular),
  search: (keyword) => $shop('vendor/search', 'post', { keyword, page_size: '40' }),
  failure: '数据异常',
  idOf: ({ goods_sign }) => goods_sign,
  // Both prices arrive in hundredths: `summaryOf` divides the same fields by 100.
  show: ({ goods_image_url, goods_name, min_group_price, min_normal_price }) => ({
    picture: goods_image_url,
    title: goods_name,
    price: keepTwoNum(min_group_price),
    former: keepTwoNum(min_normal_price),
  }),
  // Encoded because a sign may hold characters that mean something else in a query, such as + or
  // &.
  open: ({ goods_sign }) => `/pages/product/product?goods_sign=${encodeURIComponent(goods_sign)}`,
}

export const jdSearch: GoodsSearchOf<JdUnionGoods> = {
  platform: 'jtt',
  hotWords: () => dataOrTell($shop('jtt/jtthotsearch', 'post', {})),
  async search(text) {
    const asked = jdKeyword(text)
    // A refused text never reaches the server. The refusal takes the shape of a failed answer, so
    // callers handle both alike.
    if ('refusal' in asked) return { code: 0, msg: asked.refusal, data: null }
    return $shop('jtt/jttsearch', 'post', { ...asked, pageSize: '50' })
  },
  idOf: ({ skuId }) => skuId,
  // Goods may come without pictures or prices: the picture is then an empty text, and both prices
  // are undefined.
  show: ({ imageInfo, skuName, priceInfo }) => ({
    picture: imageInfo.imageList[0]?.url ?? '',
    title: skuName,
    price: priceInfo && unionPrice(priceInfo),
    former: priceInfo?.goods_price,
  }),
  open: ({ skuId }) => `/pages/jtt/jt_search_detail?skuIds=${skuId}`,
}

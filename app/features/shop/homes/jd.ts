import type { JttGoods } from '#contract/shop/jd'
import { dataOrTell, dataUnlessZero } from '@/common/failures'
import { $shop } from '@/common/http'
import { visit } from '@/common/navigation'
import type { Entry, HomeGoods, ShopHome } from '../shopHome'

/** The page that shows what comes from one of the shop server's calls. */
const pageOf = (methods: string) => `/pages/jtt/${methods === 'jttsekill' ? 'jt_sekill' : 'jt_active'}`

const entry = (title: string, eliteId: string, icon: string, methods = 'jttgoodslist'): Entry => ({
  title,
  icon: `c-icon/jtt-${icon}.png`,
  way: { to: pageOf(methods), query: { eliteId, activity_name: title, methods } },
})

const shown = ({ goods_id, goods_img, short_name, final_price, goods_price }: JttGoods): HomeGoods => ({
  id: goods_id,
  goods: { picture: goods_img, title: short_name, price: final_price, former: goods_price },
  way: { to: '/pages/jtt/jt_detail', query: { skuIds: goods_id } },
  similar: () => ({ to: '/pages/jtt/jt_likelist', query: { goods_id, goods_type_name: short_name } }),
})

/** With the full name, or with the price of a sale. */
const shownWith = (goods: JttGoods, change: Partial<HomeGoods['goods']>): HomeGoods => {
  const usual = shown(goods)
  return { ...usual, goods: { ...usual.goods, ...change } }
}

export const jd: ShopHome = {
  platform: 'jtt',
  name: '京东',
  search: '/pages/jtt/jt_search',
  entries: [
    entry('精选好货', 'sift', 'jingxuan'),
    entry('9块9精选', 'nineSift', '99'),
    entry('京东拼购', 'collage', 'pingou'),
    entry('京东自营', 'self', 'ziying'),
    entry('漏洞单', 'bugGoods', 'loudoudan'),
    entry('京东好店', 'goodShop', 'gedabangdan'),
    entry('官方旗舰店', 'flagShop', 'shoucang'),
    entry('京东配送', 'jdMarket', 'jingdongpeisong'),
    entry('京东国际', 'import', 'guoji'),
    entry('奖励商品', 'miaosha', 'jiangli', 'subsidygoods'),
  ],
  pages: 4,
  steady: true,

  async slides() {
    const banners = await dataOrTell($shop('jtt/jttbanner', 'post', { num: 5 }))
    return banners?.map(({ banner_img, background, goods_info }) => ({
      picture: banner_img,
      title: goods_info.goods_name,
      background,
      open: () => visit('/pages/jtt/jt_detail', { query: { skuIds: goods_info.goods_id } }),
    }))
  },
  async chips() {
    const categories = await dataUnlessZero($shop('jtt/jttsupercategory', 'post', {}))
    return categories?.map(({ J_cid, cname }) => ({
      name: cname,
      way: { to: '/pages/jtt/jt_list', query: { J_cid, goods_type_name: cname } },
    }))
  },

  async goods(pageIndex) {
    const wanted = { pageSize: '20', pageIndex, eliteId: 'bugGoods' }
    return (await dataOrTell($shop('jtt/jttgoodslist', 'post', wanted)))?.map(shown)
  },
  async flashSale() {
    const sale = await dataUnlessZero($shop('jtt/subsidygoods', 'post', { pageIndex: 1, pageSize: 20 }))
    return sale?.map((goods) => shownWith(goods, { price: goods.discount_price }))
  },
  async hotSale(page) {
    const wanted = { eliteId: 'sift', pageSize: 40, page }
    const found = await dataOrTell($shop('jtt/jttgoodslist', 'post', wanted))
    return found?.map((goods) => shownWith(goods, { title: goods.goods_name }))
  },
}

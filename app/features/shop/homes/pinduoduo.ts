import type { PddGoods } from '#contract/shop/pinduoduo'
import { dataUnlessZero } from '@/common/failures'
import { $shop } from '@/common/http'
import { keepTwoNum } from '@/common/texts'
import { ask } from '@/kit/messages'
import { openShop } from '@/kit/links'
import { images, pddBannerLinks } from '@/settings'
import { similarTo } from '../likeness'
import type { Entry, HomeGoods, ShopHome } from '../shopHome'

const entry = (tag: number, title: string, icon: string): Entry => ({
  title,
  icon: `fs-icon-${icon}.png`,
  way: {
    to: '/pages/product/activeList',
    query: { activity_tags: JSON.stringify([tag]), activity_name: title },
  },
})

/** How many goods the first grid of this visit has left out. Similar ones begin there too. */
let offset = 0

const shown = (goods: PddGoods): HomeGoods => {
  const { goods_sign, search_id } = goods
  return {
    id: goods_sign,
    goods: {
      picture: goods.goods_thumbnail_url,
      title: goods.goods_name,
      price: keepTwoNum(goods.min_group_price),
      former: keepTwoNum(goods.min_normal_price),
    },
    way: { to: '/pages/product/product', query: { goods_sign, search_id } },
    similar: () => similarTo(goods_sign, offset),
  }
}

export const pinduoduo: ShopHome = {
  platform: 'pdd',
  name: '拼多多',
  search: '/pages/search/search',
  entries: [
    entry(7, '百亿补贴', 'bybt'),
    entry(24, '品牌好货', 'pphh'),
    entry(20, '行业精选', 'hyjx'),
    entry(10564, '官推爆品', 'gtbp'),
    entry(10584, '团推爆品', 'ttbp'),
    entry(10044, '潜力爆品', 'qlbp'),
    entry(10475, '爆品上新', 'bpsx'),
    entry(21, '金牌商家', 'jpsj'),
    entry(31, '品牌黑标', 'pphb'),
    entry(4, '秒杀', 'xsms'),
  ],
  pages: 4,

  slides: () =>
    [
      { title: '今日热卖', background: 'rgb(243, 83, 61)' },
      { title: '九块九包邮', background: 'rgb(252, 168, 39)' },
      { title: '精选好货', background: 'rgb(253, 77, 77)' },
    ].map((slide, place) => ({
      ...slide,
      picture: `${images}/static/temp/banner${place + 1}.jpg`,
      open() {
        const link = pddBannerLinks[place] ?? ''
        if (!openShop('浏览器', link)) void ask({ content: '跳转失败,请联系管理员！' })
      },
    })),
  async chips() {
    const answer = await dataUnlessZero($shop('vendor/opt', 'post', { parent_opt_id: '0' }))
    return answer?.goods_opt_get_response.goods_opt_list.map(({ opt_id, opt_name }) => ({
      name: opt_name,
      way: { to: '/pages/product/list', query: { opt_id, opt_name } },
    }))
  },

  async goods() {
    offset = 20 * Math.floor(5 * Math.random())
    const answer = await dataUnlessZero(
      $shop('vendor/index', 'post', { channel_type: '4', limit: '20', offset }),
    )
    return answer?.goods_basic_detail_response.list.map(shown)
  },
  async flashSale(page) {
    const wanted = { activity_tags: JSON.stringify([4, 7]), page_size: 20 }
    return (await dataUnlessZero($shop('vendor/mixin', 'post', { ...wanted, page })))?.map(shown)
  },
  async hotSale(page) {
    const wanted = { activity_tags: JSON.stringify([24, 10564, 20]), page_size: '40', with_coupon: 'true' }
    return (await dataUnlessZero($shop('vendor/mixin', 'post', { ...wanted, page })))?.map(shown)
  },
}

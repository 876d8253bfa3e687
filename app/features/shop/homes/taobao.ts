import type { TbGoods } from '#contract/shop/taobao'
import { dataOrTell, dataUnlessZero } from '@/common/failures'
import { $shop } from '@/common/http'
import { visit } from '@/common/navigation'
import type { Entry, HomeGoods, ShopHome } from '../shopHome'

const entry = (title: string, page: string, methods: string, icon: string, eliteId = ''): Entry => ({
  title,
  icon: `c-icon/${icon}`,
  way: { to: `/pages/tb/${page}`, query: { eliteId, activity_name: title, methods } },
})

const shown = ({ id, mainPic, title, actualPrice, originalPrice }: TbGoods): HomeGoods => ({
  id,
  goods: { picture: mainPic, title, price: actualPrice, former: originalPrice },
  way: { to: '/pages/tb/tb_detail', query: { id } },
  similar: () => ({ to: '/pages/tb/tb_list', query: { like: id, title: '相似商品' } }),
})

export const taobao: ShopHome = {
  platform: 'tb',
  name: '淘宝',
  search: '/pages/tb/tb_search',
  entries: [
    entry('独家特品', 'tb_du', 'tbdu', 'tb_du.png'),
    entry('品牌商品', 'tb_list', 'tbgoodslist', 'tb_pinpai.png', '1'),
    entry('9.9包邮', 'tb_jiu', 'tbjiu', 'tb_jiu.png'),
    entry('高佣精选', 'tb_height', 'tbheight', 'tb_gaoyong.png'),
    entry('超值买', 'tb_buy', 'tbbuy', 'tb_chaozhi.png'),
    entry('折上折', 'tb_zhe', 'tbzhe', 'tb_zhe.jpg'),
    entry('历史低价', 'tb_di', 'tbdi', 'tb_di.png'),
    entry('每日爆品', 'tb_bao', 'tbbao', 'tb_bao.png'),
    entry('秒杀', 'tb_miao', 'tbmiao', 'tb_qiang.png'),
    entry('主播力荐', 'tb_zhu', 'tbzhu', 'tb_zhi.png'),
  ],
  pages: 3,

  async slides() {
    const banners = await dataOrTell($shop('dataoke/tbbanner', 'post', {}))
    return banners?.map(({ topicId, topicName: title, banner: [burl = ''], background }) => ({
      picture: burl,
      title,
      background,
      open: () => visit('/pages/tb/tb_active', { query: { topicId, title, burl } }),
    }))
  },
  async chips() {
    const categories = await dataUnlessZero($shop('dataoke/tbcategory', 'post', {}))
    return categories?.map(({ cid: cids, cname: title }) => ({
      name: title,
      way: { to: '/pages/tb/tb_list', query: { cids, title } },
    }))
  },

  async goods(page) {
    const paging = { pageSize: '20', pageIndex: page, pageId: page }
    return (await dataOrTell($shop('dataoke/tbgoodslist', 'post', paging)))?.map(shown)
  },
  async flashSale() {
    const sale = await dataUnlessZero($shop('dataoke/tbmiao', 'post', { pageId: 1, pageSize: 16 }))
    return sale?.goodsList.map(shown)
  },
  async hotSale(pageId) {
    const wanted = { pageSize: 40, pageId, brand: 0 }
    return (await dataOrTell($shop('dataoke/tbgoodslist', 'post', wanted)))?.map(shown)
  },
}

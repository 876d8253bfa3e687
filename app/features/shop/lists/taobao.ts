import type { TbGoods } from '#contract/shop/taobao'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { showToast } from '@/kit/messages'
import { taobaoTree } from '../categories'
import type { Asked, GoodsListOf, SortTab } from '../goodsList'
import { shortCount } from '../prices'
import { ref } from 'vue'

// The lists of the Taobao catalogue, by the names of their pages. The shop server sorts them.

type Query = Partial<Record<string, string>>
type List = GoodsListOf<TbGoods>

const byId = ({ id }: TbGoods) => `/pages/tb/tb_detail?id=${id}`
const byGoodsId = ({ goodsId }: TbGoods) => `/pages/tb/tb_detail?goodsId=${goodsId}`

const shown = {
  idOf: ({ id }: TbGoods) => id,
  show: ({ mainPic, title, actualPrice, originalPrice, monthSales }: TbGoods) => ({
    picture: mainPic,
    title,
    price: actualPrice,
    former: originalPrice,
    sales: `${shortCount(monthSales)}/月`,
  }),
  open: byId,
  most: 60,
} satisfies Partial<List>

const byPrice: SortTab<TbGoods>[] = [
  { label: '综合排序', codes: [0] },
  { label: '销量优先', codes: [2] },
  { label: '价格', codes: [5, 6] },
]

/** The categories below one. */
const within = (parent: number) => async () => {
  const all = await taobaoTree()
  if (all && !all.length) showToast('数据异常')
  return all?.find(({ id }) => id === parent)?.below
}

const paging = ({ page }: Asked) => ({ pageId: page, pageSize: 20 })
const narrowed = (asked: Asked) => ({ ...paging(asked), cids: asked.category, sort: asked.code })

export const tb_du = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) => dataOrTell($shop('dataoke/tbdu', 'post', narrowed(asked))),
  tabs: byPrice,
  firstCode: '',
  categories: taobaoTree,
})

export const tb_di = (query: Query): List => ({
  ...tb_du(query),
  load: (asked) => dataOrTell($shop('dataoke/tbdi', 'post', narrowed(asked))),
})

export const tb_zhe = (query: Query): List => ({
  ...tb_du(query),
  load: (asked) => dataOrTell($shop('dataoke/tbzhe', 'post', narrowed(asked))),
  firstCode: 0,
})

export const tb_zhu = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) => dataOrTell($shop('dataoke/tbzhu', 'post', paging(asked))),
  open: byGoodsId,
})

export const tb_miao = ({ activity_name }: Query): List => {
  const ddqTime = ref('')
  return {
    ...shown,
    title: activity_name,
    async load(asked) {
      const sale = await dataOrTell($shop('dataoke/tbmiao', 'post', paging(asked)))
      if (sale) ddqTime.value = sale.ddqTime
      return sale?.goodsList
    },
    headline: () => ddqTime.value,
  }
}

export const tb_bao = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) =>
    dataOrTell(
      $shop('dataoke/tbbao', 'post', { ...paging(asked), cids: asked.category, PriceCid: asked.code }),
    ),
  tabs: [
    { label: '10~20元', codes: [1] },
    { label: '20~40元', codes: [2] },
    { label: '40~元', codes: [3] },
  ],
  firstCode: '',
  categories: taobaoTree,
})

export const tb_jiu = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) => dataOrTell($shop('dataoke/tbjiu', 'post', { ...paging(asked), nineCid: asked.code })),
  tabs: [
    { label: '精选', codes: [-1] },
    { label: '5.9元', codes: [1] },
    { label: '9.9元', codes: [2] },
    { label: '19.9元', codes: [3] },
  ],
})

export const tb_height = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) =>
    dataOrTell(
      $shop('dataoke/tbheight', 'post', { ...paging(asked), cid: asked.category, sort: asked.code }),
    ),
  tabs: [
    { label: '销量', codes: [1, 2], falling: true },
    { label: '佣金', codes: [3, 4], falling: true },
  ],
  categories: taobaoTree,
})

export const tb_buy = ({ activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: (asked) => dataOrTell($shop('dataoke/tbbuy', 'post', { ...paging(asked), sort: asked.code })),
  show: (goods) => ({ ...shown.show(goods), cashBack: goods.returnCashAmount }),
  tabs: [
    { label: '销量', codes: [3, 4], falling: true },
    { label: '红包金额', codes: [6, 5], falling: true },
  ],
  open: byGoodsId,
})

/** The goods of a category, of one below it, of known brands, or those that are like another one. */
export const tb_list = ({ cids, title, activity_name, eliteId, like }: Query): List => ({
  ...shown,
  title: title ?? activity_name,
  load: (asked) =>
    dataOrTell(
      $shop('dataoke/tbgoodslist', 'post', {
        ...paging(asked),
        sort: asked.code,
        brand: eliteId ? 1 : 0,
        like,
        ...(asked.category ? { subcid: asked.category } : { cids, subcid: '' }),
      }),
    ),
  tabs: byPrice,
  categories: like ? undefined : within(Number(cids)),
})

export const tb_catlist = ({ subcid, subcname, parent_id }: Query): List => ({
  ...shown,
  title: subcname,
  load: (asked) =>
    dataOrTell(
      $shop('dataoke/tbgoodslist', 'post', {
        ...paging(asked),
        sort: asked.code === '' ? undefined : asked.code,
        subcid: asked.category,
      }),
    ),
  tabs: byPrice,
  firstCode: '',
  category: Number(subcid),
  categories: within(Number(parent_id)),
})

const SEARCHED = 7
export const tb_top = ({ title }: Query): List => ({
  ...shown,
  title,
  load: (asked) =>
    dataOrTell(
      $shop('dataoke/tbrankinglist', 'post', {
        ...paging(asked),
        cid: asked.category,
        rankType: asked.code,
      }),
    ),
  tabs: [
    { label: '实时榜', codes: [1] },
    { label: '全天榜', codes: [2] },
    { label: '热搜榜', codes: [SEARCHED] },
  ],
  categories: taobaoTree,
  refuses: (code) => (code === SEARCHED ? '热搜榜不支持分类查询' : undefined),
  open: ({ id, goodsId }) => `/pages/tb/tb_detail?id=${id}&goodsId=${goodsId}`,
})

/** The goods behind a banner of the home. */
export const tb_active = ({ topicId, title, burl }: Query): List => ({
  ...shown,
  title,
  banner: burl,
  load: (asked) =>
    dataOrTell($shop('dataoke/tbbannergoodslist', 'post', { ...paging(asked), topicId: Number(topicId) })),
  most: 40,
})

import type { JttGoods } from '#contract/shop/jd'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { today } from '@/kit/clock'
import { jdTree } from '../categories'
import type { Asked, GoodsListOf, SortTab } from '../goodsList'

// The lists of the JD catalogue, by the names of their pages. The phone sorts each page of goods.

type Query = Partial<Record<string, string>>
type List = GoodsListOf<JttGoods>

const tabsBy = (price: (goods: JttGoods) => number): SortTab<JttGoods>[] => [
  { label: '综合排序', codes: [0] },
  { label: '销量优先', codes: [0], by: ({ inOrderCount30Days }) => inOrderCount30Days, falling: true },
  { label: '价格', codes: [0, 0], by: price },
]

const shown = {
  idOf: ({ goods_id }: JttGoods) => goods_id,
  show: ({ goods_img, goods_name, final_price, inOrderCount30Days }: JttGoods) => ({
    picture: goods_img,
    title: goods_name,
    price: final_price,
    sales: `已售 ${inOrderCount30Days}`,
  }),
  open: ({ goods_id }: JttGoods) => `/pages/jtt/jt_search_detail?skuIds=${goods_id}`,
  tabs: tabsBy(({ final_price }) => final_price),
  calm: true,
  most: 60,
} satisfies Partial<List>

const paging = ({ page }: Pick<Asked, 'page'>) => ({ pageIndex: page, pageSize: 20 })

const categories = () => jdTree(0)
const within = (parent: string, read?: typeof dataOrTell) => async () =>
  (await jdTree(parent, read))?.[0]?.below

/** The calls that an entry of the home can name, the first one unless it does. */
const entryCalls = ['jtt/jttgoodslist', 'jtt/subsidygoods', 'jtt/jttsekill'] as const

/** The goods of an entry of the home. */
export const jt_active = ({ eliteId, activity_name, methods }: Query): List => {
  const path = entryCalls.find((path) => path === `jtt/${methods}`) ?? entryCalls[0]
  return {
    ...shown,
    title: activity_name,
    load({ category: goods_type, ...asked }) {
      const hour = today().getHours()
      // A flash sale begins every two hours.
      const h = path === 'jtt/jttsekill' ? hour - (hour % 2) : hour
      return dataOrTell($shop(path, 'post', { ...paging(asked), goods_type, eliteId, h }))
    },
    categories,
  }
}

export const jt_sekill = (query: Query): List => ({
  ...jt_active({ ...query, methods: 'jttsekill' }),
  show: (goods) => ({ ...shown.show(goods), picture: goods.imageUrl, price: goods.secKillPrice }),
  tabs: tabsBy(({ secKillPrice }) => secKillPrice),
})

export const jt_catlist = ({ subcid, subcname, parent_id = '' }: Query): List => ({
  ...shown,
  title: subcname,
  load: (asked) =>
    dataOrTell($shop('jtt/jttgoodslist', 'post', { ...paging(asked), goods_second_type: asked.category })),
  category: Number(subcid),
  categories: within(parent_id, dataOrTell),
  most: 20,
})

export const jt_list = ({ J_cid = '', goods_type_name }: Query): List => ({
  ...shown,
  title: goods_type_name,
  load: (asked) =>
    dataOrTell(
      $shop('jtt/jttgoodslist', 'post', {
        ...paging(asked),
        goods_type: J_cid,
        goods_second_type: asked.category,
      }),
    ),
  categories: within(J_cid),
})

export const jt_likelist = ({ goods_id, goods_type_name }: Query): List => ({
  ...shown,
  title: goods_type_name,
  load: (asked) =>
    dataOrTell($shop('jtt/jttrelated', 'post', { ...paging(asked), goods_id: Number(goods_id) })),
  bareIcon: true,
  most: 19,
})

export const jt_top = ({ opt_name }: Query): List => ({
  ...shown,
  title: opt_name,
  load: (asked) =>
    dataOrTell(
      $shop('jtt/jtttodaytop', 'post', {
        ...paging(asked),
        eliteId: `${asked.code}`,
        goods_second_type: asked.category || undefined,
      }),
    ),
  tabs: [
    { label: '实时爆单榜', codes: ['discountReal'] },
    { label: '销量优先(30天)', codes: ['inOrderCount30Days'] },
    { label: '领券最多', codes: ['discountCount'] },
  ],
  async categories() {
    const all = await dataOrTell($shop('jtt/jttsupercategory', 'post', { pageIndex: 1, pageSize: 20 }))
    return all?.flatMap(({ cname, subcategories }) => [
      { name: cname },
      ...subcategories.map(({ subcid, subcname }) => ({ id: subcid, name: subcname })),
    ])
  },
})

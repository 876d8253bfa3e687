import type { PddGoods } from '#contract/shop/pinduoduo'
import { dataUnlessZero } from '@/common/failures'
import { $shop } from '@/common/http'
import { keepTwoNum } from '@/common/texts'
import { pinduoduoLevel } from '../categories'
import type { Category, GoodsListOf } from '../goodsList'
import { likenessOf } from '../likeness'
import { countOf } from '../prices'

// The lists of the Pinduoduo catalogue, by the names of their pages. The phone sorts each page of goods.

type Query = Partial<Record<string, string>>
type List = GoodsListOf<PddGoods>

const shown = {
  idOf: ({ goods_sign }: PddGoods) => goods_sign,
  show: ({ goods_thumbnail_url, goods_name, min_group_price, sales_tip }: PddGoods) => ({
    picture: goods_thumbnail_url,
    title: goods_name,
    price: keepTwoNum(min_group_price),
    sales: `已售 ${sales_tip}`,
  }),
  open: ({ goods_sign }: PddGoods) => `/pages/product/product?goods_sign=${encodeURIComponent(goods_sign)}`,
  tabs: [
    { label: '综合排序', codes: [0] },
    { label: '销量优先', codes: [0], by: ({ sales_tip }) => countOf(sales_tip), falling: true },
    { label: '价格', codes: [0, 0], by: ({ min_group_price }) => min_group_price },
  ],
  calm: true,
  most: 60,
} satisfies Partial<List>

/** The options below one; 0 for the first level. */
const options = (parent_opt_id: number | string) => async (): Promise<Category[] | undefined> => {
  const answer = await dataUnlessZero($shop('vendor/opt', 'post', { parent_opt_id }))
  return answer?.goods_opt_get_response.goods_opt_list.map(({ opt_id, opt_name }) => ({
    id: opt_id,
    name: opt_name,
  }))
}

export const list = ({ opt_id = '', opt_name }: Query): List => ({
  ...shown,
  title: opt_name,
  load: ({ page, category }) =>
    dataUnlessZero(
      $shop('vendor/mixin', 'post', {
        page,
        page_size: '20',
        opt_id: category || opt_id,
        with_coupon: 'true',
      }),
    ),
  categories: options(opt_id),
})

export const activeList = ({ activity_tags = '[]', activity_name }: Query): List => ({
  ...shown,
  title: activity_name,
  load: ({ page, category }) =>
    dataUnlessZero(
      $shop('vendor/mixin', 'post', {
        page,
        page_size: '20',
        activity_tags,
        with_coupon: 'true',
        opt_id: category,
      }),
    ),
  category: 0,
  categories: options(0),
})

/** Goods that are like another one. */
export const likeList = ({ param, activity_name }: Query): List => {
  const likeness = likenessOf(param)
  let list_id: string | number = 1
  return {
    ...shown,
    title: activity_name,
    async load({ page }) {
      if (!likeness) return []
      const wanted = { ...likeness, offset: likeness.offset + (page - 1) * 20 }
      const answer = await dataUnlessZero($shop('vendor/index', 'post', { ...wanted, list_id }))
      if (!answer) return
      list_id = answer.goods_basic_detail_response.list_id
      return answer.goods_basic_detail_response.list
    },
    // Whichever is chosen, the shop answers goods that are alike.
    categories: options(0),
  }
}

export const catList = ({ cat_id, cat_name, parent_cat_id = '' }: Query): List => ({
  ...shown,
  title: cat_name,
  load: ({ category }) =>
    dataUnlessZero($shop('vendor/mixin', 'post', { cat_id: category, with_coupon: true })),
  category: Number(cat_id),
  categories: () => pinduoduoLevel(parent_cat_id),
  most: 20,
})

import { pinduoduoCalls } from '#contract/shop/pinduoduo'
import { expectSelf } from '../../rules/account/accounts'
import { linkTo } from '../../rules/shop/links'
import { serve } from '../../serve'
import { categoryTree, expectGoods, isIn, rowsOn, shops } from '../../shop/catalogue'
import type { Goods } from '../../shop/goods'
import { pddGoods } from '../../shop/pinduoduo'
import { keepChoice } from './choices'

const shop = shops.pdd

/** The categories below another one; the first level with 0. */
function categoriesIn(parent: number) {
  if (!parent) return categoryTree.map(({ id, name }) => ({ id, name, parent }))
  const { subcategories = [] } = categoryTree.find(({ id }) => id === parent) ?? {}
  return subcategories.map(({ id, name }) => ({ id, name, parent }))
}

/** The entries of the home, and the goods of each. */
const activities = new Map(
  [7, 24, 20, 10564, 10584, 10044, 10475, 21, 31, 4].map((tag) => [
    tag,
    new Set(shop.pick(`activity ${tag}`)),
  ]),
)

/** What any of the activities offers. */
function offered(tags: number[]) {
  const sets = tags.map((tag) => activities.get(tag))
  return shop.all.filter((goods) => sets.some((set) => set?.has(goods)))
}

export const pinduoduo = serve(pinduoduoCalls, {
  'vendor/index': (reader, { limit, offset, goods_sign_list }) => {
    const [sign] = goods_sign_list
    const found = sign ? shop.like(expectGoods('pdd', sign)) : shop.all
    // Whoever has come by a later part of the shop sees similar goods, too, though there may be few.
    const start = offset % found.length
    const list = found.slice(start, start + limit).map((goods) => pddGoods(reader, goods))
    return { goods_basic_detail_response: { list, list_id: sign ?? 'all' } }
  },

  'vendor/opt': (_, { parent_opt_id }) => ({
    goods_opt_get_response: {
      goods_opt_list: categoriesIn(parent_opt_id).map(({ id, name, parent }) => ({
        opt_id: id,
        opt_name: name,
        parent_opt_id: parent,
      })),
    },
  }),

  'vendor/mixin': (reader, { page, page_size, opt_id, cat_id, activity_tags, with_coupon }) => {
    const place = cat_id || opt_id
    const goods = activity_tags.length ? offered(activity_tags).filter(isIn(place)) : shop.shelf(place)
    const wanted = goods.filter(({ coupon }: Goods) => coupon || !with_coupon)
    return rowsOn(wanted, page ?? 1, page ? page_size : 100).map((one) => pddGoods(reader, one))
  },

  'vendor/getCats': (_, { pid }) =>
    JSON.stringify({
      goods_cats_get_response: {
        goods_cats_list: categoriesIn(pid).map(({ id, name, parent }) => ({
          cat_id: id,
          cat_name: name,
          parent_cat_id: parent,
        })),
      },
    }),

  'vendor/search': (reader, { keyword, page_size }) =>
    shop
      .search(keyword)
      .slice(0, page_size)
      .map((goods) => pddGoods(reader, goods)),

  'vendor/details': (reader, { goods_sign }) => ({
    goods_detail_response: { goods_details: [pddGoods(reader, expectGoods('pdd', goods_sign))] },
  }),

  'vendor/generate': (context, { goods_sign_list, custom_parameters }) => {
    expectSelf(context, custom_parameters.uid, custom_parameters.openid)
    const links = goods_sign_list.map((sign) => linkTo(context, 'pdd', expectGoods('pdd', sign)))
    return {
      goods_promotion_url_generate_response: {
        goods_promotion_url_list: links.map((url) => ({
          schema_url: `pinduoduo://app/goods?launch_url=${encodeURIComponent(url)}`,
          url,
          mobile_url: url,
          we_app_info: { page_path: new URL(url).pathname },
        })),
      },
    }
  },

  'vendor/vendor/leave': (context, record) => keepChoice(context, 'pdd', record),

  'vendor/getOrder': () => ({ order_list_get_response: { order_list: [] } }),
})

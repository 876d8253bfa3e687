import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { categoriesBelow } from './lists/pinduoduo'
import type { Platform } from './platforms'

// What the category pages of the shops are made of.

interface Category {
  id: number
  name: string
  picture?: string
}

/** A tap opens its list of goods. */
export interface Subcategory extends Category {
  query: Record<string, string | number>
}

export interface TopCategory extends Category {
  /** Where the shop tells all categories at once. */
  below?: Subcategory[]
}

export interface Categories {
  platform: Platform
  load: () => Promise<TopCategory[] | undefined>
  /** Where the shop is asked for each category by itself. The page then begins with the first one. */
  loadBelow?: (id: number) => Promise<Subcategory[] | undefined>
  /** The page with the goods of a subcategory. */
  list: string
}

export const taobaoCategories: Categories = {
  platform: 'tb',
  load: async () =>
    (await dataOrTell($shop('dataoke/tbcategory', 'post', {})))?.map(
      ({ cid, cname, cpic, subcategories }) => ({
        ...{ id: cid, name: cname, picture: cpic },
        below: subcategories.map(({ subcid, subcname, scpic }) => ({
          ...{ id: subcid, name: subcname, picture: scpic },
          query: { subcid, subcname, parent_id: cid },
        })),
      }),
    ),
  list: '/pages/tb/tb_catlist',
}

export const jdCategories: Categories = {
  platform: 'jtt',
  load: async () =>
    (await dataOrTell($shop('jtt/jttsupercategory', 'post', { goods_type: 0 })))?.map(
      ({ J_cid, cname, cpic, subcategories }) => ({
        ...{ id: J_cid, name: cname, picture: cpic },
        below: subcategories.map(({ subcid, subcname, scpic, parent_id }) => ({
          ...{ id: subcid, name: subcname, picture: scpic },
          query: { subcid, subcname, parent_id },
        })),
      }),
    ),
  list: '/pages/jtt/jt_catlist',
}

const pinduoduoLevel = async (id: number) =>
  (await categoriesBelow(id))?.map(({ cat_id, cat_name, parent_cat_id }) => ({
    ...{ id: cat_id, name: cat_name },
    query: { cat_id, cat_name, parent_cat_id },
  }))

export const pinduoduoCategories: Categories = {
  platform: 'pdd',
  load: () => pinduoduoLevel(0),
  loadBelow: pinduoduoLevel,
  list: '/pages/product/catList',
}

import type { Answer } from '#contract/call'
import { fromJson, type JsonText } from '#contract/jsonText'
import { dataOrTell, dataUnlessZero } from '@/common/failures'
import { $shop } from '@/common/http'
import type { Platform } from './platforms'

// The categories of the shops, and what their pages are made of.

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

/** Lists take categories with any code but 0, the pages of all categories with 1 only. */
type Read = typeof dataOrTell

export const taobaoTree = async (read: Read = dataUnlessZero): Promise<TopCategory[] | undefined> =>
  (await read($shop('dataoke/tbcategory', 'post', {})))?.map(({ cid, cname, cpic, subcategories }) => ({
    id: cid,
    name: cname,
    picture: cpic,
    below: subcategories.map(({ subcid, subcname, scpic }) => ({
      id: subcid,
      name: subcname,
      picture: scpic,
      query: { subcid, subcname, parent_id: cid },
    })),
  }))

/** All categories of JD by 0, otherwise the one of this id. */
export const jdTree = async (
  goods_type: number | string,
  read: Read = dataUnlessZero,
): Promise<TopCategory[] | undefined> =>
  (await read($shop('jtt/jttsupercategory', 'post', { goods_type })))?.map(
    ({ J_cid, cname, cpic, subcategories }) => ({
      id: J_cid,
      name: cname,
      picture: cpic,
      below: subcategories.map(({ subcid, subcname, scpic, parent_id }) => ({
        id: subcid,
        name: subcname,
        picture: scpic,
        query: { subcid, subcname, parent_id },
      })),
    }),
  )

/** Pinduoduo's own answer comes as text, also when it has refused. */
const unpacked = <Data>(answer: Answer<JsonText<Data>>) =>
  ({ ...answer, data: fromJson(answer.data) }) as Answer<Data>

/** The categories of Pinduoduo below one; 0 for the first level. */
export async function pinduoduoLevel(pid: number | string): Promise<Subcategory[] | undefined> {
  const answer = await dataUnlessZero($shop('vendor/getCats', 'post', { pid }).then(unpacked))
  return answer?.goods_cats_get_response.goods_cats_list.map(({ cat_id, cat_name, parent_cat_id }) => ({
    id: cat_id,
    name: cat_name,
    query: { cat_id, cat_name, parent_cat_id },
  }))
}

export const taobaoCategories: Categories = {
  platform: 'tb',
  load: () => taobaoTree(dataOrTell),
  list: '/pages/tb/tb_catlist',
}

export const jdCategories: Categories = {
  platform: 'jtt',
  load: () => jdTree(0, dataOrTell),
  list: '/pages/jtt/jt_catlist',
}

export const pinduoduoCategories: Categories = {
  platform: 'pdd',
  load: () => pinduoduoLevel(0),
  loadBelow: pinduoduoLevel,
  list: '/pages/product/catList',
}

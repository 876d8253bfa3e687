import { call } from './call'
import { whole } from './fields'
import type { ChatroomLevel } from './levels'

/** What users do to earn stars, besides signing in each day. */
export type StarTaskCode = 'follow' | 'like' | 'letter' | 'gift' | 'voice' | 'identity'

/** The field of the own record that belongs to a task: 1 once its stars have been collected, before that 0. */
export type StarTaskFlag = `task_${StarTaskCode}`

/** What watching a video earns. */
export const VIDEO_STARS = 5

/** One of the seven days that a round of signing in has. Pictures of these records ship with the app server. */
export interface SignDay {
  is_complete: number
  icon: string
  /** The picture of a day that is not signed yet. */
  unchecked_icon: string
  virtual_price: number
}

export interface StarTask {
  id: number
  title: string
  icon: string
  virtual_price: number
  is_complete: number
  mapping_field: StarTaskFlag
  /** The button that leads to the task, and the page of the app that it opens. */
  button_text: string
  point_url: string
  /** 0: a page of the app. There are no others. */
  url_type: number
}

export interface SignBoard {
  sign: SignDay[]
  /** All that users see. */
  daily: StarTask[]
  permanent: StarTask[]
}

export interface StarReward {
  image: string
  virtual_price: number
  unit: string
  /** Days signed in a row. */
  total: number
}

export interface ShopItem {
  id: number
  icon: string
  title: string
  /** Days that it holds. */
  use_day: number
  conversion_price: number
  /** 0 stars, 1 star diamonds, 2 star coins. */
  currency: number
}

/** A coupon or ticket that a user holds. */
export interface Coupon {
  id: number
  icon: string
  title: string
  createtime: number
  /** When it ceases to hold. */
  endtime: number
}

export const starCalls = {
  'dailytask/index': call<SignBoard>()({}),
  'dailytask/dosign': call<StarReward>()({}),
  'dailytask/receive': call<StarReward>()({ task_id: whole }),

  /** Without a kind all items: 1 coupons, 2 decorations, 3 others. */
  'coupon/index': call<{ data: ShopItem[] }>()({ sales_cate: whole.optional() }),

  'level/chatroomlevel': call<ChatroomLevel[]>()({}),
  /** Whether the rules of levels may be shown. */
  'level/equity': call<null>()({}),
}

import { z } from 'zod'
import { call, type PagedData } from './call'
import { amount, paging, purchaseId, text, wasteId, whole } from './fields'
import type { PublicProfile } from './user'

export interface Gift {
  gift_id: string
  classify: number
  title: string
  /** Full addresses of the picture and of the SVGA animation. */
  image: string
  animation_url: string
  /** Star coins for one. */
  price: number
  /** The number that a greeting starts with. */
  buy_number: number
}

/** A gift that its receiver has not looked at yet. */
export interface WaitingGift {
  /** Sent back as `gift_record_id`. */
  id: number
  number: number
  gift: Pick<Gift, 'title' | 'image' | 'animation_url'>
  /** The giver. */
  puser: PublicProfile
}

/** A gift that somebody gave to the user. */
export interface GiftRecord {
  id: number
  /** The giver. */
  puser: PublicProfile
  gift: Pick<Gift, 'title' | 'image' | 'price'>
  number: number
  /** Star coins for all of them. */
  total_money: number
  createtime: number
  /** 0: not paid yet. */
  state: number
  /** Where it was given: 0 post, 4 chat, 5 profile, 6 video, 8 room. */
  scene: number
}

/** How many; typed on a keypad, so it may be any text of digits. */
export const giftNumber = z
  .union([z.number(), text])
  .transform(Number)
  .pipe(
    z
      .number('请输入礼物数量')
      .int('礼物数量不正确')
      .min(1, '礼物数量至少为1')
      .max(999_999, '礼物数量最多为999999'),
  )

/** A conversation, post, video or room. */
const sceneId = z.union([text, z.number()]).transform(String).pipe(text)

/** What all ways to give a gift send. The server charges its own price, whatever `price` says. */
export const giving = {
  purchase_id: purchaseId,
  gift_id: text,
  gift_classify: whole.optional(),
  number: giftNumber,
  coupon_id: text.default(''),
  event: whole.default(0),
  price: amount.optional(),
}

export const giftCalls = {
  /** `classify`: 0 orders in rooms, 1 gift sheet, 2 greetings, 10 backpack. */
  'gift/index': call<PagedData<Gift>>()({ ...paging, classify: whole }),

  // Each answers the number of the gift record.
  'gift/viewuserbrushgifts': call<number>()({ ...giving, obj_waste_id: wasteId }),
  'gift/chatboxbrushgifts': call<number>()({ ...giving, obj_waste_id: wasteId, scene_id: sceneId }),
  /** To all members of a group, by its number. */
  'gift/crowdbrushgifts': call<number>()({ ...giving, scene_id: whole }),

  // To the author of a post or a video, by its id.
  'gift/articlebrushgifts': call<number>()({ ...giving, obj_waste_id: wasteId, scene_id: whole }),
  'gift/videobrushgifts': call<number>()({ ...giving, obj_waste_id: wasteId, scene_id: whole }),

  'ucenter/viewgift': call<PagedData<WaitingGift>>()({ ...paging }),
  'ucenter/viewchatgift': call<PagedData<WaitingGift>>()({ ...paging, session_code: sceneId }),
  /** Those that came with an own post. */
  'ucenter/viewarticlegift': call<PagedData<WaitingGift>>()({ ...paging, article_id: whole }),
  /** All gifts that the user was given, the newest first. */
  'order/giftrecord': call<PagedData<GiftRecord>>()({ ...paging, total: whole.optional() }),
  /** The user has looked at a received gift. */
  'ucenter/viewgiftset': call<null>()({ gift_record_id: whole }),
}

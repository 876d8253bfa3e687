import { z } from 'zod'
import { call } from './call'
import type { MentorCard } from './gameCards'
import { flag, nested, prose, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { refuseArray } from './orderStates'

const picture = z.object({ type: z.literal('image'), value: text })
const video = z.object({
  type: z.literal('video'),
  value: text,
  toppic: text,
  original: text,
  seconds: text.regex(/^\d\d:\d\d:\d\d$/),
})
const media = z.array(z.union([picture, video])).max(30, '最多上传30个图片和视频')
export type ComplaintMedia = z.infer<typeof media>

export interface MentorOrder {
  order_code: string
  /** One of `OrderState`. */
  state: number
  /** 0 priced by the game, 1 by the day. */
  type: number
  number: number
  /** Star coins. */
  pay_money: number
  /** 0 star coins, 1 WeChat Pay, 2 Alipay. */
  pay_type: number
  remark: string
  discribe: string
  multi_media: JsonText<ComplaintMedia>
  /** 0 until rated; a text with one decimal once the user has set it. */
  technical_average_score: number | string
  service_average_score: number | string
  sound_average_score: number | string
  /** As far as an order knows it when the mentor has deleted the card. */
  card: Pick<MentorCard, 'category_id' | 'category' | 'userinfo'>
}

/** The order as the letter shows it that brings it to the mentor. */
export interface OrderCard extends Pick<MentorOrder, 'order_code' | 'state' | 'type' | 'number'> {
  /** Star coins for a game or a day, and for all. */
  price: number
  money: number
  game_name: string
  /** Ships with the app server. */
  game_logo: string
}

/** Good, neutral or bad. */
const ratingClass = whole.pipe(z.int().min(0).max(2))
/** Half stars: "4.5". */
const score = z.union([z.number(), text]).transform(Number).pipe(z.number().min(0).max(5).multipleOf(0.5))

/** A step of an order, taken on the card in a letter. The code alone tells which order it is. */
const step = { order_code: text, letter_id: whole.optional() }

export const mentorOrderCalls = {
  /** Orders a service and answers the trade number under which it can be paid; empty when it is paid. */
  'ucenter/payedmentor': call<string>()({
    purchase_id: purchaseId,
    card_id: whole,
    /** 0 by the game, 1 by the day. */
    type: flag,
    number: whole.pipe(z.int().min(1, '最少1局').max(999, '最多999局')),
    remark: prose.max(80, '备注最多80个字').default(''),
    /** 0 star coins, 1 WeChat Pay, 2 Alipay. */
    pay_type: whole.pipe(z.union([z.literal(0), z.literal(1), z.literal(2)])),
  }),
  'ucenter/orderinfo': call<MentorOrder>()({ order_code: text }),

  'ucenter/acceptorder': call<null>()(step),
  'ucenter/refuseorder': call<null>()({
    ...step,
    /** See `refuseArray`. */
    refuse_order_resion: whole.pipe(z.int().min(1).max(refuseArray.length)).default(1),
    /** 1: the mentor takes no orders from this buyer any more. */
    refuse_user: flag.default(0),
  }),
  'ucenter/cancelorder': call<null>()(step),
  'ucenter/completeorder': call<null>()(step),

  /** Rates a completed order, or with `complaint` 1 complains of one. */
  'ucenter/evaluate': call<null>()({
    order_code: text,
    /** The ids of tags. */
    evaluate: nested(z.array(whole).max(3, '最多不能超过3个!')).default([]),
    discribe: prose.max(130, '投诉内容最多130个字').default(''),
    multi_media: nested(media).default([]),
    technical_average_score: score,
    service_average_score: score,
    sound_average_score: score,
    complaint: flag.default(0),
  }),
  'ucenter/addattr': call<null>()({
    attrValue: text.max(5, '字数不能超过5个!'),
    order_code: text,
    type: ratingClass,
  }),
  'ucenter/delattr': call<null>()({ attr_id: whole }),
}

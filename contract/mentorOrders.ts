import { z } from 'zod'
import { call } from './call'
import type { MentorCard } from './cards'
import { nested, text, whole } from './fields'
import type { JsonText } from './jsonText'

export const OrderState = {
  unpaid: -1,
  waiting: 0,
  accepted: 1,
  completed: 2,
  rated: 3,
  cancelled: -2,
  refused: -3,
  complained: -4,
  examined: -5,
  /** A complaint was settled. */
  settled: -6,
} as const

const picture = z.object({ type: z.literal('image'), value: text })
const video = z.object({
  type: z.literal('video'),
  value: text,
  toppic: text,
  original: text,
  seconds: text.regex(/^\d\d:\d\d:\d\d$/),
})
const media = z.array(z.union([picture, video])).max(20)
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
  /** 0 until rated. */
  technical_average_score: number
  service_average_score: number
  sound_average_score: number
  card: MentorCard
}

/** Half stars: "4.5". */
const score = z.union([z.number(), text]).transform(Number).pipe(z.number().min(0).max(5).multipleOf(0.5))

/** A step of an order, taken on the card that a letter carries. */
const step = { order_code: text, letter_id: whole.optional() }

export const mentorOrderCalls = {
  'ucenter/addattr': call<null>()({ attrValue: text, order_code: text, type: whole }),
  'ucenter/delattr': call<null>()({ attr_id: whole }),

  /** Orders a service and answers the trade number under which it can be paid; empty when it is paid. */
  'ucenter/payedmentor': call<string>()({
    card_id: whole,
    /** 0 by the game, 1 by the day. */
    type: whole.pipe(z.union([z.literal(0), z.literal(1)])),
    number: whole.pipe(z.number().min(1).max(999)),
    remark: text.max(80, '备注最多80个字').default(''),
    /** 0 star coins, 1 WeChat Pay, 2 Alipay. */
    pay_type: whole.pipe(z.union([z.literal(0), z.literal(1), z.literal(2)])),
  }),
  'ucenter/orderinfo': call<MentorOrder>()({ order_code: text }),
  'ucenter/acceptorder': call<null>()(step),
  'ucenter/cancelorder': call<null>()(step),
  'ucenter/completeorder': call<null>()(step),
  'ucenter/refuseorder': call<null>()({
    ...step,
    /** 1 to 7. */
    refuse_order_resion: whole.pipe(z.number().min(1).max(7)).default(1),
    /** 1: the mentor takes no orders from this buyer any more. */
    refuse_user: whole.default(0),
  }),
  /** Rates a completed order, or with `complaint` 1 complains of one. */
  'ucenter/evaluate': call<null>()({
    order_code: text,
    evaluate: nested(z.array(whole).max(3, '最多不能超过3个!')).default([]),
    discribe: text.max(130, '投诉内容最多130个字').default(''),
    multi_media: nested(media).default([]),
    technical_average_score: score,
    service_average_score: score,
    sound_average_score: score,
    complaint: whole.default(0),
  }),
}

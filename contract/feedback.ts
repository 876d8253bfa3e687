import { z } from 'zod'
import { call } from './call'
import { nested, text, wasteId } from './fields'
import { sessionCode } from './letter'

const picture = z.object({
  type: z.literal('img'),
  /** A path in the bucket. */
  value: text,
  toppic: text,
  original: text,
})
export type FeedbackPicture = z.infer<typeof picture>

export const feedbackCalls = {
  /** Reports a user to the operators. */
  'zuser/addfeedback': call<null>()({
    title: text,
    cate_id: text,
    cate_title: text,
    cate_name: text.default(''),
    pic: nested(z.array(picture)),
    describe: text,
    obj_waste_id: wasteId,
    /** 0 when the two have never written to each other. */
    session_code: sessionCode,
  }),
}

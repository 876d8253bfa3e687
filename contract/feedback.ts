import { z } from 'zod'
import { call } from './call'
import { listOf, text, wasteId } from './fields'
import { sessionCode } from './letter'

const picture = z.object({
  type: z.literal('img'),
  /** A path in the bucket. */
  value: text,
  toppic: text,
  original: text,
})
export type FeedbackPicture = z.infer<typeof picture>

const complaint = {
  title: text,
  cate_id: text,
  cate_title: text,
  cate_name: text.default(''),
  pic: listOf(picture),
  describe: text,
  /** The reported user; nobody in a report of a group. */
  obj_waste_id: wasteId.optional(),
  /** The group, or the private chat: 0 when the two have never written to each other. */
  session_code: sessionCode,
}

export const feedbackCalls = {
  /** Tells the operators something. Each kind of report has a form of its own. */
  'zuser/addfeedback': call<null>()(complaint),
}

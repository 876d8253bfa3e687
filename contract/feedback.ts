import { z } from 'zod'
import { call } from './call'
import { listOf, text, wasteId, whole } from './fields'
import { sessionCode } from './letter'

const picture = z.object({
  type: z.literal('img'),
  /** A path in the bucket. */
  value: text,
  toppic: text,
  original: text,
})
export type FeedbackPicture = z.infer<typeof picture>

/** What a report is of, where that is neither a user nor a group. */
export const ReportType = { room: 3 } as const

const complaint = {
  title: text,
  cate_id: text,
  cate_title: text,
  cate_name: text.default(''),
  pic: listOf(picture),
  describe: text,
  type: whole.optional(),
  /** The reported user; nobody in a report of a group or room. */
  obj_waste_id: wasteId.optional(),
  /** The group, the room, or the private chat: 0 when the two have never written to each other. */
  session_code: sessionCode,
}

export const feedbackCalls = {
  /** Tells the operators something. Each kind of report has a form of its own. */
  'zuser/addfeedback': call<null>()(complaint),
}

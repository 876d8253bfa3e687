import { z } from 'zod'
import { call } from './call'
import { listOf, prose, purchaseId, text, wasteId, whole } from './fields'
import { sessionCode } from './letter'

const picture = z.object({
  type: z.literal('img'),
  /** A path in the bucket. */
  value: text,
  toppic: text,
  original: text,
})

/** What a report is of, where that is neither a user nor a group. */
export const ReportType = { room: 3 } as const

const complaint = {
  purchase_id: purchaseId,
  title: text,
  cate_id: text,
  cate_title: text,
  cate_name: text.default(''),
  pic: listOf(picture),
  describe: prose,
  type: whole.optional(),
  /** The reported user; nobody in a report of a group or room. */
  obj_waste_id: wasteId.optional(),
  /** The group, the room, or the private chat: 0 when the two have never written to each other. */
  session_code: sessionCode,
}

/** How much a suggestion matters to whoever makes it: low, medium, high; the number 0 when they have not said. */
const level = z.literal([0, '0', '1', '2'])
export type SuggestionLevel = z.infer<typeof level>

const suggestion = {
  purchase_id: purchaseId,
  title: text,
  level_id: level,
  pic: listOf(picture),
  describe: prose,
}

export const feedbackCalls = {
  /** Tells the operators something. Reports and suggestions have a form each. */
  'zuser/addfeedback': call<null>()(complaint, suggestion),
}

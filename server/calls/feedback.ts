import { feedbackCalls, ReportType } from '#contract/feedback'
import { accepted } from '../answer'
import { bucketPlaceOf } from '../media/addresses'
import { expectUser } from '../rules/account/accounts'
import { expectGroup } from '../rules/groups'
import { once } from '../rules/money/purchases'
import { reportGroup, reportRoom, reportUser } from '../rules/reports'
import { expectAnyRoom } from '../rules/room/rooms'
import { suggest } from '../rules/suggestions'
import { serve } from '../serve'

export const feedback = serve(feedbackCalls, {
  'zuser/addfeedback': (work, fields) => {
    const { purchase_id, title, describe, pic } = fields
    const pictures = pic.map(({ value }) => bucketPlaceOf(value, work.origin))
    if (fields.level_id !== undefined) {
      const { level_id } = fields
      once(work, purchase_id, () => suggest(work, { level_id, title, describe, pictures }))
      return accepted('感谢你的建议，我们会认真阅读')
    }
    const { type, obj_waste_id, session_code, cate_title } = fields
    const told = { category: cate_title, title, describe, pictures }
    once(work, purchase_id, () => {
      // Whoever was banned from a room may have the more reason to report it.
      if (type === ReportType.room) return reportRoom(work, expectAnyRoom(work.db, session_code).room, told)
      if (obj_waste_id) return reportUser(work, expectUser(work.db, obj_waste_id), session_code, told)
      return reportGroup(work, expectGroup(work.db, session_code), told)
    })
    return accepted('举报已提交，我们会尽快处理')
  },
})

import { feedbackCalls, ReportType } from '#contract/feedback'
import { accepted } from '../answer'
import { expectUser } from '../rules/accounts'
import { expectCrowd } from '../rules/crowds'
import { reportCrowd, reportRoom, reportUser } from '../rules/reports'
import { expectRoom } from '../rules/rooms'
import { serve } from '../serve'

export const feedback = serve(feedbackCalls, {
  'zuser/addfeedback': (work, { type, obj_waste_id, session_code, cate_title, title, describe, pic }) => {
    const pictures = pic.map(({ value }) => value)
    const told = { category: cate_title, title, describe, pictures }
    if (type === ReportType.room) reportRoom(work, expectRoom(work.db, work.user, session_code).room, told)
    else if (obj_waste_id) reportUser(work, expectUser(work.db, obj_waste_id), session_code, told)
    else reportCrowd(work, expectCrowd(work.db, session_code), told)
    return accepted('举报已提交，我们会尽快处理')
  },
})

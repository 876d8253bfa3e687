import { feedbackCalls } from '#contract/feedback'
import { accepted, Refusal } from '../answer'
import { expectUser } from '../rules/accounts'
import { conversationOf } from '../rules/conversations'
import { report } from '../rules/reports'
import { serve } from '../serve'

export const feedback = serve(feedbackCalls, {
  'zuser/addfeedback': (work, { obj_waste_id, session_code, cate_title, title, describe, pic }) => {
    const { db, user } = work
    const reported = expectUser(db, obj_waste_id)
    if (reported.id === user.id) throw new Refusal('不能举报自己')
    if (session_code && session_code !== conversationOf(db, user, reported))
      throw new Refusal('该用户不在这个聊天里')
    const pictures = pic.map(({ value }) => value)
    report(work, user, reported, { category: cate_title, title, describe, pictures, session_code })
    return accepted('举报已提交，我们会尽快处理')
  },
})

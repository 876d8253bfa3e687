import { crowdCalls } from '#contract/crowds'
import { accepted } from '../answer'
import { expectUser } from '../rules/accounts'
import { isMemberOf, membership } from '../rules/conversations'
import { crowdRecord, expectCrowd, inviteToCrowd, joinCrowd } from '../rules/crowds'
import { serve } from '../serve'

export const crowds = serve(crowdCalls, {
  'letter/crowdinfo': ({ db }, { session_code }) => crowdRecord(db, expectCrowd(db, session_code)),

  'letter/joincrowd': (context, { session_code }) => {
    const { db, user } = context
    const crowd = expectCrowd(db, session_code)
    if (isMemberOf(db, user, session_code)) return accepted('您已在该群聊中')
    joinCrowd(context, user, crowd)
    return accepted('加入成功')
  },

  'letter/invitecrowd': (context, { session_code, ids }) => {
    const { db, user } = context
    const crowd = expectCrowd(db, session_code)
    membership(db, user, session_code)
    for (const id of new Set(ids)) {
      const other = expectUser(db, id)
      if (!isMemberOf(db, other, session_code)) inviteToCrowd(context, user, crowd, other)
    }
    return accepted('邀请已发送')
  },
})

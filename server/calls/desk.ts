import { deskCalls } from '#contract/desk'
import { accepted, Refusal } from '../answer'
import { moveClock } from '../clock'
import { decide, pendingDecisions } from '../decisions'
import { sentSms } from '../outside/sms'
import { userByNumber } from '../rules/accounts'
import { readFact, writeFact } from '../rules/facts'
import { book } from '../rules/ledger'
import { revokeSessions } from '../rules/sessions'
import { newestVersion } from '../rules/versions'
import { serve } from '../serve'

export const desk = serve(deskCalls, {
  sms: ({ db }, { mobile }) => sentSms(db, mobile),

  decisions: (work, { id, accept, reason }) => {
    if (id) decide(work, id, accept, reason)
    return pendingDecisions(work.db)
  },

  coins: (work, { waste_id, amount }) => {
    const to = userByNumber(work.db, waste_id)
    if (!to) throw new Refusal('没有这个用户')
    book(work, { to, cents: amount * 100, reason: 'desk', memo: '平台赠送' })
    return accepted('星币已到账')
  },

  clock: ({ db, now, afterwards }, { forward }) => {
    if (forward) {
      writeFact(db, 'clock_ahead', readFact(db, 'clock_ahead', 0) + forward)
      afterwards(() => moveClock(forward))
    }
    return now + forward
  },

  version: ({ db }, { version }) => {
    if (version) writeFact(db, 'app_version', version)
    return newestVersion(db)
  },

  revoke: ({ db }, { waste_id }) => {
    const user = userByNumber(db, waste_id)
    if (!user) throw new Refusal('没有这个用户')
    revokeSessions(db, user)
    return accepted('已在所有手机上退出登录')
  },
})

import { deskCalls } from '#contract/desk'
import { accepted } from '../answer'
import { moveClock } from '../clock'
import { decide, pendingDecisions } from '../decisions'
import { sentSms } from '../outside/sms'
import { expectUser } from '../rules/accounts'
import { readFact, writeFact } from '../rules/facts'
import { book } from '../rules/ledger'
import { revokeSessions } from '../rules/sessions'
import { newestVersion } from '../rules/versions'
import { renewYouthPassword } from '../rules/youth'
import { serve } from '../serve'

export const desk = serve(deskCalls, {
  sms: ({ db }, { mobile }) => sentSms(db, mobile),

  decisions: (work, { id, accept, reason, amounts }) => {
    if (id) decide(work, id, accept, reason, amounts)
    return pendingDecisions(work.db)
  },

  coins: (work, { waste_id, amount }) => {
    const to = expectUser(work.db, waste_id)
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

  youth: ({ db }, { waste_id }) => renewYouthPassword(db, expectUser(db, waste_id)),

  revoke: ({ db }, { waste_id }) => {
    revokeSessions(db, expectUser(db, waste_id))
    return accepted('已在所有手机上退出登录')
  },
})

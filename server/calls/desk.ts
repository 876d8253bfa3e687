import { deskCalls } from '#contract/desk'
import { accepted, Refusal } from '../answer'
import { moveClock } from '../clock'
import type { Database } from '../database'
import { readFact, writeFact } from '../facts'
import { sentSms } from '../phones/sms'
import { userByNumber } from '../rules/account/accounts'
import { decide, pendingDecisions } from '../rules/decisions'
import { book, talkOn } from '../rules/money/ledger'
import { revokeSessions } from '../sessions'
import { newestVersion } from '../rules/versions'
import { renewYouthPassword } from '../rules/youth'
import { serve } from '../serve'
import { examplePage } from './pageExamples'

/** Whoever talks goes on for so many seconds at once, and pays for them. Nobody talks through a longer jump. */
const TALK = 600

function userNumbered(db: Database, waste_id: number) {
  const user = userByNumber(db, waste_id)
  if (!user) throw new Refusal(`Nobody has the number ${waste_id}.`)
  return user
}

export const desk = serve(deskCalls, {
  sms: ({ db }, { mobile }) => sentSms(db, mobile),

  decisions: (work, { id, accept, reason, amounts }) => {
    if (id) decide(work, id, accept, reason, amounts)
    return pendingDecisions(work)
  },

  example: (opening, { path, waste_id }) =>
    examplePage({ ...opening, user: userNumbered(opening.db, waste_id) }, path),

  coins: (work, { waste_id, amount }) => {
    const to = userNumbered(work.db, waste_id)
    book(work, { to, cents: amount * 100, reason: 'desk', memo: '平台赠送' })
    return accepted('星币已到账')
  },

  clock: ({ db, now, afterwards }, { forward }) => {
    if (forward) {
      writeFact(db, 'clock_ahead', readFact(db, 'clock_ahead', 0) + forward)
      // Whoever moves the clock wants to see what becomes due.
      writeFact(db, 'deadlines_wait_until', 0)
      if (forward <= TALK) talkOn(db, forward)
      afterwards(() => moveClock(forward))
    }
    return now + forward
  },

  version: ({ db }, { version }) => {
    if (version) writeFact(db, 'app_version', version)
    return newestVersion(db)
  },

  youth: ({ db }, { waste_id }) => renewYouthPassword(db, userNumbered(db, waste_id)),

  revoke: ({ db }, { waste_id }) => {
    revokeSessions(db, userNumbered(db, waste_id))
    return accepted('已在所有手机上退出登录')
  },
})

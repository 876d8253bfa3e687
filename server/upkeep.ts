import { machineTime } from './clock'
import { type Database, transact, type Work } from './database'
import { readFact, writeFact } from './facts'
import { attempt } from './log'
import { watchFiles } from './media/unnamedFiles'
import { forgetPushes } from './phones/push'
import { watchCalls } from './rules/voiceCalls/calling'
import { forgetCaptchas } from './rules/account/captchas'
import { watchMeters } from './rules/money/ledger'
import { watchVoices } from './rules/room/microphones'
import { endWaitingOrders } from './rules/room/roomGifts'
import { forgetPurchases } from './rules/money/purchases'
import { endPackets } from './rules/chat/redPackets'
import { endOldOrders } from './rules/mentors/mentorOrders'
import { watchRewardTasks } from './rules/shop/rewardTasks'
import { watchLinks } from './rules/room/roomLinks'
import { watchRooms } from './rules/room/roomPeople'
import { keepTasks } from './rules/taskMarket/taskMarket'

const HOUR = 3600
const DAY = 24 * HOUR

/**
 * What becomes due by itself as time passes: something expires, is paid back or ends. Each runs once a second. The desk
 * may move the clock on by days, so look at `now` only. After a day or more without the server all of them wait for
 * another day, in which people can still do what they had time for.
 */
const duties: ((work: Work) => void)[] = [
  forgetCaptchas,
  forgetPurchases,
  forgetPushes,
  endPackets,
  keepTasks,
  endOldOrders,
  endWaitingOrders,
  watchRewardTasks,
  watchFiles,
]

/** What goes by who is there now, and so never waits. */
const watches: typeof duties = [watchCalls, watchVoices, watchRooms, watchLinks, watchMeters]

export function keepUp(db: Database) {
  const due = [...watches]
  attempt(() => {
    if (!transact(db, deadlinesWait)) due.push(...duties)
  })
  for (const duty of due) attempt(() => transact(db, duty))
}

function deadlinesWait({ db, now }: Work) {
  const time = machineTime()
  // A database from before there were deadlines doesn't tell, so that its people get the whole day.
  const off = time - readFact(db, 'kept_up_at', 0)
  if (off >= HOUR) writeFact(db, 'kept_up_at', time)
  const until = readFact(db, 'deadlines_wait_until', 0)
  if (off < DAY) return now < until
  // Of a day that wasn't over when the server went off, the rest follows, or one that is often off would never end it.
  const left = until - (now - off)
  writeFact(db, 'deadlines_wait_until', now + (left > 0 ? left : DAY))
  return true
}

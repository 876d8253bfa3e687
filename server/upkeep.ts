import { type Database, transact, type Work } from './database'
import { attempt } from './log'
import { forgetPushes } from './outside/push'
import { watchCalls } from './rules/calling'
import { forgetCaptchas } from './rules/captchas'
import { watchMeters } from './rules/ledger'
import { watchVoices } from './rules/microphones'
import { forgetPurchases } from './rules/purchases'
import { endPackets } from './rules/redPackets'
import { watchRewardTasks } from './rules/rewardTasks'
import { watchLinks } from './rules/roomLinks'
import { watchRooms } from './rules/roomPeople'
import { keepTasks } from './rules/taskMarket'

/**
 * What becomes due by itself as time passes: something expires, is paid back or ends.
 * Each runs once a second. The desk may move the clock on by days, so look at `now` only.
 */
const duties: ((work: Work) => void)[] = [
  forgetCaptchas,
  forgetPurchases,
  forgetPushes,
  watchCalls,
  endPackets,
  watchVoices,
  watchRooms,
  watchLinks,
  watchMeters,
  keepTasks,
  watchRewardTasks,
]

export function keepUp(db: Database) {
  for (const duty of duties) attempt(() => transact(db, duty))
}

import { type Database, transact, type Work } from './database'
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
  endOldOrders,
  endWaitingOrders,
  watchRewardTasks,
  watchFiles,
]

export function keepUp(db: Database) {
  for (const duty of duties) attempt(() => transact(db, duty))
}

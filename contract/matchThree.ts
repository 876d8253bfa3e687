import type { PagedData } from './call'
import { call } from './call'
import { amount, paging, purchaseId, whole } from './fields'
import type { PublicProfile } from './user'

/** A player with the best score so far. */
interface RankedPlayer {
  puser: Pick<PublicProfile, 'waste_id' | 'avatar' | 'nickname' | 'nickname_wechat'>
  score: number
}

export const matchThreeCalls = {
  /** The best score of the user; 0 before the first game. */
  'games/xxlhistory': call<number>()({}),
  'games/xxlgameover': call<null>()({
    purchase_id: purchaseId,
    score: whole,
    /** The seconds that the game took, with those that were bought. */
    use_time: whole,
  }),
  'games/xxlranklist': call<PagedData<RankedPlayer>>()({ ...paging, total: whole.optional() }),
  /** Buys units of 30 seconds. */
  'games/xxlbuytime': call<null>()({
    purchase_id: purchaseId,
    /** Star coins for a unit, as the phone shows it. */
    price: amount,
    number: whole,
  }),
}

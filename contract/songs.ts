import { z } from 'zod'
import { call, type PagedData } from './call'
import { listOf, paging, purchaseId, whole } from './fields'
import type { PopularityRank } from './roomGifts'

/** A song that can be ordered in a room. */
export interface Song {
  id: number
  title: string
  /** Who made it known. */
  nickname: string
  /** Star coins for one, how many one order is, and the unit. */
  skill_price: number
  skill_number: number
  skill_unit: string
}

export interface SongCategory {
  title: string
  songs: Song[]
}

export const songCalls = {
  'soundroom/songcategory': call<PagedData<SongCategory>>()({ room_num: whole }),
  /** Only the numbers of the songs count. */
  'soundroom/ordersong': call<null>()({
    room_num: whole,
    order: listOf(z.object({ id: whole })),
    purchase_id: purchaseId,
  }),
  /** Who has ordered how many songs in the room today. */
  'soundroom/ordersongtoday': call<{ avatar: string; number: number }[]>()({ room_id: whole }),
  'soundroom/songpopularity': call<PopularityRank[]>()({ ...paging, room_id: whole }),
}

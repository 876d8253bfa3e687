import { z } from 'zod'
import { call, type PagedData } from './call'
import { amount, flag, listOf, paging, purchaseId, text, wasteId, whole } from './fields'
import { giftNumber, giving } from './gift'
import type { LetterUser } from './letter'
import { SEATS } from './rooms'

/** What a gift in a room is for: the values of `event`. */
export const RoomOrderEvent = { reward: 0, order: 1, naming: 2 } as const

export interface GiftRank {
  /** The giver. */
  waste_id: number
  puser: LetterUser
  /** Star coins for all of the user's gifts. */
  tmoney: number
}

export interface PopularityRank {
  waste_id: number
  user: LetterUser
  /** How many services were ordered of the user. */
  number: number
}

/** Whose service an order is for, how often, and at what price. */
export const executor = z.object({ waste_id: wasteId, number: giftNumber, unit_price: amount })
export type Executor = z.output<typeof executor>

/** `link` goes with all lists of anchors' rooms. */
const inRoom = { room_id: whole, link: text.optional(), ...paging }

/** Gifts in voice rooms. `room_id` and `scene_id` are the room's number. */
export const roomGiftCalls = {
  /** `event` 1 orders a service that staff dispatches. Answers the number of the gift record. */
  'gift/roombrushgifts': call<number>()({ ...giving, scene_id: whole }),
  /**
   * A gift to each of certain people. One for orders buys the service of those who have a price. Answers the first gift
   * record.
   */
  'soundroom/roomgiftorders': call<number>()({
    purchase_id: purchaseId,
    gift_id: text,
    gift_number: giftNumber,
    price: amount.optional(),
    scene_id: whole,
    /** All seats at most, and the host's one. */
    executor: listOf(executor, SEATS + 1),
    is_prestore: flag.default(0),
  }),

  /** Who has given the most. */
  'soundroom/giftlist': call<PagedData<GiftRank>>()(inRoom),
  /** Of whom the most services were ordered. */
  'soundroom/popularity': call<PopularityRank[]>()(inRoom),
}

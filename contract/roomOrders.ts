import { call, type PagedData } from './call'
import { amount, flag, listOf, paging, prose, text, wasteId, whole } from './fields'
import type { JsonText } from './jsonText'
import type { LetterUser } from './letter'
import { type Executor, executor } from './roomGifts'

/** A gift, as the staff of a room sees it. */
export interface RoomOrder {
  id: number
  scene: number
  scene_id: string
  /** One of `RoomOrderEvent`. */
  event: number
  is_dispatch: number
  /** The giver. */
  waste_id: number
  puser: LetterUser
  gift: { title: string; image: string; price: number }
  number: number
  total_money: number
}

export interface RoomWorker {
  waste_id: number
  unit_price: number
  /** Of how many services a dispatch begins with, unless the order tells. */
  number: number
  puser: LetterUser
}

/**
 * What each service is paid out of an order, all in cents: its price, or its part of what the order has cost where that
 * is less.
 */
export function sharesOf(total: number, services: { number: number; unit_price: number }[]) {
  const asked = services.reduce((sum, { number, unit_price }) => sum + number * unit_price, 0)
  const paid = Math.min(total, asked)
  let [reached, shared] = [0, 0]
  return services.map(({ number, unit_price }) => {
    reached += number * unit_price
    const before = shared
    shared = Math.round((paid * reached) / (asked || 1))
    return shared - before
  })
}

/** The orders of a voice room and its staff, for owner and managers only. `room_id` and `scene_id` are the room's number. */
export const roomOrderCalls = {
  'soundroom/orderlist': call<PagedData<RoomOrder>>()({
    room_id: whole,
    ...paging,
    times: text.default('year'),
    keyword: text.default(''),
  }),
  /** `executor` is empty while nobody has been named. */
  'soundroom/roomorderdetail': call<{ executor: JsonText<Executor[]> }>()({
    record_id: whole,
    scene: whole,
    scene_id: whole,
  }),
  'soundroom/roomworking': call<RoomWorker[]>()({ scene_id: whole }),
  'soundroom/createorder': call<null>()({
    gift_record_id: whole,
    room_num: whole,
    executor: listOf(executor.extend({ nickname: text.optional(), avatar: text.optional() })),
    remark: prose.default(''),
    needer_id: wasteId,
    is_prestore: flag.default(0),
    prestore_time: text.default(''),
  }),
  'soundroom/changeprice': call<null>()({ room_num: whole, waste_id: wasteId, unit_price: amount }),
  'soundroom/cancelrole': call<null>()({ room_num: whole, waste_id: wasteId }),
}

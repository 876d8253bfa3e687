import { z } from 'zod'
import { call, type PagedData } from './call'
import { amount, flag, listOf, paging, purchaseId, text, wasteId, whole } from './fields'
import { giftNumber, giving, sceneId } from './gift'
import type { JsonText } from './jsonText'
import type { LetterUser } from './letter'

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
  number: number
}

/** A gift, as the staff of a room sees it. */
export interface RoomOrder {
  id: number
  scene: number
  scene_id: string
  /** 0 reward, 1 order, 2 naming. */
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
  /** For how many services an order is; the staff member who dispatches it says so. */
  number: number
  puser: LetterUser
}

const executor = { waste_id: wasteId, number: giftNumber, unit_price: amount }
export type Executor = z.output<z.ZodObject<typeof executor>>

const inRoom = { room_id: whole, ...paging }

/** Gifts and services that are paid for in voice rooms. `room_id` and `scene_id` are the room's number. */
export const roomOrderCalls = {
  'gift/roombrushgifts': call<number>()({ ...giving, scene_id: sceneId }),
  /** An order that names its people already. */
  'soundroom/roomgiftorders': call<number>()({
    purchase_id: purchaseId,
    gift_id: text,
    gift_number: giftNumber,
    price: amount.optional(),
    scene_id: sceneId,
    executor: listOf(z.object(executor)),
    is_prestore: flag.default(0),
  }),

  'soundroom/giftlist': call<PagedData<GiftRank>>()(inRoom),
  'soundroom/popularity': call<PopularityRank[]>()(inRoom),

  // What only owner and managers may do.
  'soundroom/orderlist': call<PagedData<RoomOrder>>()({
    ...inRoom,
    times: text.default('year'),
    keyword: text.default(''),
  }),
  /** `executor` is empty while nobody has been named. */
  'soundroom/roomorderdetail': call<{ executor: JsonText<Executor[]> }>()({
    record_id: whole,
    scene: whole,
    scene_id: sceneId,
  }),
  'soundroom/roomworking': call<RoomWorker[]>()({ scene_id: whole }),
  'soundroom/createorder': call<null>()({
    gift_record_id: whole,
    room_num: whole,
    executor: listOf(z.object(executor)),
    remark: text.default(''),
    needer_id: wasteId,
    is_prestore: flag.default(0),
    prestore_time: text.default(''),
  }),
  'soundroom/changeprice': call<null>()({ room_num: whole, waste_id: wasteId, unit_price: amount }),
  'soundroom/cancelrole': call<null>()({ room_num: whole, waste_id: wasteId }),
}

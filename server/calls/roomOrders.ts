import { roomOrderCalls } from '#contract/roomOrders'
import { accepted } from '../answer'
import { expectUser } from '../rules/account/accounts'
import { dispatch } from '../rules/room/roomGifts'
import { changePrice, dismiss, expectWorker, ordersIn, staffOf, workersOf } from '../rules/room/roomOrders'
import { expectStaff } from '../rules/room/rooms'
import { serve } from '../serve'

export const roomOrders = serve(roomOrderCalls, {
  'soundroom/orderlist': (context, { room_id, keyword, times: _, ...paging }) => {
    expectStaff(context.db, context.user, room_id)
    return ordersIn(context, room_id, keyword.trim(), paging)
  },

  'soundroom/roomorderdetail': ({ db, user }, { record_id, scene_id }) => {
    expectStaff(db, user, scene_id)
    const workers = workersOf(db, scene_id, record_id)
    return { executor: workers.length ? JSON.stringify(workers) : '' }
  },

  'soundroom/roomworking': ({ db, user }, { scene_id }) => {
    expectStaff(db, user, scene_id)
    return staffOf(db, scene_id)
  },

  'soundroom/createorder': (work, { gift_record_id, room_num, executor }) => {
    const { db, user } = work
    expectStaff(db, user, room_num)
    for (const { waste_id } of executor) expectWorker(db, room_num, expectUser(db, waste_id))
    dispatch(work, room_num, gift_record_id, executor)
  },

  'soundroom/changeprice': (work, { room_num, waste_id, unit_price }) => {
    expectStaff(work.db, work.user, room_num)
    changePrice(work, room_num, expectUser(work.db, waste_id), Math.round(unit_price * 100))
  },

  'soundroom/cancelrole': (work, { room_num, waste_id }) => {
    expectStaff(work.db, work.user, room_num)
    dismiss(work, room_num, expectUser(work.db, waste_id))
    return accepted('已撤职')
  },
})

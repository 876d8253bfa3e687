import { RoomOrderEvent, roomGiftCalls } from '#contract/roomGifts'
import { accepted } from '../answer'
import { giveOnce } from '../rules/gifts'
import { giftRanks, giveToPeople, giveToRoom, popularityRanks } from '../rules/room/roomGifts'
import { expectRoom } from '../rules/room/rooms'
import { serve } from '../serve'

export const roomGifts = serve(roomGiftCalls, {
  'gift/roombrushgifts': (work, { purchase_id, gift_id, number, scene_id, event }) =>
    giveOnce(work, purchase_id, () =>
      giveToRoom(work, work.user, scene_id, { gift_id, number }, event === RoomOrderEvent.order),
    ),

  'soundroom/roomgiftorders': (work, { purchase_id, gift_id, gift_number: number, scene_id, executor }) => {
    const people = executor.map(({ waste_id }) => waste_id)
    const give = () => giveToPeople(work, work.user, scene_id, { gift_id, number }, people)
    return accepted('礼物已送出', giveOnce(work, purchase_id, give))
  },

  'soundroom/giftlist': ({ db, user }, { room_id, ...paging }) => {
    expectRoom(db, user, room_id)
    return giftRanks(db, room_id, paging)
  },

  'soundroom/popularity': ({ db, user }, { room_id, ...paging }) => {
    expectRoom(db, user, room_id)
    return popularityRanks(db, room_id, paging)
  },
})

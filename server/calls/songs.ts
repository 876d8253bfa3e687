import { songCalls } from '#contract/songs'
import { accepted } from '../answer'
import { idsOf } from '../queries'
import { once } from '../rules/money/purchases'
import { orderSongs, songLists, songRanks, todaysOrderers } from '../rules/room/songs'
import { serve } from '../serve'

export const songs = serve(songCalls, {
  'soundroom/songcategory': ({ db }) => {
    const data = songLists(db)
    return { total: data.length, per_page: data.length, current_page: 1, last_page: 1, data }
  },

  'soundroom/ordersong': (context, { room_num, order, purchase_id }) => {
    once(context, purchase_id, () => orderSongs(context, context.user, room_num, idsOf(order)))
    return accepted('点歌成功!')
  },

  'soundroom/ordersongtoday': (context, { room_id }) => todaysOrderers(context, room_id),
  'soundroom/songpopularity': ({ db }, { room_id, ...paging }) => songRanks(db, room_id, paging),
})

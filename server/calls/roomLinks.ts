import type { PagedData } from '#contract/call'
import { roomLinkCalls } from '#contract/roomLinks'
import type { Room } from '#contract/rooms'
import {
  answer,
  endPk,
  hangUpLink,
  invite,
  matchRandomly,
  saveSettings,
  startPk,
  suggestions,
} from '../rules/roomLinks'
import { roomRecord } from '../rules/rooms'
import { type Context, serve } from '../serve'

/** Nobody looks through more anchors. */
const SHOWN = 50

const roomsFrom =
  (find: (typeof suggestions)['all']) =>
  ({ db, origin }: Context, { room_num }: { room_num: number }): PagedData<Room> => {
    const data = find(db, room_num)
      .slice(0, SHOWN)
      .map((row) => roomRecord(db, row, origin))
    return { total: data.length, per_page: SHOWN, current_page: 1, last_page: 1, data }
  }

export const roomLinks = serve(roomLinkCalls, {
  'soundroom/likeanchor': roomsFrom(suggestions.all),
  'soundroom/samecity': roomsFrom(suggestions.sameCity),
  'soundroom/skillanchor': roomsFrom(suggestions.sameKind),
  'soundroom/getcare': roomsFrom(suggestions.followed),

  'soundroom/randomwheat': (work, { room_num, ...wish }) => matchRandomly(work, work.user, room_num, wish),

  'soundroom/applywheat': (work, { room_num, classify, obj_room_num, result }) => {
    if (classify === 1) invite(work, work.user, room_num, obj_room_num)
    else answer(work, work.user, room_num, obj_room_num, result === 1)
    return null
  },

  'soundroom/closelinkwheat': (work, { room_num }) => {
    hangUpLink(work, work.user, room_num)
    return null
  },
  'soundroom/roomlinksetsave': (work, { room_num, ...link_settings }) => {
    saveSettings(work, work.user, room_num, link_settings)
    return null
  },
  'soundroom/startpk': (work, { room_num }) => {
    startPk(work, work.user, room_num)
    return null
  },
  'soundroom/endpk': (work, { room_num }) => {
    endPk(work, work.user, room_num)
    return null
  },
})

import { roomLinkCalls } from '#contract/roomLinks'
import { accepted } from '../answer'
import { otherAnchors, suggestions } from '../rules/room/anchors'
import {
  answer,
  endPk,
  hangUpLink,
  invite,
  matchRandomly,
  saveSettings,
  startPk,
} from '../rules/room/roomLinks'
import { expectStaff } from '../rules/room/rooms'
import { type Context, serve } from '../serve'

/** Nobody looks through more anchors. */
const shown = { page: 1, pagesize: 30 }

/** For those who run a room: the lists tell where its owner lives and whom they follow, which may be hidden. */
const roomsFor =
  (suggestion: (typeof suggestions)[keyof typeof suggestions]) =>
  (context: Context, { room_num }: { room_num: number }) => {
    expectStaff(context.db, context.user, room_num)
    return otherAnchors(context, room_num, suggestion, shown)
  }

export const roomLinks = serve(roomLinkCalls, {
  'soundroom/likeanchor': roomsFor(suggestions.any),
  'soundroom/samecity': roomsFor(suggestions.sameCity),
  'soundroom/skillanchor': roomsFor(suggestions.sameKind),
  'soundroom/getcare': roomsFor(suggestions.followed),

  'soundroom/randomwheat': (work, { room_num, ...wish }) => matchRandomly(work, work.user, room_num, wish),

  'soundroom/applywheat': (work, { room_num, classify, obj_room_num, result }) => {
    if (classify === 1) invite(work, work.user, room_num, obj_room_num)
    else answer(work, work.user, room_num, obj_room_num, result === 1)
  },

  'soundroom/closelinkwheat': (work, { room_num }) => hangUpLink(work, work.user, room_num),
  'soundroom/roomlinksetsave': (work, { room_num, ...link_settings }) => {
    saveSettings(work, work.user, room_num, link_settings)
    return accepted('设置已保存')
  },
  'soundroom/startpk': (work, { room_num }) => startPk(work, work.user, room_num),
  'soundroom/endpk': (work, { room_num }) => endPk(work, work.user, room_num),
})

import { call, type PagedData } from './call'
import { flag, text, whole } from './fields'
import type { LetterUser } from './letter'
import type { Room } from './rooms'

/** The other room's anchor. */
export interface Rival extends LetterUser {
  roomid: number
}

/** A contest of gifts, as one of the two rooms sees it. */
interface PkState {
  /** Minutes. */
  isNowPkTime: number
  /** How many seconds are left. The scores stay after the end. */
  left: number
  isScoring: boolean
  masterScore: number
  rivalScore: number
}

/** Two rooms that hear each other, as one of them sees it. */
export interface RoomLink {
  id: number
  rival: Rival
  pk?: PkState
}

/** The answer to an invitation names the room that has sent it. */
const room_num = whole

/** What the owner and the managers of an anchor's room do about other rooms. */
export const roomLinkCalls = {
  // Rooms that can be invited: suggestions, those in the same city or of the same kind, those of followed anchors.
  'soundroom/likeanchor': call<PagedData<Room>>()({ room_num }),
  'soundroom/samecity': call<PagedData<Room>>()({ room_num }),
  'soundroom/skillanchor': call<PagedData<Room>>()({ room_num }),
  'soundroom/getcare': call<PagedData<Room>>()({ room_num }),

  /** Links the room with one that fits. Both hear of it by the socket, too. */
  'soundroom/randomwheat': call<Rival>()({
    room_num,
    classify: whole.default(0),
    city_code: text.optional(),
    skill_random: whole.optional(),
    friend_random: whole.optional(),
  }),
  /** `classify`: 1 invites another room, 2 answers its invitation with `result` 1 or 0. */
  'soundroom/applywheat': call<null>()({
    room_num,
    classify: whole,
    obj_room_num: whole,
    result: flag.optional(),
  }),
  'soundroom/closelinkwheat': call<null>()({ room_num }),
  'soundroom/roomlinksetsave': call<null>()({
    room_num,
    gender_preference: whole,
    age_preference: whole,
    area_preference: whole,
    no_accept_friend_invit: flag,
    no_accept_audience_invit: flag,
    no_accept_stranger_invit: flag,
    pk_time: whole,
  }),

  'soundroom/startpk': call<null>()({ room_num, event: whole.default(2) }),
  /** The server counts the scores by itself. */
  'soundroom/endpk': call<null>()({
    room_num,
    master_score: whole.optional(),
    rival_score: whole.optional(),
  }),
}

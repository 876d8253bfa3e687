import { call } from './call'
import type { CrowdInfo } from './conversations'
import { listOf, wasteId } from './fields'
import { type LetterUser, sessionCode } from './letter'

/** A group, as anybody may read of it. */
export interface Crowd extends CrowdInfo {
  crowd_session_code: number
  /** The number of the user who runs it. */
  crowd_creator: number
  /** Who has been there longest comes first. */
  members: { waste_id: number; user: LetterUser }[]
}

/** The calls of groups, which users also call crowds. */
export const crowdCalls = {
  'letter/crowdinfo': call<Crowd>()({ session_code: sessionCode }),
  /** A chat that holds an invitation also names its other user; whoever finds the group otherwise names nobody. */
  'letter/joincrowd': call<null>()({ session_code: sessionCode, obj_waste_id: wasteId.optional() }),
  /** Invites users, each by a letter. */
  'letter/invitecrowd': call<null>()({ session_code: sessionCode, ids: listOf(wasteId) }),
}

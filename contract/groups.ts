import { z } from 'zod'
import { call, type PagedData } from './call'
import type { ChatSettings, CrowdInfo } from './conversations'
import { listOf, paging, prose, purchaseId, region, text, wasteId, whole } from './fields'
import { type LetterUser, sessionCode } from './letter'

/** A group, as anybody may read of it. */
export interface Crowd extends CrowdInfo {
  crowd_session_code: number
  /** The number of the user who runs it. */
  crowd_creator: number
  /** Who has been there longest comes first. */
  members: { waste_id: number; user: LetterUser }[]
  // What the asking user has settled for this group, and for all chats. Only members have either.
  now_user?: { initiate_disturb: number }
  user_set?: ChatSettings
}

/** A group in the list of those that anybody may join, with the beginning of its description. */
export type ListedCrowd = Omit<CrowdInfo, 'crowd_user_number'> & Pick<Crowd, 'crowd_session_code'>

const crowd = { session_code: sessionCode }

/** The calls of groups, which users also call crowds. */
export const groupCalls = {
  /** The server knows the names that belong to the ids of the labels. */
  'letter/createcrowd': call<null>()({
    title: text,
    label_ids: listOf(z.object({ id: whole })),
    /** The same ids as a text: "3,7". */
    crowd_labels_ids: text,
    describe: prose,
    ...region,
    purchase_id: purchaseId,
  }),
  /** Narrowed by a tag, a part of the name and a district. `heat` 1 puts those first that talk now, 2 those that talk most. */
  'letter/crowdlist': call<PagedData<ListedCrowd>>()({
    ...paging,
    mood_id: whole.default(0),
    keyword: text.default(''),
    crowd_code: text.default(''),
    heat: z.union([whole, z.literal('')]).default(''),
  }),
  'letter/crowdinfo': call<Crowd>()(crowd),
  /** A chat that holds an invitation also names its other user; whoever finds the group otherwise names nobody. */
  'letter/joincrowd': call<null>()({ ...crowd, obj_waste_id: wasteId.optional() }),
  /** Invites users, each by a letter. */
  'letter/invitecrowd': call<null>()({ ...crowd, ids: listOf(wasteId, 300) }),
  'letter/outmycrowd': call<null>()(crowd),

  // What the creator alone may do.
  'letter/kickoutcrowd': call<null>()({ ...crowd, obj_waste_id: wasteId }),
  /** A path in the bucket. */
  'letter/crowdlogo': call<null>()({ ...crowd, crowd_logo: text.min(1) }),
  'letter/crowddescribe': call<null>()({ ...crowd, crowd_describe: prose }),
}

import type { Article } from './posts'
import { call, type PagedData } from './call'
import type { GameCard } from './gameCards'
import { giftNumber } from './gift'
import { degrees, listOf, nested, paging, purchaseId, text, wasteId, whole } from './fields'
import type { JsonText } from './jsonText'
import type { Photo } from './photos'
import { voiceClip } from './upload'
import type { PublicProfile } from './user'

/** What a profile shows beyond the public record that lists carry. */
export interface Profile extends PublicProfile {
  /** The pictures of the user's album. */
  atlas: JsonText<Photo[]>
  card: GameCard[]
  get_gift_number: number
}

/** The counters of a profile. Those that the user keeps private are missing for others. */
export interface CareData {
  uinfo: Profile
  /** Likes received. */
  favor: number
  /** Followed users. */
  me_care?: number
  /** Followers. */
  care?: number
  article_number: number
  visitor: number
  ip_address: { city: string }
}

interface WorksColumn {
  name: string
  /** How many posts the column holds for this viewer. */
  number: number
  release: PagedData<Article>
}

/** All works first; the author's locked column second. */
export type WorksData = WorksColumn[]

export interface ListedUser extends PublicProfile {
  province: string
  city: string
}

export const peopleCalls = {
  'ucenter/userview': call<CareData>()({ waste_id: wasteId, current_url: text.default('') }),
  'ucenter/viewother': call<{ user_info: Profile; works: WorksData }>()({ waste_id: wasteId, ...paging }),
  'ucenter/creation': call<WorksData>()({ waste_id: wasteId, current_url: text.default(''), ...paging }),
  /** Others to get to know. `code`: 1 recommended, 2 in the same city, 3 followed. */
  'ucenter/same': call<PagedData<ListedUser>>()({
    ...paging,
    total: whole.optional(),
    code: whole.optional(),
    keywords: text.default(''),
    city: text.default(''),
    /** Users who stay in the list, although they were followed or left since it was begun. */
    stay: listOf(wasteId, 1000).default([]),
  }),
  /** Makes a clip the user's voice introduction. */
  'ucenter/usersound': call<null>()({ user_sound: nested(voiceClip) }),
  /** Makes a school of the table the user's own. */
  'ucenter/getschool': call<null>()({ s_id: whole, name: text }),
  /** The users one follows. */
  'ucenter/mycare': call<PagedData<ListedUser>>()(paging),
  /** Where the user is, in GCJ-02. */
  'ucenter/setposition': call<null>()({ address: text, longitude: degrees, latitude: degrees }),
  /** Pays for a gift that opens a conversation. Its first letter carries the gift. */
  'ucenter/brushgiftstalk': call<null>()({
    purchase_id: purchaseId,
    gift_id: text,
    gift_name: text,
    image: text,
    number: giftNumber,
    obj_waste_id: wasteId,
    obj_nickname: text,
  }),
}

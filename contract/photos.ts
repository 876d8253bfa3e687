import { z } from 'zod'
import { call, type PagedData } from './call'
import type { GameCard } from './gameCards'
import { listOf, paging, prose, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { MOST_PHOTOS, WallGender } from './photoWall'
import type { PublicProfile } from './user'

const photo = z.object({
  /** The picture's full address. */
  image: text.min(1).max(300),
  title: text.max(50).default(''),
  desc: prose.max(200).default(''),
  tags: z.union([z.array(text.max(20)).max(10), z.literal('')]).default(''),
})
export type Photo = z.output<typeof photo>

/** Somebody whom the photo wall shows with one photo of the set. */
export interface PhotoOwner extends Pick<PublicProfile, 'waste_id' | 'nickname' | 'avatar' | 'bio'> {
  atlas: JsonText<Photo[]>
  city: string
  university_name: string
  /** "2000-01-31"; empty when not given. */
  birthday: string
  card: GameCard[]
}

export const photoCalls = {
  /** The user's own set, the newest photo first. */
  'ucenter/photos': call<Photo[]>()({}),
  /** Replaces the whole set. */
  'ucenter/atlas': call<null>()({ atlas: listOf(photo, MOST_PHOTOS) }),

  /** The people of the day, the same ones however often they are asked for. */
  'ucenter/atlasindex': call<PagedData<PhotoOwner>>()(paging),
  /** Further people. Refused with code 2 when no refresh is left today. */
  'ucenter/atlasrefresh': call<PagedData<PhotoOwner>>()({
    ...paging,
    gender: whole.pipe(z.literal(Object.values(WallGender))).optional(),
    /** Only those who live in the user's city. */
    area: whole.pipe(z.literal(1)).optional(),
    purchase_id: purchaseId,
  }),
  /** Buys one more refresh, which lasts until it has brought somebody. */
  'ucenter/goonrefresh': call<null>()({ purchase_id: purchaseId }),
}

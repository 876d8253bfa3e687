import { z } from 'zod'
import { call, type PagedData } from './call'
import type { GameCard } from './cards'
import { listOf, paging, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import type { PublicProfile } from './user'

/** So many photos a set can hold. */
export const MOST_PHOTOS = 100

const photo = z.object({
  /** The picture's full address. */
  image: text.min(1).max(300),
  title: text.max(50).default(''),
  desc: text.max(200).default(''),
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

/** What another refresh of the wall costs, in star coins. */
export const REFRESH_PRICE = 2

/** What the wall's filter can ask for: the values of `gender`, which differ from those of the records. */
export const WallGender = { woman: 0, man: 1, secret: 2 } as const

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
  }),
  /** Buys one more refresh, which lasts until it has brought somebody. */
  'ucenter/goonrefresh': call<null>()({ purchase_id: purchaseId }),
}

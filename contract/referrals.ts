import { call, type PagedData } from './call'
import { paging, text, whole } from './fields'
import type { ListedUser } from './people'

/** Somebody whom the user has brought here, or who has brought the user. */
export interface RelatedUser extends ListedUser {
  /** The district; empty when the user hides it. */
  area: string
}

export const referralCalls = {
  /** Whoever named the user as referrer. */
  'ucenter/myrecommend': call<PagedData<RelatedUser>>()({
    ...paging,
    total: whole.optional(),
    code: whole.optional(),
    keywords: text.default(''),
    city: text.default(''),
  }),
  /** How many people the user has brought here, and what they have brought in, in star coins. */
  'ucenter/myreferrals': call<{ money: number; count: number }>()({ code: whole.optional() }),
  /** The user's own referrer; an empty text while there is none. */
  'zuser/toplevel': call<RelatedUser | ''>()({}),
  /** Names a user as the referrer, for good. `parent_id` is what was typed. */
  'zuser/settoplevel': call<null>()({ parent_id: text }),
}

import { call, type PagedData } from './call'
import { paging, text, whole } from './fields'
import type { ListedUser } from './people'

export const referralCalls = {
  /** Whoever named the user as referrer. */
  'ucenter/myrecommend': call<PagedData<ListedUser>>()({
    ...paging,
    total: whole.optional(),
    code: whole.optional(),
    keywords: text.default(''),
    city: text.default(''),
  }),
  /** The user's own referrer; an empty text while there is none. */
  'zuser/toplevel': call<ListedUser | ''>()({}),
  /** Names a user as the referrer, for good. `parent_id` is what was typed. */
  'zuser/settoplevel': call<null>()({ parent_id: text }),
}

import { call } from './call'
import { whole } from './fields'
import type { Profile } from './people'

export const matchingCalls = {
  /** Some others by chance, one of whom the phone picks to talk with. */
  'matching/playmate': call<{ data: Profile[] }>()({
    // The page sends the same for everybody: anybody may be found.
    card_category_id: whole,
    need_gender: whole,
  }),
}

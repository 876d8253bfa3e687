import { call } from './call'

export const promotionCalls = {
  /** A newcomer's first visit to their own page. */
  'promotion/sharingcode': call<null>()({}),
}

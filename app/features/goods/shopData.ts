import type { Answer } from '#contract/call'
import { failureOf } from '#contract/shop/outside'
import { noData } from '@/common/failures'
import { showToast } from '@/kit/messages'

/** The data of a call of the shop server. Otherwise the user reads why there is none, also in a shop's own words. */
export async function shopData<Data>(call: Promise<Answer<Data>>) {
  const answer = await call
  if (answer.code === 1) return answer.data
  showToast(failureOf(answer) || noData)
}

import type { Answer, RefusalCode } from '#contract/call'
import type { OutsideFailure } from '#contract/shop/outside'
import { refused } from '../answer'
import { account } from './shop/account'
import { jd } from './shop/jd'
import { pinduoduo } from './shop/pinduoduo'
import { rebates } from './shop/rebates'
import { rewardTasks } from './shop/rewardTasks'
import { taobao } from './shop/taobao'

/** Everything that the shop server answers under `/shop/api/`. */
export const shop = new Map([...account, ...jd, ...pinduoduo, ...rebates, ...rewardTasks, ...taobao])

/** What comes from outside services fails in their own words. */
const isPassedOn = (path: string) => /\/(vendor\/\w+|dataoke\/tbmiao|jtt\/subsidygoods)$/.test(path)

export function refusedByShop(
  msg: string,
  code: RefusalCode,
  path: string,
): Answer<never> | (Omit<Answer<never>, 'data'> & { data: OutsideFailure }) {
  const answer = refused(msg, code)
  return isPassedOn(path) ? { ...answer, data: { error_response: { sub_msg: msg } } } : answer
}

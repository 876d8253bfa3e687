import { z } from 'zod'
import { call } from './call'
import { listOf, text, whole } from './fields'
import type { Interest } from './user'

export interface InterestGroup {
  id: number
  title: string
  /** Stands in brackets behind the title. */
  remark: string
  /** An emoji; the first groups have one without it. */
  icon: string
  childs: Interest[]
}

export const interestCalls = {
  'ucenter/interestlist': call<InterestGroup[]>()({ keyword: text.default('') }),
  /** Adds an interest to the group `pid`, for everybody. */
  'ucenter/addinterest': call<null>()({ pid: whole, title: text }),
  /** The interests that the user chose, in their order. */
  'ucenter/adduserinterest': call<null>()({ interest: listOf(z.object({ id: whole }), 1000) }),
}

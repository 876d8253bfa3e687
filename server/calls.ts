import { account } from './calls/account'
import { article } from './calls/article'
import { common } from './calls/common'
import { conversations } from './calls/conversations'
import { favorite } from './calls/favorite'
import { feedback } from './calls/feedback'
import { gift } from './calls/gift'
import { letter } from './calls/letter'
import { notice } from './calls/notice'
import { promotion } from './calls/promotion'
import { ucenter } from './calls/ucenter'
import { user } from './calls/user'
import { zuser } from './calls/zuser'

/** Everything that the app server answers under `/api/`. */
export const appCalls = new Map([
  ...user,
  ...zuser,
  ...common,
  ...letter,
  ...conversations,
  ...ucenter,
  ...favorite,
  ...feedback,
  ...article,
  ...gift,
  ...account,
  ...notice,
  ...promotion,
])

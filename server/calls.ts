import { article } from './calls/article'
import { favorite } from './calls/favorite'
import { letter } from './calls/letter'
import { ucenter } from './calls/ucenter'
import { user } from './calls/user'

/** Everything that the app server answers under `/api/`. */
export const appCalls = new Map([...user, ...letter, ...ucenter, ...favorite, ...article])

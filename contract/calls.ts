import type { articleCalls } from './article'
import type { favoriteCalls } from './favorite'
import type { letterCalls } from './letter'
import type { peopleCalls } from './people'
import type { userCalls } from './user'

/** All calls of the app server, by path. */
export type AppCalls = typeof userCalls &
  typeof letterCalls &
  typeof peopleCalls &
  typeof favoriteCalls &
  typeof articleCalls

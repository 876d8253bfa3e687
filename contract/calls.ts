import type { letterCalls } from './letter'
import type { userCalls } from './user'

/** All calls of the app server, by path. */
export type AppCalls = typeof userCalls & typeof letterCalls

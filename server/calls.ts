import { letter } from './calls/letter'
import { user } from './calls/user'

/** Everything that the app server answers under `/api/`. */
export const appCalls = new Map([...user, ...letter])

import { closeCoveredPages, relaunch } from '@/kit/pages'
import { nextTick } from 'vue'
import { orTell } from './navigation'
import { type Leaving, useSession } from './session'

/** Ends the session on this phone. Covered rooms and chats are left first, while the server still listens. */
export async function leaveSession(leaving?: Leaving) {
  closeCoveredPages()
  await nextTick()
  useSession().logout(leaving)
}

/** The same, and shows the login page. */
export async function signOut(leaving?: Leaving) {
  await leaveSession(leaving)
  return orTell(relaunch('/pages/login/login'))
}

import { closeCoveredPages, relaunch } from '@/kit/pages'
import { nextTick } from 'vue'
import { orTell } from './navigation'
import { useSession } from './session'

/**
 * Ends the session on this phone. Covered rooms and chats are left first, while the server still listens. One that has
 * `lapsed` leaves what was written.
 */
export async function endSession(lapsed = false) {
  closeCoveredPages()
  await nextTick()
  useSession().logout(lapsed)
}

/** The same, and shows the login page. */
export async function signOut(lapsed = false) {
  await endSession(lapsed)
  return orTell(relaunch('/pages/login/login'))
}

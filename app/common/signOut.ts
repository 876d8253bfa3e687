import { closeCoveredPages, relaunch } from '@/kit/pages'
import { nextTick } from 'vue'
import { orTell } from './navigation'
import { useSession } from './session'

/** Ends the session on this phone. Covered rooms and chats are left first, while the server still listens. */
export async function leaveSession() {
  closeCoveredPages()
  await nextTick()
  useSession().logout()
}

/** The same, and shows the login page. */
export async function signOut() {
  await leaveSession()
  return orTell(relaunch('/pages/login/login'))
}

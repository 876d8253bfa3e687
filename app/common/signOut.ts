import { relaunch } from '@/kit/pages'
import { orTell } from './navigation'
import { useSession } from './session'

/** Ends the session on this phone, and shows the login page. */
export function signOut() {
  useSession().logout()
  return orTell(relaunch('/pages/login/login'))
}

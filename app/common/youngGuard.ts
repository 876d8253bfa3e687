import { showToast } from '@/kit/messages'
import { relaunch } from '@/kit/pages'
import { orTell } from './navigation'
import { useSession } from './session'
import { signOut } from './signOut'

/**
 * Keeps somebody in youth mode out of the app at night, and on their own page otherwise. True when it does, and
 * the page that asked has nothing more to do.
 */
export function youngGuard() {
  const { userInfo } = useSession()
  const { young_type, token } = userInfo.value
  if (young_type !== 1) return false

  const hour = new Date().getHours()
  if (hour >= 6 && hour < 22) {
    void orTell(relaunch('/pages/service/youngmy', { animation: 'slide-in-right' }))
    return true
  }
  showToast('青少年保护规定,22:00-6:00不允许登录!')
  setTimeout(() => {
    // Somebody else may have signed in since.
    if (userInfo.value.token === token) void signOut()
  }, 1500)
  return true
}

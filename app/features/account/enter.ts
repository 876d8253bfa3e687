import type { UserInfo } from '#contract/user'
import { relaunch } from '@/kit/pages'
import { orTell } from '@/common/navigation'
import { useSession } from '@/common/session'

/** Ends every way to sign in: the session stands, and the user's own page takes the place of all others. */
export function enter(userinfo: UserInfo) {
  useSession().login(userinfo)
  void orTell(relaunch('/pages/user/user'))
}

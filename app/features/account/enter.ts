import type { UserInfo } from '#contract/user'
import { orTell } from '@/common/navigation'
import { useSession } from '@/common/session'
import { relaunch } from '@/kit/pages'

/**
 * Ends every way to sign in: the session stands, and the user's own page takes the place of all others. Resolves
 * when it is there.
 */
export async function enter(userinfo: UserInfo) {
  useSession().login(userinfo)
  await orTell(relaunch('/pages/user/user'))
}

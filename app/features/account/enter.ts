import type { UserInfo } from '#contract/user'
import { direct } from '@/common/http'
import { orTell } from '@/common/navigation'
import { useSession } from '@/common/session'
import { systemInfo } from '@/kit/device'
import { relaunch } from '@/kit/pages'
import { pushClientId } from '@/kit/push'

/**
 * Ends every way to sign in: the session stands, and the user's own page takes the place of all others. Resolves
 * when it is there.
 */
export async function enter(userinfo: UserInfo) {
  useSession().login(userinfo)
  // Only notices depend on it, so the user needn't hear of a failure.
  savecid().catch(() => console.warn('This phone is not registered for notices'))
  await orTell(relaunch('/pages/user/user'))
}

/** From now on this phone gets the notices of the signed-in user. */
function savecid() {
  const { device_id, brand, oaid, model, rom_name } = systemInfo()
  return direct('user/savecid', 'post', {
    cid: pushClientId(),
    device_id,
    device_brand: brand.toLowerCase(),
    oaid,
    device_model: model,
    rom_name,
  })
}

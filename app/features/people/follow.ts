import { Mark } from '#contract/marks'
import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

const { userInfo } = useSession()

export const isCared = (waste_id: number) => !!userInfo.value.cares?.includes(waste_id)

/** Follows a user, or ends it. The own record is fresh afterwards, and with it what `isCared` says. */
export async function doCare(waste_id: number) {
  const user = { platform: 'myapp', classify: Mark.follow, target_id: waste_id }
  const { code, msg } = isCared(waste_id)
    ? await $http('favorite/cancelcare', 'post', { ...user, event: 1 })
    : await $http('favorite/create', 'post', { ...user, type: 4 })
  if (code === 1) await refreshUser()
  else showToast(msg, { position: 'top' })
}

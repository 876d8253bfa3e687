import { visit } from '@/common/navigation'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { quickMenu } from '@/features/qrCodes/quickMenu'
import { showToast } from '@/kit/messages'

// What several entries of the own page lead to.

const { userInfo } = useSession()

const isVerified = () => userInfo.value.state === 1 && userInfo.value.real_authentication === 2

/** What pays out or sells work is open to verified users only; the others are told why. */
export async function isAuthentication() {
  // An operator may have decided since the record was fetched.
  if (!isVerified()) await refreshUser()
  if (isVerified()) return true
  showToast(userInfo.value.state === 1 ? '用户还未实名认证!' : '用户还未绑定手机号!')
  return false
}

export const slideTo = (address: string) => visit(address, { animation: 'slide-in-right' })

/** What the floating menu's items open. */
const menu: Record<string, () => unknown> = {
  ...quickMenu,
  delisting: () => slideTo('/pages/user/delisting'),
}

export const selectMenu = (key: string) => menu[key]?.()

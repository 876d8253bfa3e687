import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'

export const openProfile = (uid: number) => visit('/pages/user/viewuser', { query: { uid } })

/** Opens the page on which the user changes their own profile. */
export const openEditor = () =>
  visit('/pages/user/editInfo', { query: { id: useSession().userInfo.value.waste_id } })

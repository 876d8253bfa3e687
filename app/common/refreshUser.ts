import { $http } from './http'
import { useSession } from './session'

/** Fetches the own record anew. */
export async function refreshUser() {
  const { code, data } = await $http('user/review', 'get', {})
  if (code === 1) useSession().changeInfo(data.userinfo)
}

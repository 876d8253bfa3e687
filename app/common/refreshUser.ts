import { $http } from './http'
import { useSession } from './session'

let asked = 0
let answered = 0

/** Fetches the own record anew. An answer that a later one has overtaken is dropped. */
export async function refreshUser() {
  const question = ++asked
  const { code, data } = await $http('user/review', 'get', {})
  if (code !== 1 || question < answered) return
  answered = question
  useSession().changeInfo(data.userinfo)
}

import type { Answer } from '#contract/call'
import type { UserInfo } from '#contract/user'
import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

/** Once the server has accepted a change, the own record shows it; otherwise the user reads why not. */
export async function changeRecord(call: Promise<Answer<null>>, changed: Partial<UserInfo>) {
  const { code, msg } = await call
  if (code !== 1) return void showToast(msg)
  useSession().changeInfo(changed)
  void refreshUser()
  return true
}

/** Saves the gender or the birthday. */
export const saveInfo = (info: { gender: number } | { birthday: string }) =>
  changeRecord($http('ucenter/infochange', 'post', info), info)

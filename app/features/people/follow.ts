import { Mark } from '#contract/marks'
import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { ask, showToast } from '@/kit/messages'

const { userInfo } = useSession()

export const isCared = (waste_id: number) => !!userInfo.value.cares?.includes(waste_id)

const follow = (target_id: number | string, type: number) =>
  $http('favorite/create', 'post', { classify: Mark.follow, type, target_id })

/**
 * Follows a user; `target_id` may also be the text of their share code. Whoever has blocked them is asked whether to end
 * that first.
 */
export async function followAgain(waste_id: number, type = 4, target_id: number | string = waste_id) {
  const answer = await follow(target_id, type)
  if (answer.code !== 2 || !(await ask(forgiving))) return answer
  await $http('letter/cancelblack', 'get', { session_code: 0, obj_waste_id: waste_id })
  return follow(target_id, type)
}

const forgiving = { content: '对方在你的黑名单里，移出后又可以给你发消息', confirm: '移出并关注' }

const unfollow = (target_id: number, event: number) =>
  $http('favorite/cancelcare', 'post', { classify: Mark.follow, event, target_id })

/**
 * Follows a user, or ends it; `type` and `event` tell the server where from. The own record is fresh afterwards, and
 * with it what `isCared` says.
 */
export async function doCare(waste_id: number, { type = 4, event = 1 } = {}) {
  const { code, msg } = await (isCared(waste_id) ? unfollow(waste_id, event) : followAgain(waste_id, type))
  if (code === 1) await refreshUser()
  else showToast(msg, { position: 'top' })
}

import { dataOrTell } from '@/common/failures'
import { direct } from '@/common/http'
import { ask, showToast } from '@/kit/messages'
import { openGroup } from '@/features/chat/openGroup'

/** Opens the chat of a group. Whoever is no member yet is asked to join first. */
export async function enterGroup(session_code: number) {
  const crowd = await dataOrTell(direct('letter/crowdinfo', 'post', { session_code }))
  if (!crowd) return
  const { crowd_name, crowd_user_number, now_user } = crowd
  if (!now_user) {
    const question = { content: `群聊“${crowd_name}”有${crowd_user_number}位成员`, confirm: '加入群聊' }
    if (!(await ask(question))) return
    const { code, msg } = await direct('letter/joincrowd', 'post', { session_code })
    showToast(msg)
    if (code !== 1) return
  }
  await openGroup({ session_code, crowdinfo: crowd })
}

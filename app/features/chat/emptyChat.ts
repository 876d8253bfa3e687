import { direct } from '@/common/http'
import { ask, showToast } from '@/kit/messages'
import { useConversation } from './conversation'

/** Empties the history of the open conversation, for this user alone. */
export function useEmptying() {
  const { reload } = useConversation()
  return async function emptyChat(session_code: number) {
    if (!(await ask({ content: '清空聊天记录将不允许恢复,是否继续清空?' }))) return
    const answer = await direct('letter/emptychat', 'get', { session_code })
    if (answer.code === 1) await reload()
    else showToast(answer.msg)
  }
}

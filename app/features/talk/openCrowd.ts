import type { ConversationRow, CrowdInfo } from '#contract/conversations'
import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'
import { removeStored, writeStored } from '@/kit/storage'

/** Which group the group chat page opens with, and who takes part in it on this phone. */
interface CrowdChatRecord extends CrowdInfo {
  obj_id: number
  obj_avatar: string
  obj_nickname: string
  session_code: number
  code: 'crowd_chat'
}

declare module '@/kit/storage' {
  interface StoredRecords {
    crowd_chat_record: CrowdChatRecord
  }
}

/** Opens a group from its row in the conversation list; what keeps it closed is told in a toast. */
export async function openCrowd({ session_code, crowdinfo }: ConversationRow) {
  const { waste_id: obj_id, avatar: obj_avatar, nickname: obj_nickname } = useSession().userInfo.value
  const own = { obj_id, obj_avatar, obj_nickname }
  writeStored('crowd_chat_record', { ...own, session_code, ...crowdinfo!, code: 'crowd_chat' })
  if (!(await visit('/pages/chat/crowdchat'))) removeStored('crowd_chat_record')
}

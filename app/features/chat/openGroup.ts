import type { ConversationRow } from '#contract/conversations'
import type { ChatRecord, CrowdRecord } from '#contract/push'
import { visit } from '@/common/navigation'
import { openChat } from '@/common/openChat'
import { useSession } from '@/common/session'
import { removeStored, writeStored } from '@/kit/storage'

/** The group that the group chat page shows, and who takes part in it on this phone. */
interface CrowdChatRecord extends CrowdRecord {
  obj_id: number
  obj_avatar: string
  obj_nickname: string
}

declare module '@/kit/storage' {
  interface StoredRecords {
    crowd_chat_record: CrowdChatRecord
  }
}

/** Opens the chat of a group by its row in a list or its details; what keeps it closed is told in a toast. */
export async function openGroup({
  session_code,
  crowdinfo,
}: Pick<ConversationRow, 'session_code' | 'crowdinfo'>) {
  const { waste_id: obj_id, avatar: obj_avatar, nickname: obj_nickname } = useSession().userInfo.value
  const own = { obj_id, obj_avatar, obj_nickname }
  const { crowd_name, crowd_logo, crowd_labels, crowd_describe, crowd_user_number } = crowdinfo!
  const group = { session_code, crowd_name, crowd_logo, crowd_labels, crowd_describe, crowd_user_number }
  writeStored('crowd_chat_record', { ...own, ...group, code: 'crowd_chat' })
  if (!(await visit('/pages/chat/crowdchat'))) removeStored('crowd_chat_record')
}

/** Opens the conversation of a record, as notices and unsent letters hold it. */
export const openTalk = (record: ChatRecord | CrowdRecord, url?: string) =>
  record.code === 'crowd_chat'
    ? openGroup({ session_code: record.session_code, crowdinfo: record })
    : openChat(record, url)

import type { ChatRecord } from '#contract/push'
import type { PublicProfile } from '#contract/user'
import { removeStored, writeStored } from '@/kit/storage'
import { kefuData } from '@/settings'
import { visit } from './navigation'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The conversation that the private chat page shows. */
    chat_record: ChatRecord
  }
}

/** Opens the private chat with a user. Without a `session_code` the server looks for their conversation. */
export const openChatWith = (
  { waste_id, avatar, nickname }: Pick<PublicProfile, 'waste_id' | 'avatar' | 'nickname'>,
  session_code = 0,
) => openChat({ obj_id: waste_id, obj_avatar: avatar, obj_nickname: nickname, session_code, code: 'chat' })

export const isCustomerService = (waste_id: number) => kefuData.some(({ obj_id }) => obj_id === waste_id)

/** Opens a chat with one of the customer-service accounts. */
export async function openCustomerService() {
  const contact = kefuData[Math.floor(Math.random() * kefuData.length)]
  if (contact) await openChat(contact)
}

/** Opens a private chat. Resolves whether it opened; what keeps it closed is told in a toast. */
export async function openChat(record: ChatRecord, url = '/pages/chat/chatbox') {
  writeStored('chat_record', record)
  const opened = await visit(url)
  if (!opened) removeStored('chat_record')
  return opened
}

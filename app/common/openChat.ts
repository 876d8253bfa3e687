import type { ChatRecord } from '#contract/push'
import { removeStored, writeStored } from '@/kit/storage'
import { visit } from './navigation'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The conversation that the private chat page shows. */
    chat_record: ChatRecord
  }
}

/** Opens a private chat. Resolves whether it opened; what keeps it closed is told in a toast. */
export async function openChat(record: ChatRecord, url = '/pages/chat/chatbox') {
  writeStored('chat_record', record)
  const opened = await visit(url)
  if (!opened) removeStored('chat_record')
  return opened
}

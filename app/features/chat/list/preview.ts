import type { ConversationRow } from '#contract/conversations'
import { previewOf } from '#contract/letterPreview'

/** Whom a private row is about, and whether they wrote the last letter. */
export function peerOf(row: ConversationRow, viewer: number) {
  const writes = row.accept_user_id === viewer
  return { ...(writes ? row.initiate_user : row.accept_user), writes }
}

/** The last letter of a conversation in a few words; calls and orders show even in an emptied one. */
export function rowPreview(row: ConversationRow, viewer: number) {
  const { is_group, who_refuse, empty_show, voice_chat_msg, mentor_order } = row
  if (!is_group && who_refuse.includes(viewer)) return ''
  if (!empty_show.includes(viewer)) return previewOf(row)
  return is_group ? '' : previewOf({ voice_chat_msg, mentor_order })
}

import type { ConversationRow } from '#contract/conversations'
import { fromJson } from '#contract/jsonText'

/** Whom a private row is about, and whether they wrote the last letter. */
export function peerOf(row: ConversationRow, viewer: number) {
  const writes = row.accept_user_id === viewer
  return { ...(writes ? row.initiate_user : row.accept_user), writes }
}

/** The last letter of a conversation in a few words; calls and orders show even in an emptied one. */
export function previewOf(row: ConversationRow, viewer: number) {
  const isPrivate = row.is_group === 0
  const refused = isPrivate && row.who_refuse.includes(viewer)
  const shown = !refused && !row.empty_show.includes(viewer)
  const media = isPrivate ? fromJson(row.pic)?.type : undefined
  const hasPicture = isPrivate ? row.pic : row.images
  const call = fromJson(row.voice_chat_msg) ?? {}

  const tags: [tag: string, shows: unknown][] = [
    ['[小纸条]', shown && row.paper],
    ['[位置]', shown && row.location],
    ['[红包]', shown && row.red_packet_id],
    ['[图片]', shown && (isPrivate ? media === 'img' : row.images)],
    ['[视频]', shown && media === 'video'],
    [row.memo, shown && row.memo && !hasPicture],
    ['[礼物]', shown && row.gifts],
    ['[语音通话]', isPrivate && !refused && Object.keys(call).length],
    ['[导师订单]', isPrivate && !refused && row.mentor_order],
    // What has become of an order.
    [row.mentor_order_msg, shown && row.mentor_order_msg],
  ]
  return tags.flatMap(([tag, shows]) => (shows ? [tag] : [])).join(' ')
}

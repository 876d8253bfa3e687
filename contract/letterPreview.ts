import { fromJson } from './jsonText'
import type { ChatLetter } from './letter'

const mediaTags = { img: '[图片]', video: '[视频]', audio: '[语音]' }
const eventTexts = { creat: '创建了群聊', join: '加入了群聊' }

/** What a letter brings, in the few words that its notice and the list of conversations have room for. */
export function previewOf(letter: Partial<ChatLetter>) {
  const media = fromJson(letter.pic ?? '')
  const event = fromJson(letter.invite_msg || letter.join_msg || '')
  const call = fromJson(letter.voice_chat_msg ?? '') ?? {}
  const parts = [
    event && `${event.nickname}${eventTexts[event.event]}`,
    letter.paper && '[小纸条]',
    letter.location && '[位置]',
    letter.redpacketinfo && `[红包] ${letter.red_packet_type ? '已领取' : letter.redpacketinfo.luckwords}`,
    media ? mediaTags[media.type] : letter.images && '[图片]',
    // What stands beside a picture is its description.
    !media && letter.memo,
    letter.gifts && '[礼物]',
    letter.share_msg && '[邀请入群]',
    Object.keys(call).length && '[语音通话]',
    letter.mentor_order && '[导师订单]',
    letter.mentor_order_msg,
  ]
  return parts.filter(Boolean).join(' ')
}

import { eq } from 'drizzle-orm'
import { fromJson } from '#contract/jsonText'
import type { ChatLetter } from '#contract/letter'
import type { Work } from '../database'
import { prepared } from '../queries'
import { users } from '../tables/users'
import { membership } from './conversations'
import { letterRecord, type LetterWithPeople, REFUSED } from './letters'
import { push } from './push'

const findReceiver = prepared(['id'], (db, { id }) => db.select().from(users).where(eq(users.id, id)))

/** Shows a notice of a letter that its receiver has not read; a tap on it opens the chat. */
export function showNotice(work: Work, row: LetterWithPeople) {
  const { id, accept_id, session_code, state } = row.letter
  if (!accept_id || state === REFUSED) return
  const { muted, read_up_to } = membership(work.db, { id: accept_id }, session_code)
  if (muted || read_up_to >= id) return
  const letter = letterRecord(row, '')
  const { waste_id: obj_id, nickname: obj_nickname, avatar: obj_avatar } = letter.initiate_user
  const param = { obj_id, obj_avatar, obj_nickname, session_code, code: 'chat' } as const
  const receiver = findReceiver(work.db, { id: accept_id })!
  push(work, receiver, { title: obj_nickname, content: previewOf(letter), payload: { event: 0, param } })
}

const mediaNames = { img: '[图片]', video: '[视频]', audio: '[语音]' }

/** A letter in a few words. */
function previewOf({ memo, pic, images, location, gifts, ...letter }: ChatLetter) {
  if (memo) return memo
  const call = fromJson(letter.voice_chat_msg)
  if (call) return call.overdue ? '邀请你语音通话..' : '[语音通话]'
  if (letter.mentor_order) return '[导师订单]'
  if (letter.mentor_order_msg) return letter.mentor_order_msg
  if (letter.share_msg) return '邀请入群'
  if (letter.redpacketinfo)
    return letter.red_packet_type ? '领取了你的红包' : `[红包] ${letter.redpacketinfo.luckwords}`
  const media = fromJson(pic)
  if (media) return mediaNames[media.type]
  if (images) return '[图片]'
  if (location) return '[位置]'
  return gifts ? '[礼物]' : '[消息]'
}

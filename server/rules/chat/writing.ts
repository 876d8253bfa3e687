import { eq } from 'drizzle-orm'
import type { ChatLetter, LetterGift, LetterInvitation, LetterPlace, SentLetter } from '#contract/letter'
import { isBlank } from '#contract/titles'
import { Refusal } from '../../answer'
import type { Work } from '../../database'
import { countUse } from '../../limits'
import { jsonOf, placeOf } from '../../media/addresses'
import type { Context } from '../../serve'
import { gifts } from '../../tables/gifts'
import type { User } from '../../tables/users'
import { SERVICE } from '../account/accounts'
import { putCallInLetter } from '../voiceCalls/calls'
import { announce } from './announcing'
import type { Talk } from './conversations'
import { giftFiles, putGiftInLetter } from '../gifts'
import { letterOfDraft, letterRecord, letterWithPeople, recordOf, storeLetter, type Writing } from './letters'
import { isTrueOfOrder } from '../mentors/mentorOrders'
import { putPacketInLetter } from './redPackets'
import { finishTask } from '../stars/dailyTasks'

/** Of strangers' words none reach somebody in youth mode, whatever brings them. Customer service may answer. */
export function expectReader(from: User, to: User | undefined, words: string[]) {
  if (to?.young_type && to.id !== from.id && from.waste_id !== SERVICE && !words.every(isBlank))
    throw new Refusal('对方已设置未成年保护,不允许发送内容!')
}

/** All words in a letter that somebody has chosen. What a new kind of content says belongs here. */
function wordsOf({ letter, order, packet }: ReturnType<typeof letterWithPeople>) {
  const { memo, paper, location, share_msg } = letter
  const place = location && (JSON.parse(location) as LetterPlace).address
  const invitation = share_msg && (JSON.parse(share_msg) as LetterInvitation).title
  return [memo, paper, place, invitation, order?.remark ?? '', packet?.luckwords ?? '']
}

/** Stores a letter and lets its readers know: `writeLetter(work, user, openConversation(work, user, peer), { memo })`. */
export function writeLetter(work: Work, from: User, talk: Talk, writing: Writing) {
  const { id } = storeLetter(work, from, talk, writing)
  const row = letterWithPeople(work.db, id)
  expectReader(from, talk.other, wordsOf(row))
  announce(work, row)
  return row
}

/** Whether a letter brings anything beside a gift. */
const saysMore = ({
  memo,
  images,
  pic,
  location,
  mentor_order_msg,
  voice_chat_msg,
  red_packet_id,
}: SentLetter) =>
  !isBlank(memo) || !!(images || pic || location || mentor_order_msg || voice_chat_msg || red_packet_id)

/**
 * Takes a letter from a phone: checked, and once, however often it is sent. `findTalk` refuses those who may not
 * write there. A mere gift is paid by now, and has counted as such.
 */
export function takeLetter(
  context: Context,
  sent: SentLetter,
  findTalk: (isMereGift: boolean) => Talk,
): ChatLetter {
  const { db, user, origin } = context
  const known = sent.draft_id && letterOfDraft(db, user, sent.draft_id)
  if (known) return recordOf(context, known.id)
  if (sent.replaces.some((draft_id) => letterOfDraft(db, user, draft_id)))
    throw new Refusal('取回的消息已经发出，再发会多一条')

  const isMereGift = !!sent.gifts && !saysMore(sent)
  if (!isMereGift) countUse({ letters: user.id })
  const talk = findTalk(isMereGift)
  const { mentor_order_msg, voice_chat_msg, red_packet_id } = sent
  if (mentor_order_msg && !isTrueOfOrder(db, user, talk, mentor_order_msg))
    throw new Refusal('订单状态不正确')
  if (!sent.gifts && !saysMore(sent)) throw new Refusal('不能发送空白消息')

  const row = writeLetter(context, user, talk, {
    memo: sent.memo,
    classname: sent.classname,
    images: placeOf(sent.images, origin),
    pic: sent.pic && jsonOf(sent.pic, placeOf, origin),
    location: sent.location && jsonOf(sent.location, placeOf, origin),
    gifts: sent.gifts && JSON.stringify(paidGift(context, talk, sent.gifts)),
    mentor_order_msg,
    ...(voice_chat_msg && putCallInLetter(context, { from: user, to: talk.other, ...voice_chat_msg })),
    ...(red_packet_id && putPacketInLetter(db, user, talk, red_packet_id)),
    draft_id: sent.draft_id || null,
  })
  finishTask(context, user, 'letter')
  return letterRecord(row, origin)
}

/** The gift as it was paid, whatever the phone says of it. Whom it was for `letterRecord` names as they are called now. */
function paidGift(
  { db, user }: Context,
  { session_code, other }: Talk,
  sent: LetterGift,
): Omit<LetterGift, 'obj_nickname'> {
  if (!other) throw new Refusal('群聊里的消息不能附带礼物')
  const { gift_id, number, gift_record_id } = sent
  const letter = { gift_id, number, gift_record_id, session_code: String(session_code) }
  const { id } = putGiftInLetter(db, { from: user, to: other, ...letter })
  const gift = db.select().from(gifts).where(eq(gifts.gift_id, gift_id)).get()!
  const { image, animation_url } = giftFiles(gift, '')
  return {
    platform: 'myapp',
    gift_id,
    gift_name: gift.title,
    image,
    number,
    obj_waste_id: other.waste_id,
    // A greeting has no animation; its gift waits for the receiver's tap.
    ...(gift_record_id && { animation_url, gift_record_id: id }),
  }
}

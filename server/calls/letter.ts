import { eq } from 'drizzle-orm'
import { letterCalls, type LetterGift } from '#contract/letter'
import { Refusal } from '../answer'
import { jsonOf, placeOf } from '../media/addresses'
import { emptyPage } from '../queries'
import { expectUser, nameOf, userByNumber } from '../rules/accounts'
import { conversationOf, membership, openConversation } from '../rules/conversations'
import { giftFiles, putGiftInLetter } from '../rules/gifts'
import { countUnread, history, letterOfDraft, recordOf, storeLetter } from '../rules/letters'
import { publicProfile } from '../rules/profiles'
import { type Context, serve } from '../serve'
import { announce } from '../sockets/chat'
import { gifts } from '../tables/gifts'
import type { User } from '../tables/users'

export const letter = serve(letterCalls, {
  'letter/unread': ({ db, user }) => countUnread(db, user),

  'letter/objuser': ({ db }, { waste_id }) => {
    const peer = expectUser(db, waste_id)
    return { ...publicProfile(peer), young_type: peer.young_type }
  },

  // A pair has one conversation, so the other user is enough to find it.
  'letter/chatinfo': (context, { obj_waste_id, page, pagesize }) => {
    const paging = { page, pagesize }
    const { db, user } = context
    const peer = userByNumber(db, obj_waste_id)
    const session_code = (peer && conversationOf(db, user, peer)) ?? 0
    const letters = session_code
      ? history(context, membership(db, user, session_code), paging)
      : emptyPage(paging)
    return { ...letters, session_code }
  },

  'letter/chatadd': (context, { obj_waste_id, gifts: gift, ...sent }) => {
    const { db, user, origin } = context
    const known = sent.draft_id && letterOfDraft(db, user, sent.draft_id)
    if (known) return recordOf(context, known.id)

    const peer = expectUser(db, obj_waste_id)
    if (sent.memo && peer.young_type) throw new Refusal('对方已设置未成年保护,不允许发送内容!')
    // Nothing on this server proves these yet.
    if (sent.red_packet_id || sent.mentor_order_msg || sent.voice_chat_msg)
      throw new Refusal('暂不支持发送这种消息')
    if (!sent.memo.trim() && !sent.images && !sent.pic && !sent.location && !gift)
      throw new Refusal('不能发送空白消息')

    const letter = storeLetter(context, user, peer, {
      memo: sent.memo,
      classname: sent.classname,
      images: placeOf(sent.images, origin),
      describe: sent.memo && JSON.stringify(sent.describe),
      pic: sent.pic && jsonOf(sent.pic, placeOf, origin),
      location: sent.location && JSON.stringify(sent.location),
      gifts: gift && JSON.stringify(paidGift(context, peer, gift)),
      draft_id: sent.draft_id || null,
    })
    announce(context, letter)
    return recordOf(context, letter.id)
  },
})

/** The gift as it was paid, whatever the phone says of it. */
function paidGift(context: Context, to: User, { gift_id, number, gift_record_id }: LetterGift) {
  const { db, user } = context
  const session_code = String(openConversation(context, user, to))
  const { id } = putGiftInLetter(db, { from: user, to, gift_id, number, gift_record_id, session_code })
  const gift = db.select().from(gifts).where(eq(gifts.gift_id, gift_id)).get()!
  const { image, animation_url } = giftFiles(gift, '')
  return {
    platform: 'myapp',
    gift_id,
    gift_name: gift.title,
    image,
    number,
    obj_waste_id: to.waste_id,
    obj_nickname: nameOf(to),
    // A greeting has no animation; its gift waits for the receiver's tap.
    ...(gift_record_id && { animation_url, gift_record_id: id }),
  } satisfies LetterGift
}

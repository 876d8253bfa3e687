import { letterCalls } from '#contract/letter'
import { accepted } from '../answer'
import { placeOf } from '../media/addresses'
import { emptyPage } from '../queries'
import { expectUser } from '../rules/account/accounts'
import { readAll, readsAbove } from '../rules/chat/announcing'
import { offeredServices } from '../rules/gameCards'
import {
  approach,
  conversationOf,
  membership,
  openConversation,
  pairOf,
  peerByNumber,
} from '../rules/chat/conversations'
import { expectGroupOf } from '../rules/groups'
import { countUnread, history } from '../rules/chat/letters'
import { throwNote } from '../rules/paperNotes'
import { publicProfile } from '../rules/people/profiles'
import { once } from '../rules/money/purchases'
import { takeLetter } from '../rules/chat/writing'
import { serve } from '../serve'

export const letter = serve(letterCalls, {
  'letter/unread': ({ db, user }) => countUnread(db, user),

  'letter/objuser': (context, { waste_id }) => {
    const peer = expectUser(context.db, waste_id)
    return {
      ...publicProfile(peer),
      young_type: peer.young_type,
      personal_voice_price: peer.personal_voice_price / 100,
      card: offeredServices(context, peer),
    }
  },

  'letter/sessioncode': ({ db, user }, { waste_id }) => {
    const peer = peerByNumber(db, waste_id)
    return (peer && conversationOf(db, user, peer)) ?? 0
  },

  // A pair has one conversation, so the other user is enough to find it.
  'letter/chatinfo': (context, { obj_waste_id, page, pagesize }) => {
    const paging = { page, pagesize }
    const { db, user } = context
    const peer = peerByNumber(db, obj_waste_id)
    const session_code = peer && conversationOf(db, user, peer)
    if (!session_code) return { ...emptyPage(paging), session_code: 0 }
    const member = membership(db, user, session_code)
    if (page === 1 && !readsAbove(db, user, pairOf(user, peer))) readAll(context, member)
    return { ...history(context, member, paging), session_code }
  },

  'letter/chatadd': (context, { obj_waste_id, session_code, ...sent }) =>
    takeLetter(context, sent, (isMereGift) => {
      const open = isMereGift ? openConversation : approach
      return open(context, context.user, expectUser(context.db, obj_waste_id))
    }),

  'letter/crowdchatinfo': (context, { session_code, ...paging }) => {
    const { db, user } = context
    const member = expectGroupOf(db, user, session_code)
    if (paging.page === 1 && !readsAbove(db, user, session_code)) readAll(context, member)
    return history(context, member, paging)
  },

  'letter/crowdchatadd': (context, { session_code, ...sent }) =>
    takeLetter(context, sent, () => {
      expectGroupOf(context.db, context.user, session_code)
      return { session_code }
    }),

  // What has arrived is read already. Other servers may keep the time.
  'letter/gettimeout': () => null,

  'letter/sendpaper': (context, { purchase_id, type, images, ...note }) => {
    const { user, origin } = context
    once(context, purchase_id, () =>
      throwNote(context, user, type, { ...note, images: placeOf(images, origin) }),
    )
    return accepted('小纸条已发出')
  },
})

import { and, desc, eq, gt } from 'drizzle-orm'
import { conversationCalls, type ConversationRow } from '#contract/conversations'
import { accepted, Refusal } from '../answer'
import type { Database } from '../database'
import { pageOf } from '../queries'
import {
  changeMember,
  chatSettings,
  conversationOf,
  groupInfo,
  membership,
  peerByNumber,
} from '../rules/chat/conversations'
import { block } from '../rules/people/blocks'
import { followedBy } from '../rules/people/follows'
import { countUnread, emptyHistory, newestIn, recordOf, REFUSED } from '../rules/chat/letters'
import { type Context, serve } from '../serve'
import { blocks } from '../tables/blocks'
import { type Member, members } from '../tables/conversations'
import type { User } from '../tables/users'

const mute = change({ muted: true }, '已设置免打扰')
const unmute = change({ muted: false }, '已取消免打扰')

export const conversations = serve(conversationCalls, {
  'letter/index': (context, paging) => {
    const { db, user } = context
    const rows = db
      .select()
      .from(members)
      .where(and(eq(members.user_id, user.id), gt(members.newest, members.removed_up_to)))
      .orderBy(desc(members.pinned), desc(members.newest))
    const page = pageOf(db, rows, paging)
    const cares = followedBy(db, user)
    return { ...page, data: page.data.map((member) => rowOf(context, member, cares)) }
  },

  'letter/emptychat': ({ db, user }, { session_code, event, letter_id }) => {
    const member = ownMembership(db, user, session_code)
    const newest = newestIn(db, session_code)
    const last = event === REMOVE ? Math.min(letter_id ?? newest, newest) : newest
    const kept = emptyHistory(db, member, last)
    if (event === REMOVE && !kept.length) changeMember(db, member, { removed_up_to: last })
  },

  'letter/chatuserset': ({ db, user }, { session_code }) => ({ session_code, ...chatSettings(db, user) }),

  'letter/chatdisturb': mute,
  'letter/cancelChatDisturb': unmute,
  'letter/setdisturb': (context, { initiate_disturb, ...conversation }) =>
    (initiate_disturb ? mute : unmute)(context, conversation),
  'letter/chattop': change({ pinned: true }, '已置顶'),
  'letter/chattopcancel': change({ pinned: false }, '已取消置顶'),

  'letter/joinblack': (context, sent) => {
    block(context, context.user, otherOf(context, sent))
    return accepted('已加入黑名单')
  },

  'letter/cancelblack': ({ db, user }, { obj_waste_id }) => {
    const other = peerByNumber(db, obj_waste_id)
    if (other)
      db.delete(blocks)
        .where(and(eq(blocks.user_id, user.id), eq(blocks.blocked_id, other.id)))
        .run()
    return accepted('已移出黑名单')
  },
})

/** The `event` that removes a conversation from the list. */
const REMOVE = 4

function rowOf(context: Context, member: Member, cares: number[]): ConversationRow {
  const { db, user } = context
  const isEmptied = member.newest <= member.emptied_up_to && !member.kept.includes(member.newest)
  const letter = recordOf(context, member.newest)
  const { initiate_user_id, accept_user_id, state } = letter
  const own = initiate_user_id === user.waste_id
  const muted = Number(member.muted)
  const crowdinfo = groupInfo(db, member.session_code)
  const followed = Number(cares.includes(own ? accept_user_id : initiate_user_id))
  return {
    ...letter,
    is_group: Number(!!crowdinfo),
    crowdinfo,
    is_top: Number(member.pinned),
    no_read_number: countUnread(db, user, member.session_code),
    // What the other one has settled concerns nobody else.
    initiate_disturb: own ? muted : 0,
    accept_disturb: own ? 0 : muted,
    initiate_care: own ? followed : 0,
    accept_care: own ? 0 : followed,
    empty_show: isEmptied ? [user.waste_id] : [],
    who_refuse: state === REFUSED ? [accept_user_id] : [],
  }
}

function ownMembership(db: Database, user: User, session_code: number) {
  if (!session_code) throw new Refusal('你们还没有聊过天，先打个招呼吧')
  return membership(db, user, session_code)
}

function change(settled: Partial<Pick<Member, 'muted' | 'pinned'>>, msg: string) {
  return ({ db, user }: Context, { session_code }: { session_code: number }) => {
    changeMember(db, ownMembership(db, user, session_code), settled)
    return accepted(msg)
  }
}

/** The other user of a conversation; the number sent has to be theirs. */
function otherOf({ db, user }: Context, sent: { session_code: number; obj_waste_id: number }) {
  ownMembership(db, user, sent.session_code)
  const other = peerByNumber(db, sent.obj_waste_id)
  if (!other || conversationOf(db, user, other) !== sent.session_code)
    throw new Refusal('该用户不在这个聊天里')
  return other
}

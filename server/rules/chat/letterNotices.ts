import { and, eq, lt, ne } from 'drizzle-orm'
import { fromJson } from '#contract/jsonText'
import type { ChatLetter } from '#contract/letter'
import { previewOf } from '#contract/letterPreview'
import type { Work } from '../../database'
import { members } from '../../tables/conversations'
import { type User, users } from '../../tables/users'
import { nameFor, userById } from '../account/accounts'
import { groupInfo, membership } from './conversations'
import { letterRecord, type LetterWithPeople, REFUSED } from './letters'
import { push, pushToAll, takeBack } from '../push'

const INVITATION = '邀请你语音通话..'

/** A tap on it opens the chat that the letter is in. */
function noticeOf(
  receiver: User,
  { initiate_user, session_code }: ChatLetter,
  content: string,
  begin_time?: number,
) {
  const { waste_id: obj_id, nickname: obj_nickname, avatar: obj_avatar } = initiate_user
  const param = { obj_id, obj_avatar, obj_nickname, session_code, code: 'chat' } as const
  return {
    title: nameFor(receiver, initiate_user),
    content,
    payload: { event: 0, param, begin_time },
  } as const
}

const invitationOf = (receiver: User, row: LetterWithPeople) =>
  noticeOf(receiver, letterRecord(row, ''), INVITATION, row.call!.begin_time)

/** Shows a notice of a letter that its receiver has not read. */
export function showNotice(work: Work, row: LetterWithPeople) {
  const { id, accept_id, session_code, state } = row.letter
  if (!accept_id || state === REFUSED) return
  const { muted, read_up_to } = membership(work.db, { id: accept_id }, session_code)
  if (muted || read_up_to >= id) return
  const letter = letterRecord(row, '')
  const calls = fromJson(letter.voice_chat_msg)?.overdue
  const receiver = userById(work.db, accept_id)
  push(work, receiver, calls ? invitationOf(receiver, row) : noticeOf(receiver, letter, previewOf(letter)))
}

/** A call that can't be answered any more rings on no phone. */
export function stopRinging(work: Work, row: LetterWithPeople) {
  const receiver = userById(work.db, row.letter.accept_id!)
  takeBack(work, receiver, invitationOf(receiver, row))
}

/**
 * The same in a group, for those of its members who are meant. That others join rings nobody's phone, and in youth mode
 * nobody hears of a group.
 */
export function showGroupNotice(work: Work, row: LetterWithPeople, isMeant: (user_id: number) => boolean) {
  const { id, initiate_id, session_code, join_msg, claim_id } = row.letter
  if (join_msg) return
  const waiting = work.db
    .select({ user_id: members.user_id })
    .from(members)
    .innerJoin(users, eq(users.id, members.user_id))
    .where(
      and(
        eq(members.session_code, session_code),
        eq(users.young_type, 0),
        ne(members.user_id, initiate_id),
        eq(members.muted, false),
        lt(members.read_up_to, id),
        // Only the giver of a red packet learns who has claimed a share.
        claim_id ? eq(members.user_id, row.packet!.creator_id) : undefined,
      ),
    )
    .all()
    .flatMap(({ user_id }) => (isMeant(user_id) ? user_id : []))
  if (!waiting.length) return
  const crowd = groupInfo(work.db, session_code)!
  // It is stored for each phone.
  const crowd_describe = crowd.crowd_describe.slice(0, 50)
  const letter = letterRecord(row, '')
  pushToAll(work, waiting, {
    title: crowd.crowd_name,
    content: `${letter.initiate_user.nickname}: ${previewOf(letter)}`,
    payload: { event: 0, param: { ...crowd, crowd_describe, session_code, code: 'crowd_chat' } },
  })
}

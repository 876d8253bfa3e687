import type { CallFrame, LetterFrame } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import { CallState } from '#contract/voice'
import type { Database, Work } from '../database'
import { roomOf } from '../rules/calls'
import { membership, pairOf, peerByNumber } from '../rules/conversations'
import { showNotice } from '../rules/letterNotices'
import {
  letterRecord,
  letterWithPeople,
  type LetterWithPeople,
  markRead,
  REFUSED,
  unseenGifts,
} from '../rules/letters'
import type { Member } from '../tables/conversations'
import type { User } from '../tables/users'
import { acceptLines, type Line, linesOf, send } from './lines'

/** A group goes by its number. Two users go by their pair: before their first letter they have no number. */
const channelOf = (conversation: number | string) => `talk:${conversation}`

/**
 * Answers chat pages, which open a line with their user's token in the query. They also send a frame for each letter
 * that they have stored, but by then `announce` has told everybody.
 */
export const chatSocket = (db: Database) =>
  acceptLines(db, ({ user, query }) => {
    const peer = peerByNumber(db, Number(query.get('chat_obj_waste_id')))
    return user && peer && { channel: channelOf(pairOf(user, peer)) }
  })

/** The open pages that may show a letter. */
function pagesFor(db: Database, { letter }: LetterWithPeople) {
  const { initiate_id, accept_id, session_code, state } = letter
  const talk = accept_id ? pairOf({ id: initiate_id }, { id: accept_id }) : session_code
  return linesOf(db, channelOf(talk)).filter(({ user_id }) => user_id === initiate_id || state !== REFUSED)
}

/** Lets everybody in a conversation know of a new letter: on its open pages, or else by a notice. */
export function announce(work: Work, row: LetterWithPeople) {
  const { id, initiate_id, accept_id, session_code, call_type } = row.letter
  const hearing = pagesFor(work.db, row)
  work.afterwards(() => {
    for (const line of hearing) {
      if (line.user_id === initiate_id) send(line, frameOf(row, line))
      else
        send(line, frameOf(row, line), (work, arrived) => {
          // What has arrived on an open page is read.
          if (!arrived) return showNotice(work, row)
          markRead(work.db, membership(work.db, { id: line.user_id! }, session_code), id)
          if (row.letter.gifts) announceChange(work, letterWithPeople(work.db, id))
        })
    }
  })
  // The phone of a caller sees to it that the other one rings.
  if (call_type === CallState.invited) announceCall(work, row, 'personal_voice', { by: { id: initiate_id } })
  else if (!hearing.some(({ user_id }) => user_id === accept_id)) showNotice(work, row)
}

/** A member opens a conversation and reads all of it. Givers learn at once that their gifts were received. */
export function readAll(work: Work, member: Member) {
  const gifts = unseenGifts(work.db, member)
  markRead(work.db, member)
  for (const { id } of gifts) announceChange(work, letterWithPeople(work.db, id))
}

/** Shows on open pages what has become of a letter, such as the order that it brings. */
export function announceChange(work: Work, row: LetterWithPeople) {
  const hearing = pagesFor(work.db, row)
  work.afterwards(() => {
    for (const line of hearing) send(line, frameOf(row, line))
  })
}

interface CallEvent {
  /** Who has caused it; nobody when the server ends a call by itself. */
  by?: Pick<User, 'id'>
  allowtime?: number
}

/** Tells the open pages of both what has become of a call. */
export function announceCall(
  work: Work,
  invitation: LetterWithPeople,
  code: CallFrame['code'],
  { by, allowtime }: CallEvent = {},
) {
  const hearing = pagesFor(work.db, invitation)
  const { id: voice_id } = invitation.call!
  work.afterwards(() => {
    for (const line of hearing) {
      const frame = frameOf(invitation, line)
      const { waste_id, avatar, nickname } = frame.new_add_data.initiate_user
      const ownSign = code === 'hangup_personal_voice' ? 'has_session_initiate' : 'has_session'
      send(line, {
        ...frame,
        code,
        sign: line.user_id === by?.id ? ownSign : 'has_session_receive',
        voice_id,
        room_num: roomOf({ id: voice_id }),
        initiate_waste_id: waste_id,
        initiate_avatar: avatar,
        initiate_nickname: nickname,
        allowtime,
      } satisfies CallFrame)
    }
  })
}

/** Whether a user has the chat with another one open. */
export const hasChatOpen = (db: Database, user: Pick<User, 'id'>, peer: Pick<User, 'id'>) =>
  linesOf(db, channelOf(pairOf(user, peer))).some(({ user_id }) => user_id === user.id)

function letterCode({ mentor_order, share_msg }: ChatLetter) {
  if (mentor_order) return 'mentor_order'
  return share_msg ? 'crowd_invite' : 'dialogue'
}

function frameOf(row: LetterWithPeople, { user_id, origin }: Line): LetterFrame {
  const letter = letterRecord(row, origin)
  return {
    use_type: 'daily',
    code: letterCode(letter),
    chat_obj_waste_id: letter.accept_user_id,
    session_code: letter.session_code,
    waste_id: letter.initiate_user_id,
    classname: letter.classname,
    new_add_data: letter,
    sign: user_id === row.letter.initiate_id ? 'has_session' : 'has_session_receive',
  }
}

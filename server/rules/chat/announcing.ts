import type { CallFrame, ChatFrame, LetterFrame } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import { CallState } from '#contract/voiceCalls'
import { type Database, transact, type Work } from '../../database'
import { attempt } from '../../log'
import { type Line, linesOf, send } from '../../phones/lines'
import type { Member } from '../../tables/conversations'
import type { User } from '../../tables/users'
import { tellOfTalk } from '../push'
import { roomOf } from '../voiceCalls/calls'
import { memberIds, membership, pairOf } from './conversations'
import { showGroupNotice, showNotice, stopRinging } from './letterNotices'
import {
  letterRecord,
  letterWithPeople,
  type LetterWithPeople,
  markRead,
  markReadBy,
  REFUSED,
  unseenGifts,
} from './letters'

/** A group goes by its number. Two users go by their pair: before their first letter they have no number. */
export const channelOf = (conversation: number | string) => `talk:${conversation}`

/** The open pages of a group. Whoever has left it meanwhile may still have one. */
function pagesOfGroup(db: Database, session_code: number) {
  const members = memberIds(db, session_code)
  return linesOf(db, channelOf(session_code)).filter(({ user_id }) => members.has(user_id!))
}

/** The open pages that may show a letter. */
function pagesFor(db: Database, { letter }: LetterWithPeople) {
  const { initiate_id, accept_id, session_code, state } = letter
  if (!accept_id) return pagesOfGroup(db, session_code)
  const talk = pairOf({ id: initiate_id }, { id: accept_id })
  return linesOf(db, channelOf(talk)).filter(({ user_id }) => user_id === initiate_id || state !== REFUSED)
}

/** Lets everybody in a conversation know of a new letter: on its open pages, or else by a notice. */
export function announce(work: Work, row: LetterWithPeople) {
  const { id, initiate_id, accept_id, session_code, call_type } = row.letter
  const hearing = pagesFor(work.db, row)
  const concerned = row.letter.state === REFUSED ? [initiate_id] : memberIds(work.db, session_code)
  tellOfTalk(work, [...concerned], session_code)
  if (!accept_id) return announceToGroup(work, row, hearing)
  work.afterwards(() => {
    for (const line of hearing) {
      if (line.user_id === initiate_id) send(line, frameOf(row, line))
      else
        send(line, frameOf(row, line), (work, arrived) => {
          // What has arrived on an open page is read, unless it lies below what is in view.
          if (!arrived) return showNotice(work, row)
          if (line.isAway) return
          markRead(work.db, membership(work.db, { id: line.user_id! }, session_code), id)
          tellOfTalk(work, [line.user_id!], session_code, { read: true })
          if (row.letter.gifts) announceChange(work, letterWithPeople(work.db, id))
        })
    }
  })
  // The phone of a caller sees to it that the other one rings.
  if (call_type === CallState.invited) announceCall(work, row, 'personal_voice', { by: { id: initiate_id } })
  else if (!hearing.some(({ user_id }) => user_id === accept_id)) showNotice(work, row)
}

/** How long the phones of a group have to answer together, in milliseconds. */
const MOMENT = 20

/** A letter of a group has many readers, so what becomes of it is written down for all of them at once. */
function announceToGroup(work: Work, row: LetterWithPeople, hearing: Line[]) {
  const { db } = work
  const { initiate_id } = row.letter
  let answers: { user_id: number; arrived: boolean }[] = []

  function settle() {
    const readers = answers.flatMap(({ user_id, arrived }) => (arrived ? user_id : []))
    const missed = answers.flatMap(({ user_id, arrived }) => (arrived ? [] : user_id))
    answers = []
    transact(db, (work) => {
      if (readers.length) {
        markReadBy(db, readers, row.letter)
        tellOfTalk(work, readers, row.letter.session_code, { read: true })
      }
      if (missed.length) showGroupNotice(work, row, (member) => missed.includes(member))
    })
  }

  work.afterwards(() => {
    for (const line of hearing) {
      const user_id = line.user_id!
      if (user_id === initiate_id) send(line, frameOf(row, line))
      else
        send(line, frameOf(row, line), (_, arrived) => {
          if (arrived && line.isAway) return
          if (answers.push({ user_id, arrived }) === 1) setTimeout(() => attempt(settle), MOMENT)
        })
    }
  })
  const there = new Set(hearing.map(({ user_id }) => user_id))
  showGroupNotice(work, row, (member) => !there.has(member))
}

/** Whether a user has a conversation open, but not its newest letters in view. */
export const readsAbove = (db: Database, user: Pick<User, 'id'>, conversation: number | string) =>
  linesOf(db, channelOf(conversation)).some(({ user_id, isAway }) => isAway && user_id === user.id)

/** A member sees the newest letters, and has read all. Givers learn at once that their gifts were received. */
export function readAll(work: Work, member: Member) {
  const gifts = unseenGifts(work.db, member)
  markRead(work.db, member)
  // Also when it was read before: a phone that was out of reach then still shows the notice.
  tellOfTalk(work, [member.user_id], member.session_code, { read: true })
  for (const { id } of gifts) announceChange(work, letterWithPeople(work.db, id))
}

/** Shows on open pages what has become of a letter, such as the order that it brings. */
export function announceChange(work: Work, row: LetterWithPeople) {
  const readers = memberIds(work.db, row.letter.session_code, row.letter.id)
  const hearing = pagesFor(work.db, row).filter(({ user_id }) => readers.has(user_id!))
  work.afterwards(() => {
    for (const line of hearing) send(line, frameOf(row, line))
  })
}

/** Tells all who have a group open of something that no letter tells. */
export function tellGroup(work: Work, session_code: number, frameFor: (line: Line) => ChatFrame) {
  const hearing = pagesOfGroup(work.db, session_code)
  work.afterwards(() => {
    for (const line of hearing) send(line, frameFor(line))
  })
}

/** The same for a user who has the chat with another one open. */
export function tellReader(work: Work, reader: User, peer: User, frameFor: (line: Line) => ChatFrame) {
  const hearing = linesOf(work.db, channelOf(pairOf(reader, peer)))
  work.afterwards(() => {
    for (const line of hearing) if (line.user_id === reader.id) send(line, frameFor(line))
  })
}

interface CallEvent {
  /** Who has caused it; nobody when the server ends a call by itself. */
  by?: Pick<User, 'id'>
  allowtime?: number
  msg?: string
}

/** Tells the open pages of both what has become of a call. */
export function announceCall(
  work: Work,
  invitation: LetterWithPeople,
  code: CallFrame['code'],
  { by, allowtime, msg }: CallEvent = {},
) {
  const hearing = pagesFor(work.db, invitation)
  const { id: voice_id } = invitation.call!
  if (code !== 'personal_voice') stopRinging(work, invitation)
  work.afterwards(() => {
    for (const line of hearing) {
      const frame = frameForOne(invitation, line)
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
        msg,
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

function frameOf(row: LetterWithPeople, line: Line): ChatFrame {
  if (row.letter.accept_id) return frameForOne(row, line)
  const letter = letterRecord(row, line.origin)
  return {
    use_type: 'daily_crowd',
    code: 'crowd_dialogue',
    chat_obj_waste_id: '',
    session_code: letter.session_code,
    waste_id: letter.initiate_user_id,
    classname: letter.classname,
    new_add_data: letter,
  }
}

/** In a conversation of two. */
function frameForOne(row: LetterWithPeople, { user_id, origin }: Line): LetterFrame {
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

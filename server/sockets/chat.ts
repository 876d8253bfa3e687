import type { ChatFrame } from '#contract/frames'
import type { Database, Work } from '../database'
import { membership, pairOf, peerByNumber } from '../rules/conversations'
import { showNotice } from '../rules/letterNotices'
import { letterRecord, type LetterWithPeople, markRead, REFUSED } from '../rules/letters'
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
  const { id, initiate_id, accept_id, session_code } = row.letter
  const hearing = pagesFor(work.db, row)
  work.afterwards(() => {
    for (const line of hearing) {
      if (line.user_id === initiate_id) send(line, frameOf(row, line))
      else
        send(line, frameOf(row, line), (work, arrived) => {
          // What has arrived on an open page is read.
          if (arrived) markRead(work.db, membership(work.db, { id: line.user_id! }, session_code), id)
          else showNotice(work, row)
        })
    }
  })
  if (!hearing.some(({ user_id }) => user_id === accept_id)) showNotice(work, row)
}

/** Shows on open pages what has become of a letter, such as the order that it brings. */
export function announceChange(work: Work, row: LetterWithPeople) {
  const hearing = pagesFor(work.db, row)
  work.afterwards(() => {
    for (const line of hearing) send(line, frameOf(row, line))
  })
}

function frameOf(row: LetterWithPeople, { user_id, origin }: Line): ChatFrame {
  const letter = letterRecord(row, origin)
  return {
    use_type: 'daily',
    code: letter.mentor_order ? 'mentor_order' : 'dialogue',
    chat_obj_waste_id: letter.accept_user_id,
    session_code: letter.session_code,
    waste_id: letter.initiate_user_id,
    classname: letter.classname,
    new_add_data: letter,
    sign: user_id === row.letter.initiate_id ? 'has_session' : 'has_session_receive',
  }
}

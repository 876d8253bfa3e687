import type { ChatFrameSent } from '#contract/frames'
import { type Database, transact } from '../database'
import type { Line } from '../phones/lines'
import { channelOf, readAll } from '../rules/chat/announcing'
import { giveUpCall } from '../rules/voiceCalls/calling'
import { conversationOf, isMemberOf, membership, pairOf, peerByNumber } from '../rules/chat/conversations'
import type { User } from '../tables/users'
import { acceptLines, type Admission } from './lines'

/**
 * Answers chat pages, which open a line with their user's token in the query. They also send a frame for each letter
 * that they have stored, but by then `announce` has told everybody.
 */
export const chatSocket = (db: Database) =>
  acceptLines(db, ({ user, query }): Admission | undefined => {
    if (!user) return
    if (query.get('type') === 'daily_crowd') {
      const session_code = Number(query.get('session_code'))
      if (!isMemberOf(db, user, session_code)) return
      return readerOf(user, channelOf(session_code), () => session_code)
    }
    const peer = peerByNumber(db, Number(query.get('chat_obj_waste_id')))
    if (!peer) return
    return {
      ...readerOf(user, channelOf(pairOf(user, peer)), () => conversationOf(db, user, peer)),
      closed(isLeft) {
        if (isLeft) transact(db, (work) => giveUpCall(work, user, peer))
      },
    }
  })

/** Follows what the user of a page sees. Two who have never written have no conversation yet. */
function readerOf(user: User, channel: string, conversation: () => number | undefined): Admission {
  let line: Line
  return {
    channel,
    opened: (opened) => void (line = opened),
    heard(work, text) {
      // All other frames tell what is known already.
      if (!text.includes('"reading"')) return
      const frame = JSON.parse(text) as ChatFrameSent
      if (frame.code !== 'reading') return
      line.isAway = !frame.newest
      const session_code = conversation()
      // Whoever has left a group may still have its page open.
      if (line.isAway || !session_code || !isMemberOf(work.db, user, session_code)) return
      readAll(work, membership(work.db, user, session_code))
    },
  }
}

import { type Database, transact } from '../database'
import { channelOf } from '../rules/chat/announcing'
import { giveUpCall } from '../rules/voiceCalls/calling'
import { isMemberOf, pairOf, peerByNumber } from '../rules/chat/conversations'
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
      return isMemberOf(db, user, session_code) ? { channel: channelOf(session_code) } : undefined
    }
    const peer = peerByNumber(db, Number(query.get('chat_obj_waste_id')))
    if (!peer) return
    return {
      channel: channelOf(pairOf(user, peer)),
      closed({ isLeft }) {
        if (isLeft) transact(db, (work) => giveUpCall(work, user, peer))
      },
    }
  })

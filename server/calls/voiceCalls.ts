/*
 * Connects the requests about voice calls to the rules that carry them out for the user who asks.
 * Making, answering, refusing, cancelling and hanging up pass the resulting call through
 * callTimes, so the phone gets its times with the answer. Refusing and cancelling share
 * endInvitation and differ only in the word they hand over.
 */
import { CallState, voiceCalls } from '#contract/voiceCalls'
import { Refusal } from '../answer'
import { audioTicket } from '../audio/tickets'
import { expectUser } from '../rules/account/accounts'
import { placeIn } from '../rules/audio'
import {
  answerCall,
  callTimes,
  endInvitation,
  hangUp,
  makeCall,
  reportTimeOut,
  ring,
  timeAllowedTo,
} from '../rules/voiceCalls/calling'
import { expectCall } from '../rules/voiceCalls/calls'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'

export const voice = serve(voiceCalls, {
  'voice/createvoiceroom': (work, { accept_waste_id }) =>
    callTimes(work.db, makeCall(work, work.user, expectUser(work.db, accept_waste_id))),

  'voice/answer': (work, { voice_chat_id, purchase_id }) => {
    // allowtime is split off before callTimes gets the call and put back beside its result. The
    // state is checked outside this callback, so that a repeated purchase_id meets the check as
    // well.
    const answered = once(work, purchase_id, () => {
      const { allowtime, ...call } = answerCall(work, work.user, voice_chat_id)
      return { ...callTimes(work.db, call), allowtime }
    })
    // Asked again, it may be too late.
    if (expectCall(work.db, work.user, voice_chat_id).type !== CallState.talking)
      throw new Refusal('通话已结束!')
    return answered
  },

  'voice/refuse': (work, { voice_chat_id }) =>
    callTimes(work.db, endInvitation(work, work.user, voice_chat_id, 'refuse')),

  'voice/cancel': (work, { voice_chat_id }) =>
    callTimes(work.db, endInvitation(work, work.user, voice_chat_id, 'cancel')),

  'voice/overtime': (work, { letter_id }) => reportTimeOut(work, work.user, letter_id),

  'voice/hangup': (work, { voice_chat_id }) => callTimes(work.db, hangUp(work, work.user, voice_chat_id)),

  'voice/hanguperror': (work, { voice_id }) => {
    // Whatever went wrong, nobody goes on paying.
    if (expectCall(work.db, work.user, voice_id).type === CallState.talking) hangUp(work, work.user, voice_id)
  },

  'voice/allowtime': ({ db, user }, { obj_waste_id }) =>
    timeAllowedTo(db, user, expectUser(db, obj_waste_id)),

  'notice/pushinfo': (work, { voice_id }) => ring(work, work.user, voice_id),

  'voice/usersig': (work, { user_id, room_num }) => {
    const { db, user } = work
    // Without a place in the room, names stays empty-handed and the check below refuses. A user
    // with waste_id 7 and the role "host" may enter as host_7 or common_7.
    const place = placeIn(db, user, room_num)
    // Whose phone could not learn the role, enters like everybody else.
    const names = place && [place.role, 'common'].map((role) => `${role}_${user.waste_id}`)
    if (!names?.includes(user_id)) throw new Refusal('没有权限进入语音通话!')
    // The ticket is made out to the name that was asked for, not to the first one allowed.
    return { sdkAppId: 'wenlo', userSig: audioTicket(work, user_id, room_num) }
  },
})

import { and, eq, isNull } from 'drizzle-orm'
import type { AudioFrame } from '#contract/audio'
import { ANSWER_TIME, CallState, type CallTimes } from '#contract/voiceCalls'
import { Refusal } from '../../answer'
import { audioChannelOf, isHeard, unpaidSince } from '../../audio/hearers'
import { type Database, withEach, type Work } from '../../database'
import { countUse } from '../../limits'
import { linesOf, send } from '../../phones/lines'
import { type Call, calls } from '../../tables/voiceCalls'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { announceCall, hasChatOpen } from '../chat/announcing'
import {
  changeCall,
  expectCall,
  expectNoCall,
  openInvitation,
  putCallInLetter,
  roomOf,
  runningCall,
} from './calls'
import { conversationOf, openConversation } from '../chat/conversations'
import {
  allowedTime,
  expectFunds,
  expectNoMeter,
  expectPayment,
  heardUntil,
  pauseMeter,
  spendable,
  startMeter,
  stopMeter,
} from '../money/ledger'
import { letterOfCall, letterWithPeople } from '../chat/letters'
import { showNotice } from '../chat/letterNotices'
import { writeLetter } from '../chat/writing'

const { invited, talking, finished, cancelled, refused, timedOut, broken } = CallState

/** How long the sound may take to come once a call is answered. */
const CONNECTING = 18
/**
 * How long somebody may be out of reach. Phones that have lost their network or the server come back by themselves: after
 * a gap of twelve seconds in about fifteen.
 */
const PATIENCE = 17
/** The caller's phone ends a call a second before the money is used up, and says why. It comes first. */
const HEAD_START = 3
/** How long the phones have to write how a call has ended. */
const WRITING_TIME = 10

/** Refuses a call with somebody in youth mode, whoever would pay for it. */
function expectNoMinor(...people: User[]) {
  if (people.some(({ young_type }) => young_type)) throw new Refusal('青少年模式下不能语音通话')
}

/** Makes a call, which begins with the letter that invites to it. */
export function makeCall(work: Work, caller: User, callee: User) {
  const { db, now } = work
  expectFunds(work, caller, callee.personal_voice_price, '用户余额不足,请充值!')
  expectNoMinor(caller, callee)
  if (!conversationOf(db, caller, callee)) throw new Refusal('请先和对方打个招呼!')
  expectPayment(db, { from: caller, to: callee, reason: 'call' })
  expectNoCall(db, caller, callee)
  expectNoMeter(db, caller)
  countUse({ calls: caller.id })
  // Whoever makes another call has given up the one without an invitation.
  const unwritten = and(eq(calls.settled, false), eq(calls.caller_id, caller.id), isNull(calls.type))
  db.delete(calls).where(unwritten).run()
  const call = { caller_id: caller.id, callee_id: callee.id, begin_time: now }
  return db.insert(calls).values(call).returning().get()
}

/** Shows a notice of the invitation, unless the other one is looking at it. */
export function ring(work: Work, caller: User, id: number) {
  const { callee_id } = expectInvitation(work, caller, id, 'caller_id')
  countUse({ rings: id })
  if (!hasChatOpen(work.db, { id: callee_id }, caller)) showNotice(work, letterOfCall(work.db, id)!)
}

/** An invitation that its caller or its callee may still do something with. */
function expectInvitation({ db, now }: Work, user: User, id: number, by: 'caller_id' | 'callee_id') {
  const call = expectCall(db, user, id)
  if (call[by] !== user.id) throw new Refusal('没有权限操作这个通话')
  if (call.type === timedOut || now - call.begin_time > ANSWER_TIME) throw new Refusal('语音邀请已过期!')
  if (call.type !== invited) throw new Refusal('当前语音已失效!')
  return call
}

export function answerCall(work: Work, callee: User, id: number) {
  const { db, now } = work
  const call = expectInvitation(work, callee, id, 'callee_id')
  const caller = userById(db, call.caller_id)
  expectNoMinor(caller, callee)
  if (runningCall(db, callee) || runningCall(db, caller)) throw new Refusal('你或对方正在通话中')
  // The caller may have begun to speak in a room, on another phone.
  expectNoMeter(db, caller, '对方正在语音室发言，请稍后再试')
  // Nobody else would hear of the answer.
  if (!hasChatOpen(db, caller, callee)) throw new Refusal('对方暂时无法接通，请稍后再试')
  if (spendable(work, caller) < callee.personal_voice_price) throw new Refusal('对方余额不足，无法接通')

  startMeter(work, caller, callee.personal_voice_price)
  const allowtime = allowedTime(db, caller)
  const answered = changeCall(db, call, { type: talking, start_time: now, alone_since: now })
  announceCall(work, letterOfCall(db, id)!, 'answer_personal_voice', { by: callee, allowtime })
  return { ...answered, allowtime }
}

const endings = {
  cancel: { by: 'caller_id', type: cancelled, code: 'cancel_personal_voice' },
  refuse: { by: 'callee_id', type: refused, code: 'refuse_personal_voice' },
} as const

/** Ends an invitation before anybody has answered. */
export function endInvitation(work: Work, user: User, id: number, ending: keyof typeof endings) {
  const { by, type, code } = endings[ending]
  const call = expectInvitation(work, user, id, by)
  const ended = changeCall(work.db, call, { type, end_time: work.now })
  announceCall(work, letterOfCall(work.db, id)!, code, { by: user })
  return ended
}

export function hangUp(work: Work, user: User, id: number) {
  const call = expectCall(work.db, user, id)
  if (call.type !== talking) throw new Refusal('通话已结束!', 2)
  return endTalk(work, call, { by: user })
}

/** Ends the talk that somebody is in, if any. */
export function endTalkOf(work: Work, user: User) {
  const call = runningCall(work.db, user)
  if (call) endTalk(work, call, { by: user })
}

/** From the answer until the sound of both is there, nobody has heard the other one. */
const isConnecting = ({ start_time, alone_since }: Call) => alone_since === start_time

const paidUntil = (db: Database, { caller_id, start_time }: Call) =>
  start_time + allowedTime(db, { id: caller_id })

/** Charges for the time in which the two have heard each other, and closes the talk on both phones. */
function endTalk(work: Work, call: Call, { by, msg }: { by?: User; msg?: string } = {}) {
  const { db, now } = work
  const { id, caller_id, callee_id, start_time, alone_since } = call
  const memo = '语音通话'
  const [from, other] = [{ id: caller_id }, { id: callee_id }]
  const until = Math.min(alone_since ?? heardUntil(work, start_time), paidUntil(db, call))
  stopMeter(work, { from, other, reason: 'call', subject: id, memo, until })
  const hadNoSound = isConnecting(call)
  const ended = changeCall(db, call, { type: finished, end_time: hadNoSound ? now : until })
  const told = hadNoSound ? '语音未接通,本次通话不收费!' : msg
  announceCall(work, letterOfCall(db, id)!, 'hangup_personal_voice', { by, msg: told })
  return ended
}

/** Writes how a call has ended, when no phone does. */
function tellEnd(work: Work, { id: voice_chat_id, type, caller_id, callee_id }: Call) {
  const [caller, callee] = [userById(work.db, caller_id), userById(work.db, callee_id)]
  const [from, to] = type === refused ? [callee, caller] : [caller, callee]
  const told = putCallInLetter(work, { from, to, voice_chat_id, type: type! })
  writeLetter(work, from, openConversation(work, from, to), told)
}

/** Closes an invitation that nobody has answered in time. */
function timeOut(work: Work, call: Call) {
  const ended = changeCall(work.db, call, { type: timedOut, end_time: work.now })
  announceCall(work, letterOfCall(work.db, call.id)!, 'overtime_personal_voice')
  tellEnd(work, ended)
}

/** A caller has left the chat without a word, so nobody would hear of the answer. */
export function giveUpCall(work: Work, caller: User, callee: User) {
  const call = openInvitation(work.db, caller, callee)
  if (!call || hasChatOpen(work.db, caller, callee)) return
  const ended = changeCall(work.db, call, { type: cancelled, end_time: work.now })
  announceCall(work, letterOfCall(work.db, call.id)!, 'cancel_personal_voice', { by: caller })
  tellEnd(work, ended)
}

/** The same for a caller whose phone is out of reach, and does not come back in time. */
function watchCaller(work: Work, call: Call) {
  const { db, now } = work
  const [caller, callee] = [userById(db, call.caller_id), userById(db, call.callee_id)]
  const alone_since = hasChatOpen(db, caller, callee) ? null : (call.alone_since ?? now)
  if (alone_since !== call.alone_since) changeCall(db, call, { alone_since })
  if (alone_since !== null && now - alone_since >= PATIENCE) giveUpCall(work, caller, callee)
}

/** A phone has counted down. It may be one of several, and its clock may be fast. */
export function reportTimeOut(work: Work, user: User, letter_id: number) {
  const { call } = letterWithPeople(work.db, letter_id) ?? {}
  if (!call || expectCall(work.db, user, call.id).type !== invited) return
  if (work.now - call.begin_time >= ANSWER_TIME) timeOut(work, call)
}

/** Ends a talk whose money is used up, or in which one can't hear the other any more. */
function watchTalk(work: Work, seen: Call) {
  const { db, now } = work
  const { caller_id, callee_id, start_time } = seen
  const until = heardUntil(work, start_time)
  // However long the server was away, all who were talking may still come back.
  const call = until < now ? passOver(work, seen, seen.alone_since ?? until, now) : seen
  if ([caller_id, callee_id].every((id) => isHeard(db, id, roomOf(call)))) {
    if (call.alone_since !== null) tellTime(work, passOver(work, call, call.alone_since))
    else if (now < paidUntil(db, call) + HEAD_START) tellTime(work, call)
    else tellEnd(work, endTalk(work, call))
    return
  }
  const alone_since = call.alone_since ?? Math.max(unpaidSince(caller_id, now), start_time)
  const left = changeCall(db, call, { alone_since })
  if (now - alone_since < (isConnecting(left) ? CONNECTING : PATIENCE)) return
  const ended = endTalk(work, left, { msg: '连接已断开,通话已结束' })
  tellEnd(work, isConnecting(left) ? { ...ended, type: broken } : ended)
}

/** Lets both phones count what is charged. */
function tellTime({ db, now, afterwards }: Work, call: Call) {
  const frame: AudioFrame = { talked: now - call.start_time }
  afterwards(() => {
    for (const line of linesOf(db, audioChannelOf(roomOf(call)))) send(line, frame)
  })
}

/** Takes a pause that has lasted until now out of a talk. */
function passOver(work: Work, call: Call, since: number, alone_since: number | null = null) {
  const pause = work.now - since
  pauseMeter(work, { id: call.caller_id }, pause)
  return changeCall(work.db, call, { start_time: call.start_time + pause, alone_since })
}

/** Goes on with calls for which no phone does. */
export function watchCalls(work: Work) {
  const { db, now } = work
  withEach(work, db.select().from(calls).where(eq(calls.settled, false)).all(), (work, call) => {
    if (call.type === talking) watchTalk(work, call)
    else if (call.end_time) {
      if (now - call.end_time >= WRITING_TIME) tellEnd(work, call)
    } else if (now - call.begin_time > ANSWER_TIME) {
      // Without its letter a call has never begun.
      if (call.type === null) db.delete(calls).where(eq(calls.id, call.id)).run()
      else timeOut(work, call)
    } else if (call.type === invited) watchCaller(work, call)
  })
}

/** For how many seconds, counted from its start, the call can last that a user is talking in. */
export function timeAllowedTo(db: Database, user: User, payer: User) {
  if (runningCall(db, user)?.caller_id !== payer.id) throw new Refusal('没有进行中的通话')
  return allowedTime(db, payer)
}

export const callTimes = (db: Database, call: Call): CallTimes => ({
  id: call.id,
  room_num: roomOf(call),
  initiate_waste_id: userById(db, call.caller_id).waste_id,
  accept_waste_id: userById(db, call.callee_id).waste_id,
  start_time: call.start_time,
  end_time: call.end_time,
})

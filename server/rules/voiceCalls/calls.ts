import { and, eq, or } from 'drizzle-orm'
import type { LetterUser } from '#contract/letter'
import { ANSWER_TIME, type CallRecord, CallState } from '#contract/voiceCalls'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { prepared } from '../../queries'
import { type Call, calls } from '../../tables/voiceCalls'
import type { Letter } from '../../tables/letters'
import type { User } from '../../tables/users'

const { invited, talking, finished, cancelled, refused, broken } = CallState

const byId = prepared(['id'], (db, { id }) => db.select().from(calls).where(eq(calls.id, id)))

const isOf = (call: Call, user: User) => [call.caller_id, call.callee_id].includes(user.id)

/** A call by its number, for the two whom it concerns. */
export function expectCall(db: Database, user: User, id: number) {
  const call = byId(db, { id })
  if (!call || !isOf(call, user)) throw new Refusal('通话不存在')
  return call
}

export function changeCall(db: Database, { id }: Call, changed: Partial<Call>) {
  return db.update(calls).set(changed).where(eq(calls.id, id)).returning().get()
}

const currentCalls = (db: Database, { id }: User) =>
  db
    .select()
    .from(calls)
    .where(and(eq(calls.settled, false), or(eq(calls.caller_id, id), eq(calls.callee_id, id))))
    .all()

/** The call that a user is talking in. */
export const runningCall = (db: Database, user: User) =>
  currentCalls(db, user).find(({ type }) => type === talking)

/** The call that waits for the other one to answer. */
export const openInvitation = (db: Database, caller: User, callee: User) =>
  currentCalls(db, caller).find(
    ({ type, caller_id, callee_id }) =>
      type === invited && caller_id === caller.id && callee_id === callee.id,
  )

/** Refuses a new call while one of the two is talking, or while one waits for the other to answer. */
export function expectNoCall(db: Database, caller: User, callee: User) {
  const waits = currentCalls(db, caller).some((call) => call.type === invited && isOf(call, callee))
  if (waits || runningCall(db, caller)) throw new Refusal('通话状态或等待接通状态，不允许发起通话')
  if (runningCall(db, callee)) throw new Refusal('对方正在通话中，请稍后再拨')
}

/** Where the two of a call hear each other. */
export const roomOf = ({ id }: Pick<Call, 'id'>) => `call${id}`

/** In which role a user may enter the audio room of a call. The two hear each other exactly while it counts. */
export function placeInCall(db: Database, user: User, room: string) {
  const id = Number(/^call([1-9]\d*)$/.exec(room)?.[1])
  const call = id ? byId(db, { id }) : undefined
  if (call?.type !== talking || !isOf(call, user)) return
  const role = call.caller_id === user.id ? 'initiate' : 'accept'
  const mayTalk = () => {
    const { type, alone_since } = byId(db, { id }) ?? {}
    return type === talking && alone_since === null
  }
  return { role, isThere: true, mayTalk }
}

/** Who writes what has become of a call; its end either of them. */
const writers: Partial<Record<number, 'caller_id' | 'callee_id'>> = {
  [invited]: 'caller_id',
  [cancelled]: 'caller_id',
  [refused]: 'callee_id',
}

interface CallLetter {
  from: User
  to?: User
  voice_chat_id: number
  type: number
}

/** Lets a letter tell of a call: once, and only what is true. */
export function putCallInLetter({ db, now }: Work, { from, to, voice_chat_id, type }: CallLetter) {
  const call = expectCall(db, from, voice_chat_id)
  const by = writers[type]
  const isTrue = call.type === (type === invited ? null : type === broken ? finished : type)
  if (!to || !isOf(call, to) || !isTrue || call.settled || (by && call[by] !== from.id))
    throw new Refusal('当前语音已失效!')
  if (type === invited) {
    expectNoCall(db, from, to)
    changeCall(db, call, { type, begin_time: now })
  } else {
    changeCall(db, call, { settled: true })
  }
  return { call_id: call.id, call_type: type, state: 1 }
}

/** What a letter tells of a call, in its state of now. */
export function callRecord(
  call: Call,
  { call_type, initiate_id }: Letter,
  from: LetterUser,
  to: LetterUser,
): CallRecord {
  const wasAnswered = call.type === talking || call.type === finished
  const type = call_type === invited && wasAnswered ? talking : call_type!
  const overdue = type === invited && call.type === type ? 1 : 0
  const record = { voice_chat_id: call.id, type, overdue, room_num: roomOf(call) }
  if (type === finished || type === broken) {
    const { start_time, end_time } = call
    const [caller, callee] = initiate_id === call.caller_id ? [from, to] : [to, from]
    return {
      ...record,
      initiate_waste_id: caller.waste_id,
      accept_waste_id: callee.waste_id,
      start_time,
      end_time,
    }
  }
  return {
    ...record,
    initiate_waste_id: from.waste_id,
    initiate_waste_nickname: from.nickname,
    initiate_waste_avatar: from.avatar,
    accept_waste_id: to.waste_id,
    accept_waste_nickname: to.nickname,
    accept_waste_avatar: to.avatar,
    ...(type === invited && { begin_time: call.begin_time, countdown: ANSWER_TIME }),
  }
}

import type { ChatFrame } from '#contract/frames'
import { fromJson } from '#contract/jsonText'
import type { ChatLetter } from '#contract/letter'
import type { ChatRecord } from '#contract/push'
import { ANSWER_TIME, type CallRecord, CallState, type CallTimes } from '#contract/voiceCalls'
import { useBusy } from '@/common/busy'
import { doOnce } from '@/common/buy'
import { displayName } from '@/common/displayName'
import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { untilReached } from '@/common/untilAnswered'
import { mayRecord } from '@/components/voice/take'
import { now } from '@/kit/clock'
import { showToast } from '@/kit/messages'
import { onPageHide, usePageShown } from '@/kit/pages'
import { phoneWindow } from '@/kit/windows'
import { createEventHook, until } from '@vueuse/core'
import {
  computed,
  effectScope,
  inject,
  type InjectionKey,
  onScopeDispose,
  provide,
  type Ref,
  watch,
} from 'vue'
import { ringWhile, timeToAnswer, useInvitation } from './invitation'
import { type LiveCall, type Side, useLiveCall } from './liveCall'

/** What calls need of their chat. */
interface Chat {
  rows: Readonly<Ref<{ letter: ChatLetter }[]>>
  send: (writing: { call: CallRecord }) => Promise<{ refusal?: string }>
  onFrame: (hook: (frame: ChatFrame) => void) => unknown
  peer: ChatRecord
  session_code: () => number
  /** Star coins that a minute costs whoever calls. */
  price: () => number
}

/** The steps of an invitation before anybody has answered. */
const endings = {
  cancel: { type: CallState.cancelled, label: '取消' },
  refuse: { type: CallState.refused, label: '拒绝' },
}

/** As `untilReached`, also once the page has closed: the other one would wait for whoever has left it. */
const untilTold = <Args extends unknown[]>(tell: (...args: Args) => Promise<unknown>) =>
  effectScope(true).run(() => untilReached(tell))!

/** The paid voice calls of a private chat, one at a time. They end when the user leaves the page. */
function createCalls({ peer, session_code, price, rows, send, onFrame }: Chat) {
  const { userInfo } = useSession()
  const shown = usePageShown()
  /** Asks the page to sell star coins; `cost` is what the user can't pay yet. */
  const recharge = createEventHook<[cost: number]>()
  const { call, time, begin, end, lose, ...live } = useLiveCall(() => void doHangUp())
  const { invitation, waittime, begincountdown, settle } = useInvitation((waited) =>
    direct('voice/overtime', 'get', { letter_id: letterOf(waited) ?? 0 }),
  )

  const isOutgoing = ({ initiate_waste_id }: CallRecord) => initiate_waste_id === userInfo.value.waste_id

  /** The other one is calling. The socket tells of it or, after a gap of the network, the history. */
  const incoming = computed(() =>
    rows.value
      .map(({ letter }) => fromJson(letter.voice_chat_msg))
      .findLast((record) => record?.overdue && !isOutgoing(record) && timeToAnswer(record) > 0),
  )
  watch(
    () => incoming.value?.voice_chat_id,
    () => {
      if (!incoming.value) return
      begincountdown(incoming.value)
      // A photo or a sheet may cover the letter.
      phoneWindow.value?.close()
      const told = `${incoming.value.initiate_waste_nickname}邀请你语音通话..`
      showToast(told, { duration: 3000, position: 'top' })
    },
  )

  ringWhile(() => shown.value && !!invitation.value && !isOutgoing(invitation.value))

  /** The letter that tells of a call: 0 while it is on its way. A page that has closed finds none afterwards. */
  const letterOf = ({ voice_chat_id }: CallRecord) =>
    rows.value.findLast(({ letter }) => fromJson(letter.voice_chat_msg)?.voice_chat_id === voice_chat_id)
      ?.letter.id

  /** What a letter of the user tells of a call. */
  function tell(type: number, { id, room_num }: Pick<CallTimes, 'id' | 'room_num'>): CallRecord {
    const { waste_id, avatar } = userInfo.value
    return {
      initiate_waste_id: waste_id,
      initiate_waste_nickname: displayName(userInfo.value),
      initiate_waste_avatar: avatar,
      accept_waste_id: peer.obj_id,
      accept_waste_nickname: peer.obj_nickname,
      accept_waste_avatar: peer.obj_avatar,
      room_num,
      voice_chat_id: id,
      overdue: type === CallState.invited ? 1 : 0,
      type,
    }
  }

  /** Calls the other one; `invited` runs once they are being asked. */
  const { run: audioTalk } = useBusy(async (invited: () => void) => {
    if (invitation.value || call.value)
      return showToast('通话状态或等待接通状态，不允许发起通话', { duration: 2000 })
    if (!(await mayRecord())) return
    const asked = { accept_waste_id: peer.obj_id, session_code: session_code() }
    const { code, data, msg } = await direct('voice/createvoiceroom', 'get', asked)
    if (code !== 1) showToast(msg)
    if (code === 2) void recharge.trigger(price())
    if (code !== 1 || !shown.value) return
    const begin_time = now()
    const record = { ...tell(CallState.invited, data), countdown: ANSWER_TIME, begin_time }
    begincountdown(record)
    invited()
    const { refusal } = await send({ call: record })
    if (!refusal || !shown.value) return
    showToast(refusal)
    // The other one may have called first, and now that invitation counts down.
    if (invitation.value === record) settle('')
  })

  /** The call that the user means to answer. Whoever refuses it after all must not be heard. */
  let answered: number | undefined

  // By then the caller is waiting, and the invitation can't be tapped any more.
  const accept = untilReached(async (record: CallRecord, letter_id: number) => {
    const { voice_chat_id } = record
    if (answered !== voice_chat_id) return
    const { code, data, msg } = await doOnce(
      `voice call ${voice_chat_id}`,
      { voice_chat_id, letter_id },
      (answer) => direct('voice/answer', 'post', answer),
    )
    if (code !== 1) showToast(msg)
    else if (answered === voice_chat_id) connect(record, 'accept', data.allowtime)
    else await tellHangUp(liveCall(record, 'accept'), false)
  })

  const { run: answerCall } = useBusy(async (record: CallRecord, letter_id: number) => {
    if (!(await mayRecord())) return
    answered = record.voice_chat_id
    await accept(record, letter_id)
  })

  /** Takes an invitation back, or refuses it: here at once, whenever the server may hear of it. */
  async function endInvitation(step: keyof typeof endings, record: CallRecord) {
    settle(endings[step].label)
    answered = undefined
    // The server knows of no invitation before its letter is there.
    await until(() => letterOf(record)).not.toBe(0, { timeout: ANSWER_TIME * 1000 })
    await tellEnding(step, record)
  }

  const tellEnding = untilTold(async (step: keyof typeof endings, record: CallRecord) => {
    const invited = { ...record, letter_id: letterOf(record) ?? 0 }
    const { code, data } = await direct(`voice/${step}`, 'post', invited)
    if (code === 1) await send({ call: tell(endings[step].type, data) })
    // The other one may have answered before.
    else if (step === 'cancel') await tellHangUp(liveCall(record, 'initiate'), false)
  })

  const liveCall = (record: CallRecord, sign: Side, allowtime = 0): LiveCall => ({
    voice_id: record.voice_chat_id,
    room_num: record.room_num,
    allowtime,
    sign,
    code: 'private_chat',
    initiate_waste_id: record.initiate_waste_id,
    initiate_avatar: record.initiate_waste_avatar ?? '',
    initiate_nickname: record.initiate_waste_nickname ?? '',
    accept_waste_id: record.accept_waste_id,
    accept_avatar: record.accept_waste_avatar ?? '',
    accept_nickname: record.accept_waste_nickname ?? '',
  })

  function connect(record: CallRecord, sign: Side, allowtime: number) {
    settle('')
    begin(liveCall(record, sign, allowtime))
    // The user may have left while the call was being connected.
    if (!shown.value) leave()
  }

  async function doHangUp() {
    const ending = call.value
    if (!ending) return showToast('通话已结束!')
    // First of all the microphone is off.
    end()
    await tellHangUp(ending)
  }

  /** `hasBegun`: this phone was in the call, so its end is told in any case. */
  const tellHangUp = untilTold(async (ending: LiveCall, hasBegun = true) => {
    const { voice_id, room_num, initiate_waste_id, accept_waste_id } = ending
    const sent = { ...ending, voice_chat_id: voice_id, session_code: session_code() }
    const { code, data, msg } = await direct('voice/hangup', 'post', sent)
    // The other one was faster.
    if (code === 2 || (code !== 1 && !hasBegun)) return
    const told = tell(code === 1 ? CallState.finished : CallState.broken, { id: voice_id, room_num })
    void send({ call: { ...told, initiate_waste_id, accept_waste_id, ...data } })
    if (code === 1) return
    showToast(msg)
    await direct('voice/hanguperror', 'get', { voice_id })
  })

  /** What the letters of a call tell of it. Frames may get lost with the line; letters come in any case. */
  const toldOf = (id: number) =>
    rows.value.flatMap(({ letter }) => {
      const record = fromJson(letter.voice_chat_msg)
      return record?.voice_chat_id === id ? [record] : []
    })
  const goesOn = ({ type }: CallRecord) => type === CallState.invited || type === CallState.talking
  watch(
    () => call.value && !toldOf(call.value.voice_id).every(goesOn),
    (over) => over && lose(),
  )
  watch(
    () => invitation.value && toldOf(invitation.value.voice_chat_id).some(({ overdue }) => !overdue),
    (over) => over && settle(''),
  )

  /** Nobody goes on talking, or waiting, on a page that they have left. */
  function leave() {
    const waiting = invitation.value
    if (call.value) void doHangUp()
    else if (waiting && isOutgoing(waiting)) void endInvitation('cancel', waiting)
  }
  onPageHide(leave)
  onScopeDispose(leave)

  // What the server tells of calls.
  onFrame((frame) => {
    if (!('sign' in frame)) return
    const { code, sign, new_add_data } = frame
    const record = fromJson(new_add_data.voice_chat_msg)
    if (!record) return
    const { voice_chat_id } = record
    const isOwn = sign === 'has_session'
    if (code === 'personal_voice' && isOwn) void direct('notice/pushinfo', 'post', frame)
    if (code === 'hangup_personal_voice' && call.value?.voice_id === voice_chat_id) end()
    if (code === 'hangup_personal_voice' && frame.msg) showToast(frame.msg, { duration: 3000 })

    // The user may have the chat open on several phones: only the one that has called goes on.
    if (invitation.value?.voice_chat_id !== voice_chat_id) return
    if (code === 'refuse_personal_voice') settle('拒绝')
    if (code === 'cancel_personal_voice') settle(isOwn ? '取消' : '')
    if (code === 'overtime_personal_voice') settle('过期')
    if (code === 'answer_personal_voice' && isOwn) settle('')
    if (code === 'answer_personal_voice' && !isOwn) connect(record, 'initiate', frame.allowtime ?? 0)
  })

  return {
    ...live,
    call,
    time,
    waittime,
    price,
    audioTalk,
    answerCall,
    endInvitation,
    doHangUp,
    onRecharge: recharge.on,
    goSetRecharge() {
      time.hush()
      void recharge.trigger(0)
    },
  }
}

const callsKey: InjectionKey<ReturnType<typeof createCalls>> = Symbol('calls')

export function provideCalls(chat: Chat) {
  const calls = createCalls(chat)
  provide(callsKey, calls)
  return calls
}

/** The calls of the private chat that a component belongs to. */
export function useCalls() {
  const calls = inject(callsKey)
  if (!calls) throw new Error('Only a private chat has calls')
  return calls
}

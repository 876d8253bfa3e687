import { direct } from '@/common/http'
import { onMoneyNews } from '@/common/news'
import { untilReached } from '@/common/untilAnswered'
import { useBalance } from '@/features/money/balance'
import { showToast } from '@/kit/messages'
import { onBackKey, onBeforeCover } from '@/kit/pages'
import { phoneWindow } from '@/kit/windows'
import { refAutoReset, useTimeoutFn } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { askToHangUp } from './phoneSound'
import { useTalkTime } from './talkTime'
import { useVoiceRoom } from './voiceRoom'

/** The two of a call: who has called, and who was called. */
export type Side = 'initiate' | 'accept'

/** A call that goes on, as "voice/hangup" takes it. */
export type LiveCall = Record<`${Side}_waste_id`, number> &
  Record<`${Side}_${'avatar' | 'nickname'}`, string> & {
    voice_id: number
    room_num: string
    /** How many seconds the caller can pay for. */
    allowtime: number
    /** The own side. */
    sign: Side
    code: 'private_chat'
  }

/** For how long a phone looks for its line, in milliseconds. By then the server has ended the call. */
const PATIENCE = 20_000
/** The server tells each second that the two hear each other. After so many milliseconds without a word they don't. */
const SILENCE = 3000

/**
 * The call that this phone takes part in: its sound and its time. `hangUp` runs when the own money is used up, and when
 * the phone begins another call.
 */
export function useLiveCall(hangUp: () => void) {
  const call = shallowRef<LiveCall>()
  const time = useTalkTime(hangUp)
  /** The browser has given no microphone. Until it does, the talk doesn't begin. */
  let isMissing = false
  /** How loud the two speak now. Nobody tells that both are silent. */
  const volumes = refAutoReset<Partial<Record<Side, number>>>({}, 700)
  const isHeard = refAutoReset(false, SILENCE)
  /** Why the time stands still. */
  const trouble = computed(() => {
    if (!call.value || isHeard.value) return ''
    return time.openvoicetime.value ? '暂时听不到对方，已暂停计时' : '正在接通…'
  })
  const sound = useVoiceRoom({
    kind: 'call',
    giveWay: hangUp,
    talked(seconds) {
      if (!call.value) return
      isHeard.value = true
      time.follow(seconds)
    },
    volumes(heard) {
      volumes.value = Object.fromEntries(heard.map(({ userId, volume }) => [userId.split('_')[0], volume]))
    },
  })
  const { muted } = sound
  const { refreshBalance } = useBalance(() => call.value?.sign === 'initiate')

  watch(isHeard, (heard) => heard || time.hold())
  onBeforeCover(async () => !call.value || (await askToHangUp()))
  onBackKey(() => {
    if (call.value) void closePop()
    return !!call.value
  })

  async function closePop() {
    const asked = call.value
    if ((await askToHangUp()) && call.value === asked) hangUp()
  }

  function begin(begun: LiveCall) {
    const { sign, room_num, allowtime } = begun
    call.value = begun
    // Nobody is to speak, and pay for it, behind a photo that they are looking at.
    phoneWindow.value?.close()
    muted.value = false
    sound.loud.value = true
    isHeard.value = false
    time.start(sign === 'initiate' ? allowtime : undefined)
    // Nobody hears anybody yet.
    time.hold()
    sound.enter(sign, room_num)
    void speak()
    if (sign === 'initiate') void refreshBalance()
  }

  async function speak() {
    const begun = call.value
    isMissing = false
    if ((await sound.openMicrophone()) || call.value !== begun) return
    isMissing = true
    muted.value = true
    showToast('开启语音失败!')
  }

  // Whatever changes the balance also changes how long the caller can talk.
  onMoneyNews(
    untilReached(async () => {
      const begun = call.value
      if (begun?.sign !== 'initiate') return
      const { code, data } = await direct('voice/allowtime', 'post', {
        obj_waste_id: begun.initiate_waste_id,
      })
      if (code === 1 && call.value === begun) time.allow(data)
    }),
  )

  function end() {
    call.value = undefined
    time.stop()
    sound.leave()
  }

  function lose() {
    end()
    showToast('连接已断开,通话已结束', { duration: 3000 })
  }

  // Also a phone that was signed out elsewhere gets no line any more.
  const patience = useTimeoutFn(lose, PATIENCE, { immediate: false })
  watch(
    () => call.value && !sound.connected.value,
    (lost) => (lost ? patience.start() : patience.stop()),
  )

  return {
    call,
    time,
    trouble,
    volumes,
    muted,
    hasEarpiece: sound.hasEarpiece,
    loud: sound.loud,
    begin,
    end,
    /** Hangs up if the user means to. */
    closePop,
    /** The call has ended while this phone was out of reach. */
    lose,
    muteLocalAudio() {
      muted.value = !muted.value
      // The user may have allowed it meanwhile.
      if (isMissing) void speak()
    },
  }
}

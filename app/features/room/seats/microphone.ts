import { perMinute } from '#contract/money'
import type { RoomFrameSent } from '#contract/roomFrames'
import { tooPoorFor } from '#contract/rooms'
import { useBusy } from '@/common/busy'
import { succeeds } from '@/common/failures'
import { direct, noPlatform } from '@/common/http'
import { mayRecord } from '@/components/voice/take'
import { useBalance } from '@/features/money/balance'
import { showToast } from '@/kit/messages'
import { createEventHook, refAutoReset } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'

interface Microphone {
  room_num: number
  /** The own seat, and whether its microphone is open. Both are as the server says. */
  ownPlace: Readonly<Ref<number | undefined>>
  is_microphone: Readonly<Ref<boolean>>
  /** The phone's own microphone. While the room is not heard, for example during a call, it is closed. */
  sound: {
    isHeard: Readonly<Ref<boolean>>
    openMicrophone: () => Promise<boolean>
    closeMicrophone: () => void
  }
  /** Answers false when there is no line to send on. */
  want: (frame: RoomFrameSent) => boolean
  /** Says why the user may not speak now. */
  refusal: () => string | undefined
  /** An open microphone costs money. */
  paid?: boolean
  /** Whoever can't pay for a minute is told so before anything else. */
  solvent?: boolean
  /** What a minute costs the user where it is paid. Some speak for nothing there, too. */
  price: () => number
}

/** The own microphone in a room. It follows what the server says: whoever is taken off a seat is silent. */
export function useMicrophone({
  room_num,
  ownPlace,
  is_microphone,
  sound,
  want,
  refusal,
  paid,
  solvent,
  price,
}: Microphone) {
  /** The running microphone that the user pays for. */
  let voice_id: number | undefined
  /**
   * The user has just asked to speak here. A wish that got lost must not come true later, by another phone; a line that is
   * silent for so long is lost.
   */
  const wanted = refAutoReset(false, 12_000)
  /** On which phone the user speaks. What is closed here is closed, whatever the server still says. */
  const speaks = ref<'here' | 'elsewhere'>()
  const speaksHere = computed(() => speaks.value === 'here')
  /** Ends what the server may still take for open, since the last tap here got lost or came late. */
  let end: (() => unknown) | undefined
  const refusals = createEventHook<[]>()

  watch([is_microphone, ownPlace], () => (end = undefined))
  watch(is_microphone, (open) => {
    speaks.value = open ? (wanted.value && sound.isHeard.value ? 'here' : 'elsewhere') : undefined
    if (open) wanted.value = false
    else voice_id = undefined
  })
  // After a call it stays closed until the user opens it.
  watch(sound.isHeard, (heard) => heard || closeHere())
  watch(speaksHere, async (open) => {
    if (!open) return sound.closeMicrophone()
    if ((await sound.openMicrophone()) || !speaksHere.value) return
    showToast('开启语音失败!')
    await silence()
  })

  /** Answers the running microphone again when the first answer was lost. */
  async function startAudio() {
    const unit_price = price()
    const soundtime_total = unit_price && Math.floor((balance.value * 60) / unit_price)
    const means = solvent && { unit_price, balance: balance.value, soundtime_total }
    const asked = { ...noPlatform, scene: 1, room_num, sound_room_wheat: ownPlace.value!, ...means }
    const { code, msg, data } = await direct('voice/startaudio', 'post', asked)
    if (code === 1) return void (voice_id = data.id)
    wanted.value = false
    speaks.value = undefined
    showToast(msg, { duration: 2000 })
    if (code === 2) void refusals.trigger()
  }

  async function endAudio() {
    if (!voice_id && !is_microphone.value) return
    if (!paid) return want({ code: 'user_close_wheat' })
    if (!voice_id) await startAudio()
    if (voice_id)
      await succeeds(direct('voice/endaudio', 'post', { ...noPlatform, event: 0, scene: 1, voice_id }))
  }

  /** Closes the microphone at once, and tells the server, which may be out of reach. */
  function silence(tell: () => unknown = endAudio) {
    speaks.value = undefined
    wanted.value = false
    end = tell
    return tell()
  }

  /** Closes the microphone if it is open on this phone. */
  function closeHere() {
    if (!speaksHere.value) return
    void silence()
    showToast('房间的麦克风已关闭')
  }

  const { balance, refreshBalance } = useBalance()
  async function canPay() {
    await refreshBalance()
    const minute = price()
    if (balance.value < minute) showToast(tooPoorFor(minute))
    return balance.value >= minute
  }

  const { run: open } = useBusy(async () => {
    if (solvent && !(await canPay())) return
    const reason = refusal()
    if (reason) return showToast(reason)
    if (!(await mayRecord()) || refusal()) return
    if (!paid) {
      // What has never left the phone can't come true late. Another one may speak by the time there is a line.
      wanted.value = want({ code: 'user_open_wheat' })
      if (wanted.value) end = endAudio
      return
    }
    wanted.value = true
    if (price()) showToast(`开麦计费：${perMinute(price())}`, { duration: 3000 })
    await startAudio()
    // After a long gap nobody expects to be heard any more.
    if (!wanted.value && !speaksHere.value) await endAudio()
  })

  return {
    /** The microphone is open, on whichever phone. */
    isOpen: computed(() => !!speaks.value),
    /** Until the server has heard that it is closed, a further tap doesn't open it. */
    openMicoff: () => (is_microphone.value ? silence() : open()),
    silence,
    closeHere,
    /** The line is back, and the seats are as the server has them. */
    catchUp() {
      if (!wanted.value) end?.()
      end = undefined
    },
    /** Runs when the user has too little money to speak. */
    onTooPoor: refusals.on,
  }
}

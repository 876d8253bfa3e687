import type { RoomFrameSent } from '#contract/roomFrames'
import { tooPoorFor } from '#contract/rooms'
import { useBusy } from '@/common/busy'
import { dataOrTell } from '@/common/failures'
import { direct } from '@/common/http'
import { mayRecord } from '@/components/voice/take'
import { useBalance } from '@/features/money/balance'
import { showToast } from '@/kit/messages'
import { createEventHook } from '@vueuse/core'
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
  want: (frame: RoomFrameSent) => void
  /** Says why the user may not speak now. */
  refusal: () => string | undefined
  /** An open microphone costs money. */
  paid?: boolean
  /** What a minute costs, where whoever can't pay for it is told so before anything else. */
  price?: () => number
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
  price,
}: Microphone) {
  /** The running microphone that the user pays for. */
  let voice_id: number | undefined
  /** The microphone was opened on this phone. Another one of the same user stays silent. */
  const speaksHere = ref(false)
  const refusals = createEventHook<[]>()

  watch(is_microphone, (open) => {
    if (open) return
    voice_id = undefined
    speaksHere.value = false
  })
  /** After a call the microphone is as it was before. */
  const speaks = computed(() => is_microphone.value && speaksHere.value && sound.isHeard.value)
  watch(speaks, async (open) => {
    if (!open) return sound.closeMicrophone()
    if ((await sound.openMicrophone()) || !speaks.value) return
    showToast('开启语音失败!')
    await endAudio()
  })

  /** Answers the running microphone again when the first answer was lost. */
  async function startAudio() {
    const asked = { scene: 1, room_num, sound_room_wheat: ownPlace.value! }
    const { code, msg, data } = await direct('voice/startaudio', 'post', asked)
    if (code === 1) return void (voice_id = data.id)
    speaksHere.value = false
    showToast(msg)
    if (code === 2) void refusals.trigger()
  }

  async function endAudio() {
    if (!paid) return want({ code: 'user_close_wheat' })
    if (!voice_id) await startAudio()
    if (voice_id) await dataOrTell(direct('voice/endaudio', 'post', { event: 0, scene: 1, voice_id }))
  }

  const { balance, refreshBalance } = useBalance()
  async function canPay(price: () => number) {
    await refreshBalance()
    const minute = price()
    if (balance.value < minute) showToast(tooPoorFor(minute))
    return balance.value >= minute
  }

  const { run: openMicoff } = useBusy(async () => {
    if (price && !is_microphone.value && !(await canPay(price))) return
    const reason = refusal()
    if (reason) return showToast(reason)
    if (is_microphone.value) return endAudio()
    if (!(await mayRecord()) || refusal()) return
    speaksHere.value = true
    if (paid) await startAudio()
    else want({ code: 'user_open_wheat' })
  })

  return {
    openMicoff,
    /** Closes the microphone if it is open on this phone. */
    closeHere: () => void (speaksHere.value && endAudio()),
    /** Runs when the user has too little money to speak. */
    onTooPoor: refusals.on,
  }
}

import { useVoiceRoom } from '@/features/voiceCalls/voiceRoom'
import { refAutoReset } from '@vueuse/core'

/** The sound of a voice room, which gives way to that of the next one. */
export function useRoomSound(giveWay: () => void) {
  /** Who speaks now, and how loud, by their numbers. Nobody tells that all are silent. */
  const volumes = refAutoReset<Partial<Record<number, number>>>({}, 700)
  const sound = useVoiceRoom({
    kind: 'room',
    giveWay,
    volumes(heard) {
      volumes.value = Object.fromEntries(
        heard.map(({ userId, volume }) => [Number(userId.split('_')[1]), volume]),
      )
    },
  })
  return { ...sound, volumes }
}

import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { useAudioRoom } from '@/kit/audioRoom'
import { showToast } from '@/kit/messages'
import { appServer } from '@/settings'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { hasSound, releaseSound, type Stay, takeSound } from './phoneSound'

type AudioRoom = Parameters<typeof useAudioRoom>[0]
type VoiceRoom = Stay & Pick<AudioRoom, 'volumes' | 'talked'>

/**
 * The sound of a call or of a voice room, which a user enters by its number and in a role: "initiate", "owner"… While
 * something else has the phone's sound, it waits.
 */
export function useVoiceRoom({ volumes, talked, ...stay }: VoiceRoom) {
  const { userInfo } = useSession()
  const place = shallowRef<{ user_id: string; room_num: string }>()
  const isHeard = computed(() => hasSound(stay))
  const present = computed(() => (isHeard.value ? place.value : undefined))
  let ticket: Record<string, string> = {}
  const { enter, leave, ...audio } = useAudioRoom({
    address: () => `${appServer.replace(/^http/, 'ws')}/audio?${new URLSearchParams(ticket)}`,
    volumes,
    talked,
  })

  // Without a ticket nobody would be heard for as long as the user stays.
  const connect = untilAnswered(async () => {
    const entered = present.value
    if (!entered) return
    const { data } = await direct('voice/usersig', 'post', entered)
    // The user has left before the answer came.
    if (entered !== present.value) return
    if (!data?.sdkAppId || !data.userSig) showToast('请填写 sdkAppId、userSig')
    const { user_id: userId, room_num: roomId } = entered
    ticket = { roomId, userId, ...data, token: userInfo.value.token }
    enter()
  })
  // At once: no word of a call may reach the room.
  watch(present, (entered) => (entered ? connect() : leave()), { flush: 'sync' })

  function leaveRoom() {
    audio.closeMicrophone()
    place.value = undefined
    releaseSound(stay)
  }
  onScopeDispose(leaveRoom)

  return {
    ...audio,
    /** This phone hears the room, and may be heard there. */
    isHeard,
    leave: leaveRoom,
    enter(role: string, room_num: string) {
      place.value = { user_id: `${role}_${userInfo.value.waste_id}`, room_num }
      takeSound(stay)
    },
  }
}

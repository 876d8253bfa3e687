import type { Volume } from '#contract/audio'
import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { useAudioRoom } from '@/kit/audioRoom'
import { showToast } from '@/kit/messages'
import { appServer } from '@/settings'
import { onScopeDispose } from 'vue'

/** The sound of a call or of a voice room, which a user enters by its number and in a role: "initiate", "owner"… */
export function useVoiceRoom(volumes: (volumes: Volume[]) => void) {
  const { userInfo } = useSession()
  let ticket: Record<string, string> = {}
  let entered = 0
  const { enter, leave, ...audio } = useAudioRoom({
    address: () => `${appServer.replace(/^http/, 'ws')}/audio?${new URLSearchParams(ticket)}`,
    volumes,
  })

  function leaveRoom() {
    entered++
    leave()
  }
  onScopeDispose(leaveRoom)

  return {
    ...audio,
    leave: leaveRoom,
    async enter(role: string, roomId: string) {
      // A phone is in one room at a time.
      leaveRoom()
      const entry = entered
      const { waste_id, token } = userInfo.value
      const userId = `${role}_${waste_id}`
      // Without a ticket nobody would be heard for as long as the user stays.
      await untilAnswered(async () => {
        if (entry !== entered) return
        const { data } = await direct('voice/usersig', 'post', { user_id: userId, room_num: roomId })
        // The user has left before the answer came.
        if (entry !== entered) return
        if (!data?.sdkAppId || !data.userSig) showToast('请填写 sdkAppId、userSig')
        ticket = { roomId, userId, ...data, token }
        enter()
      })()
    },
  }
}

import { isRoomStaff } from '#contract/roomRoles'
import type { Room } from '#contract/rooms'
import { dataOrTell } from '@/common/failures'
import { $http, noPlatform } from '@/common/http'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { computed, shallowRef } from 'vue'
import type { OnFrame } from './roomSocket'

/** The room as the server knows it now, and what the user is there. */
export function useRoomInfo(room_id: number, onFrame: OnFrame, closeRoom: () => void) {
  const roomInfo = shallowRef<Room>()
  /** What the user is here, also while another room lies over this one. */
  const role = shallowRef(useSession().userInfo.value.userRole)

  onFrame((frame) => {
    if ('room' in frame) {
      roomInfo.value = frame.room
      role.value = frame.role
    } else if (frame.code === 'debar_room') roomInfo.value = frame.data
  })

  /** Closes a room that the user may not enter, or no longer. */
  const getRoomInfo = untilAnswered(async () => {
    const room = await dataOrTell($http('soundroom/getroominfo', 'get', { ...noPlatform, room_id }))
    if (!room) closeRoom()
    // What the socket has told meanwhile is newer.
    else roomInfo.value ??= room
  })

  return { roomInfo, role, isStaff: computed(() => isRoomStaff(role.value)), getRoomInfo }
}

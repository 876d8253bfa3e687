import type { RoomMember } from '#contract/roomFrames'
import { shallowRef } from 'vue'
import type { OnFrame } from '../roomSocket'

/** Who is in a room. The server lists them once; from then on it tells who comes and goes. */
export function usePresentPeople(onFrame: OnFrame) {
  const roomLivePeople = shallowRef<RoomMember[]>([])
  onFrame((frame) => {
    if (frame.code === 'enterroom') roomLivePeople.value = frame.data
    else if (frame.code === 'join_room') roomLivePeople.value = [...roomLivePeople.value, frame.data]
    else if (frame.code === 'leave_room' || frame.code === 'kick_out_room')
      roomLivePeople.value = roomLivePeople.value.filter(({ info }) => info.waste_id !== frame.waste_id)
  })
  return roomLivePeople
}

import type { RoomWorker } from '#contract/roomOrders'
import { direct } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { ref } from 'vue'
import { useRoom } from '../room'

/** Whoever offers services in the room. What staff changes about them shows at once. */
export function useWorkers() {
  const { roomId, isStaff, onFrame } = useRoom()
  const workerData = ref<RoomWorker[]>([])
  const getWorkerList = untilAnswered(async () => {
    if (!isStaff.value) return
    const { code, data } = await direct('soundroom/roomworking', 'post', { scene_id: roomId })
    if (code === 1) workerData.value = data
  })
  // Somebody else may run the room, too.
  onFrame((frame) => {
    if ('room' in frame && workerData.value.length) void getWorkerList()
  })
  return { workerData, getWorkerList }
}

import type { RoomSeat } from '#contract/roomFrames'
import { HOST_SEAT, SEATS } from '#contract/rooms'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { computed, shallowRef } from 'vue'
import type { OnFrame } from '../roomSocket'

const empty: RoomSeat = {
  isUse: 0,
  name: '',
  avatar: '',
  unit_price: 0,
  allowSpeak: true,
  micoffState: false,
}

interface Seats {
  /** Nobody but the host sees who that is. */
  hidesHost: () => boolean
  /** Who speaks there needs no seat, and misses none. */
  seatless?: boolean
}

/** Who sits where in a room, and where the user does. */
export function useSeats(onFrame: OnFrame, { hidesHost, seatless }: Seats) {
  const { userInfo } = useSession()
  const isOwn = ({ isUse }: RoomSeat) => isUse === userInfo.value.waste_id

  const roomData = shallowRef<RoomSeat[]>(Array.from({ length: SEATS }, () => empty))
  const host = shallowRef(empty)
  const manageWheatInfo = computed(() => (hidesHost() && !isOwn(host.value) ? empty : host.value))

  /** The own seat: 0 to 9, `HOST_SEAT`, or nothing. */
  const ownPlace = computed(() => {
    const place = roomData.value.findIndex(isOwn)
    if (place >= 0) return place
    return isOwn(host.value) ? HOST_SEAT : undefined
  })
  const is_microphone = computed(() =>
    [host.value, ...roomData.value].some((seat) => isOwn(seat) && seat.micoffState),
  )

  onFrame((frame) => {
    if (!('get_wheat_data' in frame)) return
    const [sat, spoke] = [ownPlace.value !== undefined, is_microphone.value]
    roomData.value = frame.get_wheat_data
    host.value = frame.get_manager_wheat_data
    // This phone is back. Nobody has told it what it has lost meanwhile.
    if (frame.code !== 'enterroom') return
    if (sat && ownPlace.value === undefined && !seatless) showToast('网络中断，你已下麦')
    else if (spoke && !is_microphone.value) showToast('网络中断，麦克风已关闭')
  })

  return { roomData, manageWheatInfo, ownPlace, is_microphone }
}

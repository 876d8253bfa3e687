import type { Rival } from '#contract/roomLinks'
import type { Room } from '#contract/rooms'
import { useBusy } from '@/common/busy'
import { succeeds } from '@/common/failures'
import { direct, noPlatform } from '@/common/http'
import { showToast } from '@/kit/messages'
import { useIntervalFn } from '@vueuse/core'
import { reactive, ref, shallowRef, watch } from 'vue'
import type { RoomStay } from '../room'

/** For so many seconds the wait for an answer is counted. */
const LONGEST = 30

/** Invitations to be linked: the own one, and those of other anchors. */
export function createInvitations({ roomId: room_num, onFrame }: RoomStay) {
  /** Whom this room has invited, and whether the answer is waited for. */
  const inviteObj = shallowRef<Room>()
  const inviteWheat = ref(false)
  /** A wait that was given up goes on with the next one. */
  const invitelinktime = ref(0)
  const linktimer = useIntervalFn(
    () => (invitelinktime.value = Math.min(LONGEST, invitelinktime.value + 1)),
    1000,
    { immediate: false },
  )

  /** The other anchor may be faster than the answer to the own call. */
  let answered = false

  const { run: linkwheat } = useBusy(async (room: Room) => {
    answered = false
    inviteObj.value = room
    const invitation = { room_num, classify: 1, obj_room_num: room.room_num }
    if (await succeeds(direct('soundroom/applywheat', 'post', invitation))) inviteWheat.value = !answered
  })

  watch(inviteWheat, (waits) => {
    if (!waits) linktimer.pause()
    else if (invitelinktime.value < LONGEST) linktimer.resume()
    else {
      showToast('等待时间过长,请稍后重连!')
      invitelinktime.value = 0
    }
  })

  function endWait() {
    answered = true
    inviteWheat.value = false
    invitelinktime.value = 0
  }

  /** Who wants to be linked with this room, and who has refused to. */
  const receiveWheatObj = shallowRef<Rival>()
  const receiveWheat = ref(false)
  const refuseWheatObj = shallowRef<Rival>()
  const refuseWheat = ref(false)
  /** What the user doesn't want to be told of again, as long as the page is open. */
  const hushed = reactive({ invitations: false, refusals: false })

  const { run: answer } = useBusy(async (result: 0 | 1) => {
    const obj_room_num = receiveWheatObj.value!.roomid
    const reply = { ...noPlatform, room_num, classify: 2, obj_room_num, result }
    if (await succeeds(direct('soundroom/applywheat', 'post', reply))) receiveWheat.value = false
  })

  onFrame((frame) => {
    if (frame.code === 'invite_wheat') {
      receiveWheatObj.value = frame.rival
      receiveWheat.value = !hushed.invitations
    } else if (frame.code === 'refuse_wheat') {
      if (frame.rival.roomid === inviteObj.value?.room_num) endWait()
      refuseWheatObj.value = frame.rival
      refuseWheat.value = !hushed.refusals
    } else if (frame.code === 'agree_wheat') {
      endWait()
      // Another manager may have answered.
      if (frame.link?.rival.roomid === receiveWheatObj.value?.roomid) receiveWheat.value = false
    }
  })

  return {
    linkwheat,
    inviteObj,
    inviteWheat,
    invitelinktime,
    receiveWheatObj,
    receiveWheat,
    answer,
    refuseWheatObj,
    refuseWheat,
    hushed,
  }
}

import type { RoomFrame, RoomSeat } from '#contract/roomFrames'
import { HOST_SEAT } from '#contract/rooms'
import type { UserInfo } from '#contract/user'
import { useSession } from '@/common/session'
import { toast } from '@/kit/messages'
import { createEventHook } from '@vueuse/core'
import { beforeEach, expect, it } from 'vitest'
import { useSeats } from './seats'

const ME = 1
const seat = (isUse = 0, micoffState = false) => ({ isUse, micoffState }) as RoomSeat

function room({ hidesHost = false, seatless = false } = {}) {
  const { on, trigger } = createEventHook<[frame: RoomFrame]>()
  const seats = useSeats(on, { hidesHost: () => hidesHost, seatless })
  const hear = (code: 'enterroom' | 'user_wheat', host: RoomSeat, ...others: RoomSeat[]) =>
    void trigger({ code, get_manager_wheat_data: host, get_wheat_data: others } as RoomFrame)
  return { ...seats, hear }
}

beforeEach(() => {
  useSession().login({ waste_id: ME } as UserInfo)
  toast.value = undefined
})

it.each([
  { lost: 'seat', left: seat(), told: '网络中断，你已下麦' },
  { lost: 'microphone', left: seat(ME), told: '网络中断，麦克风已关闭' },
  { lost: 'nothing', left: seat(ME, true), told: undefined },
  { lost: 'microphone', seatless: true, left: seat(), told: '网络中断，麦克风已关闭' },
])('tells whoever is back that they have lost their $lost', ({ left, told, seatless }) => {
  const { hear } = room({ seatless })
  hear('user_wheat', seat(), seat(), seat(ME, true))
  hear('enterroom', seat(), seat(), left)
  expect(toast.value?.text).toBe(told)
})

it('hides a host from others, not from themselves', () => {
  const { hear, manageWheatInfo, ownPlace } = room({ hidesHost: true })
  hear('user_wheat', seat(2))
  expect([manageWheatInfo.value.isUse, ownPlace.value]).toEqual([0, undefined])
  hear('user_wheat', seat(ME))
  expect([manageWheatInfo.value.isUse, ownPlace.value]).toEqual([ME, HOST_SEAT])
})

import type { RoomFrameSent } from '#contract/roomFrames'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useMicrophone } from './microphone'

vi.mock('@/components/voice/take', () => ({ mayRecord: () => Promise.resolve(true) }))

/** A room where speaking is free, and the phone of somebody on a seat. */
function phone() {
  const is_microphone = ref(false)
  const isHeard = ref(true)
  /** Whether this phone sends what it hears. */
  const live = ref(false)
  const want = vi.fn<(frame: RoomFrameSent) => boolean>(() => true)
  const microphone = effectScope().run(() =>
    useMicrophone({
      room_num: 7,
      ownPlace: ref(0),
      is_microphone,
      sound: {
        isHeard,
        openMicrophone: () => Promise.resolve((live.value = true)),
        closeMicrophone: () => (live.value = false),
      },
      want,
      refusal: () => undefined,
      price: () => 0,
    }),
  )!
  return { ...microphone, is_microphone, isHeard, live, want }
}

it('follows the server, and stays closed after a call until it is tapped again', async () => {
  const { openMicoff, is_microphone, isHeard, live, want } = phone()
  const steps = [
    [is_microphone, true, true],
    [isHeard, false, false],
    [is_microphone, false, false],
    [isHeard, true, false],
  ] as const
  for (const _ of [1, 2]) {
    await openMicoff()
    expect([want.mock.lastCall, live.value]).toEqual([[{ code: 'user_open_wheat' }], false])
    for (const [change, value, expected] of steps) {
      change.value = value
      await nextTick()
      expect(live.value).toBe(expected)
    }
    expect(want.mock.lastCall).toEqual([{ code: 'user_close_wheat' }])
  }
})

it('is closed at once, also while the server is out of reach, which then hears of it', async () => {
  const { openMicoff, silence, isOpen, is_microphone, live, want, catchUp } = phone()
  const leave = () => want({ code: 'user_leave_wheat' })
  for (const [close, told] of [
    [openMicoff, 'user_close_wheat'],
    [() => silence(leave), 'user_leave_wheat'],
  ] as const) {
    await openMicoff()
    is_microphone.value = true
    await nextTick()
    await close()
    await nextTick()
    expect([live.value, isOpen.value]).toEqual([false, false])
    want.mockClear()
    catchUp()
    expect(want.mock.calls).toEqual([[{ code: told }]])
    is_microphone.value = false
    await nextTick()
    catchUp()
    expect(want).toHaveBeenCalledOnce()
  }
})

it('does not open long after the tap', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { openMicoff, is_microphone, live, want, catchUp } = phone()
  await openMicoff()
  vi.advanceTimersByTime(12_000)
  is_microphone.value = true
  catchUp()
  await nextTick()
  expect([live.value, want.mock.lastCall]).toEqual([false, [{ code: 'user_close_wheat' }]])
})

it('leaves it to another phone to speak after a tap without a line', async () => {
  const { openMicoff, is_microphone, live, want, catchUp } = phone()
  want.mockReturnValueOnce(false)
  await openMicoff()
  is_microphone.value = true
  catchUp()
  await nextTick()
  expect([live.value, want.mock.calls.length]).toEqual([false, 1])
})

it('stays silent when it was opened on another phone, also after a tap here that got lost', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { openMicoff, is_microphone, live } = phone()
  for (const open of [true, false, true]) {
    is_microphone.value = open
    await nextTick()
    expect(live.value).toBe(false)
    if (open) continue
    await openMicoff()
    vi.advanceTimersByTime(12_000)
  }
})

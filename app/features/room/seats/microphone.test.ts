import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useMicrophone } from './microphone'

vi.mock('@/components/voice/take', () => ({ mayRecord: () => Promise.resolve(true) }))

/** A room where speaking is free, and the phone of somebody on a seat. */
function phone() {
  const is_microphone = ref(false)
  const isHeard = ref(true)
  /** Whether this phone sends what it hears. */
  const live = ref(false)
  const want = vi.fn()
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
    }),
  )!
  return { ...microphone, is_microphone, isHeard, live, want }
}

it('follows the server, and is silent during a call', async () => {
  const { openMicoff, is_microphone, isHeard, live, want } = phone()
  await openMicoff()
  expect([want.mock.lastCall, live.value]).toEqual([[{ code: 'user_open_wheat' }], false])
  const steps = [
    [is_microphone, true, true],
    [isHeard, false, false],
    [isHeard, true, true],
    [is_microphone, false, false],
  ] as const
  for (const [change, value, expected] of steps) {
    change.value = value
    await nextTick()
    expect(live.value).toBe(expected)
  }
})

it('stays silent when it was opened on another phone', async () => {
  const { is_microphone, live } = phone()
  is_microphone.value = true
  await nextTick()
  expect(live.value).toBe(false)
})

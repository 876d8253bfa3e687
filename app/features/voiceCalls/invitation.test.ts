import type { CallRecord } from '#contract/voiceCalls'
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useInvitation } from './invitation'

test('an invitation rings for a minute, less what has passed of it', async () => {
  vi.useFakeTimers()
  const ranOut = vi.fn()
  const { waittime, begincountdown } = effectScope().run(() => useInvitation(ranOut))!
  for (const [apart, seconds] of [
    [0, 60],
    [-20, 40],
    // The clock of the server has jumped since it last told the time.
    [180, 60],
  ] as const) {
    const invitation = { begin_time: Math.floor(Date.now() / 1000) + apart } as CallRecord
    begincountdown(invitation)
    await nextTick()
    expect(waittime.value).toBe(seconds)
    vi.advanceTimersByTime((seconds - 1) * 1000)
    expect(waittime.value).toBe(1)
    vi.advanceTimersByTime(1000)
    await nextTick()
    expect(waittime.value).toBe('过期')
    expect(ranOut).toHaveBeenLastCalledWith(invitation)
  }
  vi.useRealTimers()
})

import type { CallRecord } from '#contract/voiceCalls'
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useInvitation } from './invitation'

test('an invitation rings for a minute, whatever time its caller believes it is', async () => {
  vi.useFakeTimers()
  const ranOut = vi.fn()
  const { waittime, begincountdown } = effectScope().run(() => useInvitation(ranOut))!
  for (const apart of [-180, 180]) {
    const invitation = { begin_time: Math.floor(Date.now() / 1000) + apart } as CallRecord
    begincountdown(invitation)
    await nextTick()
    expect(waittime.value).toBe(60)
    vi.advanceTimersByTime(59_000)
    expect(waittime.value).toBe(1)
    vi.advanceTimersByTime(1000)
    await nextTick()
    expect(waittime.value).toBe('过期')
    expect(ranOut).toHaveBeenLastCalledWith(invitation)
  }
  vi.useRealTimers()
})

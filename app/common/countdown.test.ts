import { expect, test, vi } from 'vitest'
import { useCountdown } from './countdown'

test('counts by the clock, also after the page has slept', () => {
  vi.useFakeTimers()
  const { left, start } = useCountdown()
  start(60)
  expect(left.value).toBe(60)
  vi.advanceTimersByTime(1000)
  expect(left.value).toBe(59)
  vi.setSystemTime(Date.now() + 57_000)
  vi.advanceTimersByTime(250)
  expect(left.value).toBe(2)
  vi.advanceTimersByTime(5000)
  expect(left.value).toBe(0)
  vi.useRealTimers()
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useTalkTime } from './talkTime'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function talk(allowed?: number) {
  const end = vi.fn()
  const time = useTalkTime(end)
  time.start(allowed)
  const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
  return { ...time, end, wait }
}

it('warns 40 seconds before the money is used up, and ends a second before', () => {
  const { wait, notice, remainingtime, end, stop } = talk(100)
  wait(59)
  expect(notice.value).toBeUndefined()
  wait(1)
  expect([notice.value, remainingtime.value]).toEqual(['warning', 40])
  notice.value = undefined
  wait(38)
  expect([notice.value, end.mock.calls.length]).toEqual([undefined, 0])
  wait(10)
  expect(end).toHaveBeenCalledOnce()
  stop()
  expect(notice.value).toBe('ended')
})

it('ends a short allowance without a warning', () => {
  const { wait, notice, end } = talk(30)
  wait(28)
  expect([notice.value, end.mock.calls.length]).toEqual([undefined, 0])
  wait(1)
  expect(end).toHaveBeenCalledOnce()
})

it('warns again after star coins were bought, and not while that goes on', () => {
  const { wait, notice, allow, hush, end } = talk(100)
  wait(60)
  hush()
  allow(160)
  wait(60)
  expect(notice.value).toBe('warning')
  hush()
  wait(40)
  expect(end).toHaveBeenCalledOnce()
  expect(notice.value).toBeUndefined()
})

it('goes on warning while little is left, whatever is given meanwhile', () => {
  const { wait, notice, allow } = talk(100)
  wait(70)
  allow(106)
  expect(notice.value).toBe('warning')
  allow(166)
  expect(notice.value).toBeUndefined()
})

it('counts what the server counts, and nothing while it is silent', () => {
  const { wait, hold, follow, openvoicetime, notice, end } = talk(100)
  wait(10)
  follow(9)
  expect(openvoicetime.value).toBe(10)
  hold()
  wait(200)
  expect([openvoicetime.value, end.mock.calls.length]).toEqual([9, 0])
  follow(10)
  wait(2)
  expect(openvoicetime.value).toBe(12)
  follow(70)
  wait(1)
  expect([openvoicetime.value, notice.value]).toEqual([71, 'warning'])
})

it('catches up after the phone has slept', () => {
  const { wait, end } = talk(100)
  vi.setSystemTime(Date.now() + 200_000)
  wait(1)
  expect(end).toHaveBeenCalledOnce()
})

it('never ends what somebody else pays for', () => {
  const { wait, openvoicetime, end } = talk()
  wait(4000)
  expect([openvoicetime.value, end.mock.calls.length]).toEqual([4000, 0])
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useGameClock } from './clock'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function startClock() {
  const played: number[] = []
  const clock = effectScope().run(() => useGameClock((use_time) => played.push(use_time)))!
  const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
  return { ...clock, played, wait }
}

it('gives the first game a minute and later ones ten seconds', () => {
  const { timer, begin, played, wait } = startClock()
  begin()
  wait(59.5)
  expect([timer.value, played]).toEqual([1, []])
  wait(0.5)
  expect([timer.value, played]).toEqual([0, [60]])
  begin()
  wait(10)
  expect(played).toEqual([60, 10])
})

it('plays bought time in the game that runs, and alone in the next one', () => {
  const { begin, addTime, played, wait } = startClock()
  begin()
  addTime(2)
  wait(120)
  addTime(1)
  begin()
  wait(30)
  expect(played).toEqual([120, 30])
})

it('takes time back that was not paid for', () => {
  const { timer, begin, initTimeNumber, played, wait } = startClock()
  begin()
  wait(50)
  initTimeNumber.value = 1
  expect(timer.value).toBe(40)
  wait(20)
  expect(played).toEqual([])
  initTimeNumber.value = 0
  wait(1)
  expect(played).toEqual([60])
})

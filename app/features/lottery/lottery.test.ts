/*
 * Runs the lottery on a fake clock and with prepared random numbers, so that both the duration of
 * a run and the drawn cell are exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { drawPrize, useLottery } from './lottery'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('stops on the prize after four quick laps', () => {
  const won: [number, number][] = []
  let begun = 0
  // The scope stands in for a component, so the timer has an owner to be cleaned up with.
  const { sel, begin } = effectScope().run(() =>
    useLottery((prize) => won.push([prize, Date.now() - begun])),
  )!
  for (const prize of [0, 0, 3]) {
    begun = Date.now()
    begin(prize)
    // A second tap changes nothing.
    begin(7)
    vi.runAllTimers()
    expect(sel.value).toBe(prize)
  }
  // Steps 1 to 3 wait 200 ms each and steps 4 to 31 wait 50 ms, 2000 ms together; from step 32 on
  // each wait is 500 ms. The first run reaches cell 0 at step 33. The next ones start from cell 0
  // and need 40 and 39 steps, so 8 and 7 slow waits.
  expect(won).toEqual([
    [0, 2500],
    [0, 6000],
    [3, 5500],
  ])
})

it('draws only among the cells that the number allows', () => {
  const awards = [0, 30, 100, 30].map((percentage) => ({ name: '', percentage }))
  const draw = (...numbers: number[]) => {
    // The first number sets the draw, the second picks among the cells that qualify.
    for (const number of numbers) vi.spyOn(Math, 'random').mockReturnValueOnce(number)
    return drawPrize(awards)
  }
  // 0.5 draws 51, which only the cell with 100 reaches.
  expect([draw(0.5, 0), draw(0.5, 0.99)]).toEqual([2, 2])
  // 0 draws 1, the lowest number, and still leaves out the cell with 0. The second number then
  // picks from three cells.
  expect([draw(0, 0), draw(0, 0.5), draw(0, 0.99)]).toEqual([1, 2, 3])
})

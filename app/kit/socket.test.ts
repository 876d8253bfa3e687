import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSocket } from './socket'

/** The lines that the phone has opened, as their server sees them. */
let lines: Line[]

class Line {
  static CONNECTING = 0
  readyState = 0
  onopen?: () => void
  onmessage?: (message: { data: string }) => void
  onclose?: () => void
  constructor() {
    lines.push(this)
  }
  accept() {
    this.readyState = 1
    this.onopen?.()
  }
  say(data: string) {
    this.onmessage?.({ data })
  }
  close() {}
}

const scope = effectScope(true)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Line)
  lines = []
})
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('opens a new line within seconds when the old one is dead, and asks for what it has missed', async () => {
  const opened = vi.fn(() => Promise.resolve())
  const heard = vi.fn()
  scope.run(() => useSocket({ address: () => '', opened, heard }).open())
  lines[0]!.accept()
  for (let beat = 0; beat < 10; beat++) {
    lines[0]!.say('')
    await vi.advanceTimersByTimeAsync(5000)
  }
  expect([lines.length, heard.mock.calls.length]).toEqual([1, 0])

  await vi.advanceTimersByTimeAsync(8000)
  expect(lines).toHaveLength(2)
  // One that never opens is as dead.
  await vi.advanceTimersByTimeAsync(14_000)
  expect(lines).toHaveLength(3)
  lines[2]!.accept()
  expect(opened).toHaveBeenCalledTimes(2)

  // Not every server beats.
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(lines).toHaveLength(3)
})

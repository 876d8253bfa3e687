import { afterEach, expect, it, vi } from 'vitest'
import { showTime, timestampToTime } from './showTime'

const seconds = (time: string) => new Date(time).getTime() / 1000

afterEach(() => void vi.useRealTimers())

it.each([
  // now, written, in the list, in the chat
  ['2024-03-08T14:30', '2024-03-08T00:01', '0:01', '0:01'],
  ['2024-03-08T00:01', '2024-03-08T23:40', '23:40', '23:40'],
  ['2024-03-08T00:01', '2024-03-07T23:59', '昨天 23:59 ', '昨天 23:59 '],
  ['2024-03-01T09:00', '2024-02-29T09:05', '昨天 9:05 ', '昨天 9:05 '],
  ['2024-03-01T09:00', '2024-02-28T09:05', '周三 9:05', '2月28日 9:05'],
  ['2025-01-01T09:00', '2024-12-31T09:05', '昨天 9:05 ', '昨天 9:05 '],
  ['2025-01-02T09:00', '2024-12-28T09:05', '周六 9:05', '12月28日 9:05'],
  ['2025-01-02T09:00', '2024-12-26T09:05', '12月26日', '12月26日 9:05'],
  ['2024-02-06T09:00', '2024-01-31T14:07', '周三 14:07', '1月31日 14:07'],
  ['2024-02-07T09:00', '2024-01-31T14:07', '1月31日', '1月31日 14:07'],
  ['2024-03-15T09:00', '2024-03-08T09:05', '3月8日', '3月8日 9:05'],
  ['2024-03-08T09:00', '2024-03-10T09:05', '周日 9:05', '3月10日 9:05'],
  ['2024-03-08T09:00', '2023-03-08T09:05', '3月8日', '3月8日 9:05'],
])('at %s shows what was written at %s', (now, written, list, chat) => {
  vi.useFakeTimers({ now: new Date(now) })
  expect([showTime(seconds(written)), showTime(seconds(written), 'chat')]).toEqual([list, chat])
})

it('writes dates and times in full', () => {
  expect(timestampToTime(seconds('2024-03-08T09:05:00'))).toBe('2024-03-08 09:05:00')
})

import { NoAnswer } from '@/kit/request'
import { describe, expect, it, vi } from 'vitest'
import { usePagedRows } from './pagedRows'

it('holds each row once, although the list moves between two pages', async () => {
  const list = [5, 4, 3, 2, 1]
  const load = async (page: number) => ({ total: list.length, data: list.slice(page * 2 - 2, page * 2) })
  const { rows, complete, more } = usePagedRows(load, (row) => row)
  await more()
  list.unshift(6)
  await more()
  expect(rows.value).toEqual([5, 4, 3])
  await more()
  await more()
  await more()
  expect(rows.value).toEqual([5, 4, 3, 2, 1])
  expect(complete.value).toBe(true)
})

it('drops an answer that a newer question has overtaken', async () => {
  const answers: ((name: string) => void)[] = []
  const load = () =>
    new Promise<{ total: number; data: string[] }>((resolve) =>
      answers.push((name) => resolve({ total: 1, data: [name] })),
    )
  const { rows, restart } = usePagedRows(load, (row) => row)
  const both = [restart(), restart()]
  answers[1]!('new')
  answers[0]!('old')
  await Promise.all(both)
  expect(rows.value).toEqual(['new'])
})

it('shows the old rows until all that was here is fetched anew', async () => {
  let list = [4, 3, 2, 1]
  const load = async (page: number) => ({ total: list.length, data: list.slice(page * 2 - 2, page * 2) })
  const { rows, more, refresh } = usePagedRows(load, (row) => row)
  await more()
  await more()
  list = [1, 4, 3]
  const refreshing = refresh()
  expect(rows.value).toEqual([4, 3, 2, 1])
  await refreshing
  expect(rows.value).toEqual([1, 4, 3])
})

it('starts over with the old rows in place, which stay after a refusal', async () => {
  const load = vi
    .fn()
    .mockResolvedValueOnce({ total: 2, data: ['a', 'b'] })
    .mockResolvedValueOnce(undefined)
    .mockResolvedValueOnce({ total: 1, data: ['c'] })
  const { rows, complete, more, renew } = usePagedRows<string>(load, (row) => row)
  await more()
  await renew()
  expect([rows.value, complete.value]).toEqual([['a', 'b'], false])
  await more()
  expect([rows.value, complete.value]).toEqual([['c'], true])
})

describe('a page that can’t be had', () => {
  const answer = { total: 2, data: ['a', 'b'] }

  it('is asked for again by the user, after a refusal', async () => {
    const load = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValue(answer)
    const { rows, complete, failed, more } = usePagedRows<string>(load, (row) => row)
    await more()
    expect([failed.value, complete.value]).toEqual([true, false])
    await more()
    expect([failed.value, rows.value]).toEqual([false, ['a', 'b']])
  })

  it('is asked for again by the list, until there is a network', async () => {
    vi.useFakeTimers()
    const load = vi
      .fn()
      .mockRejectedValueOnce(new NoAnswer())
      .mockRejectedValueOnce(new NoAnswer())
      .mockResolvedValue(answer)
    const { rows, failed, restart } = usePagedRows<string>(load, (row) => row)
    await expect(restart()).rejects.toThrow(NoAnswer)
    await vi.advanceTimersByTimeAsync(3000)
    expect(failed.value).toBe(true)
    await vi.advanceTimersByTimeAsync(3000)
    expect([failed.value, rows.value]).toEqual([false, ['a', 'b']])
    await vi.advanceTimersByTimeAsync(60_000)
    expect(load).toHaveBeenCalledTimes(3)
    vi.useRealTimers()
  })
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { forgetUses } from '../limits'
import { inTurn } from './queues'

beforeEach(() => {
  vi.useFakeTimers()
  forgetUses()
})
afterEach(() => void vi.useRealTimers())

/** Some work that ends when told. */
function createWork() {
  let end = () => {}
  const work = vi.fn(() => new Promise<string>((resolve) => (end = () => resolve('done'))))
  return { work, end: () => end() }
}

it('lets no picture wait for videos, and nobody wait for ever', async () => {
  const videos = Array.from({ length: 3 }, createWork)
  const kept = videos.map(({ work }, user_id) => inTurn('slow', user_id, work))
  const refused = expect(kept[2]).rejects.toThrow('现在上传的人太多，请稍后再试')
  expect(await inTurn('quick', 4, () => Promise.resolve('shown'))).toBe('shown')

  await vi.advanceTimersByTimeAsync(20_000)
  await refused
  for (const { end } of videos) end()
  expect(await Promise.all(kept.slice(0, 2))).toEqual(['done', 'done'])
  expect(await inTurn('slow', 2, () => Promise.resolve('next'))).toBe('next')
  expect(videos[2]!.work).not.toHaveBeenCalled()
})

it('takes the files of a user one after the other, also when one fails', async () => {
  const [first, second] = [createWork(), createWork()]
  const failing = inTurn('quick', 1, async () => {
    await first.work()
    throw new Error('broken')
  })
  const next = inTurn('quick', 1, second.work)
  await vi.advanceTimersByTimeAsync(0)
  expect(second.work).not.toHaveBeenCalled()
  first.end()
  await expect(failing).rejects.toThrow('broken')
  await vi.waitFor(() => expect(second.work).toHaveBeenCalled())
  second.end()
  expect(await next).toBe('done')
})

it('leaves the queue to others once the files of a user have taken long', async () => {
  const take = (user_id: number, seconds: number) => {
    const done = inTurn('quick', user_id, () => new Promise((resolve) => setTimeout(resolve, seconds * 1000)))
    return Promise.allSettled([done, vi.advanceTimersByTimeAsync(seconds * 1000)])
  }
  const long = []
  for (let i = 0; i < 10; i++) long.push((await take(1, 20))[0])
  const refused = long.filter(({ status }) => status === 'rejected')
  expect(refused.length).toBeGreaterThan(2)
  expect(refused[0]).toMatchObject({ reason: { message: expect.stringContaining('操作太频繁') } })
  for (let i = 0; i < 50; i++) expect((await take(2, 0.3))[0].status).toBe('fulfilled')
})

import type { Video } from '#contract/video'
import { toast } from '@/kit/messages'
import { expect, it } from 'vitest'
import { useVideoFeed } from './videoFeed'

const video = (id: number, like_number = 0) => ({ id, like_number }) as Video

it('opens on the wanted video and holds each video once, as the latest answer had it', async () => {
  const batches = [
    { data: [video(1), video(2), video(3)], total: 4, current_number: 2 },
    { data: [video(3, 1), video(4), video(1)], total: 4, current_number: 0 },
  ]
  const feed = useVideoFeed(() => Promise.resolve(batches.shift()))
  await feed.getVideoObj(3)
  expect(feed.currentObj).toEqual(video(3))
  await feed.getVideoObj(3)
  expect(feed.currentObj).toEqual(video(3, 1))
  expect(feed.list.map(({ id }) => id)).toEqual([1, 2, 3, 4])
})

it('tells when the wanted video is gone and others are shown', async () => {
  const feed = useVideoFeed(() => Promise.resolve({ data: [video(1)], total: 1, current_number: 0 }))
  await feed.getVideoObj(3)
  expect(feed.currentObj).toEqual(video(1))
  expect(toast.value?.text).toBe('视频不存在或已被删除')
})

it('drops an answer that a later one has overtaken', async () => {
  const answers: ((likes: number) => void)[] = []
  const feed = useVideoFeed(
    () =>
      new Promise((resolve) =>
        answers.push((likes) => resolve({ data: [video(1, likes)], total: 1, current_number: 0 })),
      ),
  )
  const both = [feed.getVideoObj(1), feed.getVideoObj(1)]
  answers[1]!(2)
  answers[0]!(1)
  await Promise.all(both)
  expect(feed.currentObj).toMatchObject({ like_number: 2 })
})

it('fetches more before the end, until there are no others', async () => {
  const asked: unknown[] = []
  const feed = useVideoFeed((id) => {
    asked.push(id)
    const from = asked.length > 1 ? 20 : 0
    const data = Array.from({ length: 20 }, (_, i) => video(from + i + 1))
    return Promise.resolve({ data, total: 40, current_number: 0 })
  })
  await feed.getVideoObj(1)
  feed.scrollTo(5)
  expect(asked).toEqual([1])
  feed.scrollTo(19)
  await expect.poll(() => feed.list.length).toBe(40)
  feed.scrollTo(39)
  expect(asked).toEqual([1, ''])
})

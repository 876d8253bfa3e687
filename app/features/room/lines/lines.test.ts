import type { CommentFrame, EnterFrame, RoomFrame } from '#contract/roomFrames'
import { createEventHook } from '@vueuse/core'
import { expect, it } from 'vitest'
import { useLines } from './lines'

const comment = (id: number) => ({ code: 'comment', id }) as CommentFrame
const enter = (last_comment: number, ...missed: number[]) =>
  ({ code: 'enterroom', comments: missed.map(comment), last_comment }) as EnterFrame

it('shows each comment once, also those that a phone has missed', () => {
  const { on, trigger } = createEventHook<[frame: RoomFrame]>()
  const { commentList, lastComment } = useLines(7, on)
  const hear = (...frames: RoomFrame[]) => frames.forEach((frame) => void trigger(frame))
  const ids = () => commentList.value.map((line) => line.id)

  hear(enter(4))
  expect([ids(), lastComment()]).toEqual([[], 4])
  hear(comment(5), enter(7, 5, 6, 7), comment(7), comment(8))
  expect([ids(), lastComment()]).toEqual([[5, 6, 7, 8], 8])
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import CommentBarrage from './CommentBarrage.vue'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

function open(props: Partial<InstanceType<typeof CommentBarrage>['$props']>) {
  const barrage = ref<InstanceType<typeof CommentBarrage>>()
  const place = document.createElement('div')
  createApp(() => h(CommentBarrage, { ref: barrage, texts: ['一', '二', '三'], ...props })).mount(place)
  const shown = () => [...place.querySelectorAll('p')].map(({ textContent }) => textContent)
  const wait = async (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds)
    await nextTick()
    return shown()
  }
  return { add: (text: string) => barrage.value!.add(text), shown, wait }
}

test('texts follow one another across the page, and a new one comes at once', async () => {
  const { add, shown, wait } = open({})
  expect(shown()).toEqual([])
  expect(await wait(4000)).toEqual(['二', '三', '一', '二'])
  add('四')
  expect(await wait(2000)).toEqual(['二', '三', '一', '二', '四', '三', '四'])
  expect(await wait(20_000)).toHaveLength(10)
})

test('upright they move up, and a new one comes in below', async () => {
  const { add, shown, wait } = open({ type: 'portrait', length: 2, speed: 500 })
  expect(shown()).toEqual(['一', '二'])
  await wait(500)
  // What leaves is gone with the next frame.
  expect(await wait(50)).toEqual(['二', '三'])
  add('四')
  await wait(0)
  expect(await wait(50)).toEqual(['三', '四'])
})

test('without a loop it ends after the last text', async () => {
  const { wait } = open({ loop: false })
  expect(await wait(9000)).toEqual(['二', '三', '一'])
})

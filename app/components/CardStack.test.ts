import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef } from 'vue'
import CardStack from './CardStack.vue'

const picture = (name: string) => ({ image: `${name}.jpg` })
const cards = shallowRef([picture('a')])
const onChange = vi.fn()
let stack: ReturnType<typeof createApp>
let push: (type: 'love' | 'dislike') => void

beforeEach(() => {
  vi.useFakeTimers()
  Object.assign(window, { innerWidth: 375 })
  cards.value = ['a', 'b', 'c'].map(picture)
  const buttons = (offered: { push: typeof push }) => void (push = offered.push)
  stack = createApp(() => h(CardStack, { list: cards.value, onOnChange: onChange }, { buttons }))
  stack.mount(document.body)
  document.querySelector<HTMLElement>('.pile')!.setPointerCapture = () => {}
})

afterEach(() => {
  stack.unmount()
  onChange.mockClear()
  vi.useRealTimers()
})

const top = () => document.querySelector('article:not([inert]) img')?.getAttribute('src')

async function finger(type: string, clientX: number, clientY = 0) {
  const event = new PointerEvent(type, { clientX, clientY, pointerId: 1 })
  document.querySelector('.pile')!.dispatchEvent(event)
  await nextTick()
}

async function drag(...way: [number, number?][]) {
  await finger('pointerdown', 0)
  for (const place of way) await finger('pointermove', ...place)
  await finger('pointerup', ...way.at(-1)!)
  vi.advanceTimersByTime(300)
  await nextTick()
}

test.each([
  ['a little', [[112]], undefined],
  ['far down', [[20, 600]], undefined],
  ['to the right', [[113]], 'love'],
  ['first right, then left', [[90], [-113]], 'dislike'],
] as [string, [number, number?][], string | undefined][])('a card dragged %s', async (_, way, type) => {
  await drag(...way)
  expect(onChange.mock.calls.map(([left]) => left.type)).toEqual(type ? [type] : [])
  expect(top()).toBe(type ? 'b.jpg' : 'a.jpg')
})

test('a finger cannot throw the last card, but a button can, once', async () => {
  cards.value = [picture('a')]
  await nextTick()
  await drag([300])
  expect(top()).toBe('a.jpg')
  push('love')
  push('love')
  vi.advanceTimersByTime(600)
  await nextTick()
  expect(top()).toBeUndefined()
  expect(onChange).toHaveBeenCalledTimes(1)
})

test('new cards come to the top, but never below a finger', async () => {
  await drag([200])
  await finger('pointerdown', 0)
  cards.value = [picture('new'), ...cards.value]
  await nextTick()
  expect(top()).toBe('b.jpg')
  await finger('pointerup', 0)
  expect(top()).toBe('new.jpg')
  await drag([200])
  expect(top()).toBe('b.jpg')
})

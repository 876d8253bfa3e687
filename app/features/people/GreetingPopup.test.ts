import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { $http } from '@/common/http'
import GreetingPopup from './GreetingPopup.vue'

vi.mock('@/common/closeOnBackKey', () => ({ closeOnBackKey: vi.fn() }))
vi.mock('@/common/http', async (original) => ({ ...(await original<object>()), $http: vi.fn() }))

const popup = ref<InstanceType<typeof GreetingPopup>>()
beforeEach(() => {
  const app = createApp(() => h(GreetingPopup, { ref: popup }))
  app.mount(document.body)
  return () => app.unmount()
})

const giftsAnswer = (...gifts: object[]) => ({ code: 1, msg: '', data: { data: gifts } }) as never
const person = (name: string, waste_id = 1) => ({ waste_id, nickname: name, avatar: `${name}.jpg` })

test('a late answer does not change whom the gift is for', async () => {
  const answers: (() => void)[] = []
  vi.mocked($http).mockImplementation(
    () => new Promise((resolve) => answers.push(() => resolve(giftsAnswer()))),
  )
  const opened = [popup.value!.open(person('first')), popup.value!.open(person('second'))]
  for (const answer of answers.reverse()) answer()
  await Promise.all(opened)
  await vi.waitFor(() => expect(document.querySelector('.face')?.outerHTML).toContain('second.jpg'))
})

test('the gift chosen for one person is not kept for the next', async () => {
  const gift = { price: 1, buy_number: 1 }
  vi.mocked($http).mockResolvedValue(
    giftsAnswer({ gift_id: 'rose', ...gift }, { gift_id: 'castle', ...gift }),
  )
  const gifts = () => [...document.querySelectorAll('li')].map(({ className }) => className)
  await popup.value!.open(person('first'))
  await nextTick()
  document.querySelectorAll('li')[1]!.click()
  await popup.value!.open(person('first'))
  await nextTick()
  expect(gifts()).toEqual(['', 'current'])
  await popup.value!.open(person('second', 2))
  await nextTick()
  expect(gifts()).toEqual(['current', ''])
})

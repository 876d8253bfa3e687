import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { ServerFailure } from '@/common/failures'
import { $http, direct } from '@/common/http'
import { openChatWith } from '@/common/openChat'
import GreetingPopup from './GreetingPopup.vue'

vi.mock('@/common/closeOnBackKey', () => ({ closeOnBackKey: vi.fn() }))
vi.mock('@/common/http', async (original) => ({
  ...(await original<object>()),
  $http: vi.fn(),
  direct: vi.fn(),
}))
vi.mock('@/common/openChat', () => ({ openChatWith: vi.fn() }))

const popup = ref<InstanceType<typeof GreetingPopup>>()
beforeEach(() => {
  const app = createApp(() => h(GreetingPopup, { ref: popup }))
  app.mount(document.body)
  return () => app.unmount()
})

/** Answers the list of gifts when it is ready, and at once which conversation there is. */
function answer(gifts: () => object[] | Promise<object[]>, session_code = 0) {
  vi.mocked($http).mockImplementation(
    async () => ({ code: 1, msg: '', data: { data: await gifts() } }) as never,
  )
  vi.mocked(direct).mockResolvedValue({ code: 1, msg: '', data: session_code } as never)
}
const person = (name: string, waste_id = 1) => ({ waste_id, nickname: name, avatar: `${name}.jpg` })

test('a late answer does not change whom the gift is for', async () => {
  const answers: (() => void)[] = []
  answer(() => new Promise((resolve) => answers.push(() => resolve([]))))
  const opened = [popup.value!.open(person('first')), popup.value!.open(person('second'))]
  for (const arrive of answers.reverse()) arrive()
  await Promise.all(opened)
  await vi.waitFor(() => expect(document.querySelector('.face')?.outerHTML).toContain('second.jpg'))
})

test('the gift chosen for one person is not kept for the next', async () => {
  const gift = { price: 1, buy_number: 1 }
  answer(() => [
    { gift_id: 'rose', ...gift },
    { gift_id: 'castle', ...gift },
  ])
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

test('sells its gifts also where the server can’t tell whether there is a chat', async () => {
  answer(() => [])
  vi.mocked(direct).mockRejectedValue(new ServerFailure(404, ''))
  await popup.value!.open(person('first'))
  await vi.waitFor(() => expect(document.querySelector('.face')).not.toBeNull())
})

test('sells nothing to somebody who has a chat with this person already', async () => {
  answer(() => [], 7)
  await popup.value!.open(person('first'))
  expect(openChatWith).toHaveBeenCalledWith(person('first'), 7)
  expect(document.querySelector('.face')).toBeNull()
})

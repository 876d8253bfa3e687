import { expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { $http } from '@/common/http'
import GreetingPopup from './GreetingPopup.vue'

vi.mock('@/common/closeOnBackKey', () => ({ closeOnBackKey: vi.fn() }))
vi.mock('@/common/http', async (original) => ({ ...(await original<object>()), $http: vi.fn() }))

test('a late answer does not change whom the gift is for', async () => {
  const answers: (() => void)[] = []
  const gifts = { code: 1, msg: '', data: { data: [] } }
  vi.mocked($http).mockImplementation(
    () => new Promise((resolve) => answers.push(() => resolve(gifts as never))),
  )
  const popup = ref<InstanceType<typeof GreetingPopup>>()
  createApp(() => h(GreetingPopup, { ref: popup })).mount(document.body)

  const person = (name: string) => ({ waste_id: 1, nickname: name, avatar: `${name}.jpg` })
  const opened = [popup.value!.open(person('first')), popup.value!.open(person('second'))]
  for (const answer of answers.reverse()) answer()
  await Promise.all(opened)
  await vi.waitFor(() => expect(document.querySelector('.face')?.outerHTML).toContain('second.jpg'))
})

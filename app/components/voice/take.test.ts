import { device } from '@/kit/device'
import { question, toast } from '@/kit/messages'
import { record } from '@/kit/recorder'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { runningTime, useTakes } from './take'

vi.mock('@/kit/recorder', () => ({ record: vi.fn(async () => new Blob()) }))

const takes = () => effectScope().run(() => useTakes(15))!
const answer = async (choice: number) => {
  await vi.waitUntil(() => question.value)
  question.value!.answer(choice)
}
const YES = { explanation: 1, system: 0 }

beforeEach(() => {
  device.system = 'android'
  device.permissions = []
  vi.mocked(record).mockClear()
})

test('a finger that has left for the explanation records with the next press only', async () => {
  const { start, stop } = takes()
  const first = start()
  stop()
  await answer(YES.explanation)
  await answer(YES.system)
  await first
  expect(record).not.toHaveBeenCalled()

  expect(await start()).toEqual({ file: new Blob(), num: 0 })
})

test('without permission nothing is recorded, and the user learns where to grant it', async () => {
  const { start } = takes()
  const declined = start()
  await answer(0)
  expect(await declined).toBeUndefined()
  expect(toast.value).toBeUndefined()

  const refused = start()
  await answer(YES.explanation)
  await answer(1)
  expect(await refused).toBeUndefined()
  expect(toast.value?.text).toBe('录音权限暂未开启，请在应用设置中手动打开')
  expect(record).not.toHaveBeenCalled()
})

test('writes the running time', () => {
  expect([0, 9, 65].map(runningTime)).toEqual(['00.00', '00.09', '01.05'])
})

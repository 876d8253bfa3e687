import { question } from '@/kit/messages'
import { goBack } from '@/kit/pages'
import { expect, test, vi } from 'vitest'
import { model } from './toast'

vi.mock('@/kit/pages', () => ({ goBack: vi.fn(), topPage: () => ({ id: 1 }) }))

test('closes the page only once the user has read why, and only if asked to', async () => {
  const told = [model('名额已满'), model('活动已结束', 1)]
  question.value!.answer(0)
  await told[0]
  expect(goBack).not.toHaveBeenCalled()
  question.value!.answer(0)
  await told[1]
  expect(goBack).toHaveBeenCalledOnce()
})

import { expect, test, vi } from 'vitest'
import { $http } from './http'
import { useSmsCode } from './smsCode'

vi.mock('./http', () => ({ $http: vi.fn() }))

const answer = (code: number) => Promise.resolve({ code, msg: '', data: null })

test.each([
  ['sent', false, 60, () => answer(1)],
  ['refused', false, 0, () => answer(0)],
  ['refused', true, 60, () => answer(0)],
  ['lost on its way', true, 0, () => Promise.reject(new Error('offline'))],
])('after a code that was %s (%s) the next one waits %i seconds', async (_, evenRefused, rest, reply) => {
  vi.mocked($http).mockImplementation(reply as never)
  const { left, send } = useSmsCode(60, evenRefused)
  await Promise.allSettled([send({ mobile: '13912345678', event: 'rlogin' })])
  expect(left.value).toBe(rest)
})

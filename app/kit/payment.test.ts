import { expect, test, vi } from 'vitest'
import { question } from './messages'
import { requestPayment } from './payment'

test('a payment whose answer was lost is asked for again', async () => {
  vi.useFakeTimers()
  const sent: string[] = []
  vi.stubGlobal('fetch', (url: string) => {
    sent.push(url.split('/').at(-1)!)
    if (sent.length === 2) return Promise.reject(new TypeError('Failed to fetch'))
    return Promise.resolve(Response.json({ code: 1, msg: '', data: { title: '星币', money: 15 } }))
  })

  const paid = requestPayment({ provider: 'alipay', orderInfo: 'signed' })
  await vi.waitFor(() => expect(question.value?.title).toBe('￥15.00'))
  question.value!.answer(0)
  await vi.runAllTimersAsync()
  expect(await paid).toBe(true)
  expect(sent).toEqual(['look', 'pay', 'pay'])
  vi.useRealTimers()
})

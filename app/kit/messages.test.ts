import { expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { ask, question } from './messages'
import PhoneMessages from './PhoneMessages.vue'

test('a double tap answers one question, not the next one too', async () => {
  const phone = document.body.appendChild(document.createElement('div'))
  createApp(PhoneMessages).mount(phone)
  const update = ask({ content: '升级吗?' })
  void ask({ content: '注销吗?' })
  await nextTick()

  const confirm = phone.querySelector<HTMLElement>('button:last-child')!
  confirm.click()
  await nextTick()
  confirm.click()
  expect(await update).toBe(true)
  expect(question.value?.content).toBe('注销吗?')
})

import { letters } from './chats'
import { expect, loseAnswer, openPage, press, test, toasts } from './phones'

test('a paper note is thrown once to five people, and so is a GIF', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await press(phone, '首页', '小纸条 随机开聊')
  const left = phone.getByText('今日剩余')
  await expect(left).toHaveText('今日剩余5次')

  const send = phone.getByRole('button', { name: '发送小纸条' })
  const greeting = (await phone.getByRole('paragraph').first().textContent())!.trim()
  await loseAnswer(phone, 'letter/sendpaper')
  await send.click()
  await expect(toasts(phone)).toHaveCount(1)
  await send.click()
  await press(phone, '不用了')
  await expect(left).toHaveText('今日剩余4次')

  await openPage(phone, '/pages/chat/chat')
  const notes = phone.getByText('[小纸条]')
  await expect(notes).toHaveCount(5)
  await notes.first().click()
  // It may be somebody whom he knows.
  await expect(letters(phone).last()).toHaveText(greeting)
  await phone.page().goBack()
  await expect(notes).toHaveCount(5)
  await phone.page().goBack()

  await press(phone, '表情包')
  await phone.getByRole('button', { name: '早上好' }).click()
  await send.click()
  await expect(left).toHaveText('今日剩余3次')
})

import { letters } from './chats'
import { expect, fetchAnswer, openPage, press, test } from './phones'

test('somebody is found by their age in whole years, heard, and greeted with a gift', async ({
  openPhone,
  server,
}) => {
  const { earn } = await server.signIn('linxiaoxi')
  await earn(50)
  const phone = await openPhone('A', 'linxiaoxi')
  // 一帆 is 30 and a half, by the clocks of phone and server.
  const day = new Date('2024-11-28T12:00:00+08:00')
  await phone.page().route('**/api/**', async (route) => {
    const response = await fetchAnswer(route)
    await route.fulfill({ response, headers: { ...response.headers(), date: day.toUTCString() } })
  })
  await phone.page().clock.setFixedTime(day)
  const refusal = { code: 0, msg: '稍后再试', data: null }
  await phone
    .page()
    .route('**/ucenter/delistinglist*', (route) => route.fulfill({ json: refusal }), { times: 1 })
  await openPage(phone, '/pages/service/delistinglist')
  const again = phone.getByRole('button', { name: '重试' })
  await expect(again).toBeInViewport()
  await again.click()
  const engineer = phone.getByRole('button', { name: '一帆' })
  await expect(engineer).toBeVisible()

  // Also whoever has looked at all pictures sees who is found.
  await phone.getByRole('button', { name: '查看图片' }).last().scrollIntoViewIfNeeded()
  await press(phone, '搜索', '31~35', '开始搜索')
  await expect(phone.getByRole('button', { name: '木子' })).toBeInViewport()
  await expect(engineer).toBeHidden()
  await press(phone, '26~30', '开始搜索')
  await expect(engineer).toBeVisible()
  await phone.page().goBack()

  await engineer.hover()
  await phone.page().mouse.down()
  const card = phone.getByRole('dialog')
  await expect(card).toContainText('年龄:30')
  await phone.page().mouse.up()
  await press(card, '播放声音介绍')
  await expect(card.getByRole('button', { name: '停止声音介绍' })).toBeVisible()
  await press(card, '聊Ta')

  await expect(phone.getByText('选个礼物送给Ta~')).toBeVisible()
  await phone.getByAltText('奶茶').click()
  await press(phone, '聊Ta')
  await expect(letters(phone)).toContainText('奶茶')
})

import { expect, openPage, press, test, toasts } from './phones'

test('finds voice rooms by category, by name and by number, and enters one', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await phone.getByText('语音', { exact: true }).click()
  await press(phone, '深夜聊天')
  await expect(phone.getByText('睡不着的人来集合')).toBeVisible()
  await expect(phone.getByText('糖糖点唱台')).toHaveCount(0)
  await expect(async () => {
    await phone.page().mouse.wheel(0, 3000)
    await expect(phone.getByText('没有更多数据~')).toBeInViewport({ timeout: 200 })
  }).toPass()
  await expect(phone.getByRole('listitem')).toHaveCount(23)

  await press(phone, '搜索语音室', '搜索')
  await expect(toasts(phone)).toContainText(['请输入搜索关键字!'])
  await phone.getByLabel('语音室ID').fill('10011')
  await phone.getByLabel('语音室ID').press('Enter')
  await expect(phone.getByRole('listitem')).toHaveCount(1)
  await phone.getByText('猫奴夜话').click()
  await expect(phone.getByText('ID:10011')).toBeVisible()
  await expect(phone.getByText('猫奴夜话')).toBeVisible()

  await phone.page().goBack()
  await press(phone, '搜索语音室', '重置')
  await expect(phone.getByRole('listitem')).toHaveCount(20)
})

test('lists the rooms that a user runs, and opens each as what it is', async ({ openPhone }) => {
  const phone = await openPhone('A', 'tangtang')
  await openPage(phone, '/pages/room/myroom')
  for (const [title, place, own] of [
    ['一个人吃夜宵', '左侧列表第1个被点击', '下麦'],
    ['糖糖点唱台', '右侧列表第1个被点击', '我要点歌'],
    ['糖糖唱给你听', '左侧列表第3个被点击', '开麦'],
  ] as const) {
    await phone.getByText(title).click()
    await expect(toasts(phone)).toContainText([place])
    await expect(phone.getByRole('button', { name: own, exact: true })).toBeVisible()
    await phone.page().goBack()
  }
})

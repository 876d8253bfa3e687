import { expect, openPage, test } from './phones'

test('a double tap on the back arrow closes one page', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/set/set')
  await openPage(phone, '/pages/set/rule?code=policy')
  await phone.getByRole('button', { name: '返回' }).dblclick({ delay: 80 })
  await expect(phone.getByText('退出登录')).toBeVisible()
  await expect(phone.page().locator('[data-page="pages/set/set"]')).toBeVisible()
})

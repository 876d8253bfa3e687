import { chooseFiles, expect, openPage, permissions, press, setDevice, test, toasts } from './phones'

test('a suggestion reaches the operator and stays in its form', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'azhou')
  await setDevice(phone, { permissions })
  await openPage(phone, '/pages/service/feedback')
  await press(phone, '建议反馈')
  await phone.getByLabel('建议标题').fill('夜间模式')
  // Goes on to the next field, if anything.
  await phone.getByLabel('建议标题').press('Enter')
  await phone.getByLabel('建议分级').selectOption('高')
  for (const place of [1, 2]) {
    await chooseFiles(phone.getByRole('button', { name: '添加图片' }), 'server/assets/pictures/my-cat.jpg')
    await expect(phone.getByRole('button', { name: '删除图片' })).toHaveCount(place)
  }
  await phone.getByLabel('建议描述').fill('晚上太亮了')
  await press(phone, '提交建议')
  await expect(toasts(phone)).toContainText(['感谢你的建议'])
  const [suggestion] = await server.desk('decisions', {})
  expect(suggestion!.lines).toEqual(['标题：夜间模式', '分级：高', '描述：晚上太亮了'])
  expect(suggestion!.pictures).toHaveLength(2)

  await press(phone, '建议反馈')
  await expect(phone.getByLabel('建议标题')).toHaveValue('夜间模式')
  await expect(phone.getByLabel('建议描述')).toHaveValue('晚上太亮了')
})

test('the brochure asks through the app', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/service/hehuoren')
  const brochure = phone.frameLocator('iframe')
  await expect(brochure.getByText('阿舟在路上', { exact: true })).toBeVisible()
  const join = brochure.getByRole('button', { name: '我想成为城市合伙人' })
  for (const answer of ['取消', '确定']) {
    await expect(brochure.getByText('完成实名认证。')).toBeHidden()
    await join.click()
    await press(phone, answer)
  }
  await expect(brochure.getByText('完成实名认证。')).toBeVisible()

  await press(phone, '推荐分享')
  await expect(phone.getByText('阿舟在路上-宣传册码')).toBeVisible()
  await press(phone, '保存宣传册码')
  await expect(toasts(phone)).toContainText(['保存图片到相册成功!'])
})

test('a document opens once there is a network', async ({ phone }) => {
  const document = phone.frameLocator('iframe')
  await phone.getByText('用户协议').click()
  await expect(document.getByRole('heading', { name: '用户协议' })).toBeVisible()
  await phone.page().goBack()

  const context = phone.page().context()
  await context.setOffline(true)
  await phone.getByText('隐私政策').click()
  await expect(phone.getByText('没有网络，连接后会自动打开')).toBeVisible()
  await context.setOffline(false)
  await expect(document.getByRole('heading', { name: '隐私政策' })).toBeVisible()
})

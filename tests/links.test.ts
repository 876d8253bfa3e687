import { expect, press, test } from './phones'

test('a shared link opens what was shared, once somebody is signed in', async ({ openPhone, server }) => {
  const phone = await openPhone('A')
  const page = phone.page()
  const follow = async (address: string) => {
    await page.goto(server.address + address)
    await page.getByRole('link', { name: '打开 Wenlo交友' }).click()
  }
  await follow('/article.html?article_id=3&uid=100001&classify=0')
  await phone.getByRole('checkbox').click()
  // Whoever reads an SMS on the phone may find the app started anew.
  await page.reload()
  await phone.getByRole('checkbox').click()
  await press(phone, '检测 登录')
  await phone.getByPlaceholder('请输入用户名').fill('azhou')
  await phone.getByPlaceholder(/^8-18位/).fill('wenlo2026')
  await press(phone, '登录')
  await expect(phone.getByText('沙漠里没有信号')).toBeVisible()
  await page.goBack()
  await expect(phone.getByText('可能感兴趣的人')).toBeVisible()

  const { call } = await server.signIn('kaikai')
  const { data } = await call('letter/index', { page: 1, pagesize: 50 })
  const group = data.find(({ crowdinfo }) => crowdinfo?.crowd_name === '今晚开黑吗')!
  await follow(`/api/letter/qrcode?session_code=${group.session_code}&scence=crowd`)
  await expect(phone.getByText('群聊“今晚开黑吗”有7位成员')).toBeVisible()
  await press(phone, '取消')

  await page.reload()
  await expect(phone.getByText('可能感兴趣的人')).toBeVisible()
  await expect(phone.getByRole('dialog')).toBeHidden()

  // In the window of the running app a link changes no more than the address.
  await page.evaluate(() => (location.hash = '/pages/square/detail?id=3'))
  await expect(phone.getByText('沙漠里没有信号')).toBeVisible()
  await page.goBack()
  await expect(phone.getByText('可能感兴趣的人')).toBeVisible()
})

test('on a tablet a link opens, but not again with its window', async ({ context, openPhone, server }) => {
  await openPhone('A', 'azhou')
  const tablet = await context.newPage()
  await tablet.setViewportSize({ width: 820, height: 1180 })
  await tablet.goto(`${server.address}/#/pages/square/detail?id=3`)
  await expect(tablet.frameLocator('iframe').getByText('沙漠里没有信号')).toBeVisible()
  await expect(tablet).toHaveURL(`${server.address}/`)
})

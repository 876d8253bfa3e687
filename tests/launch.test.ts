import { textTo } from './chats'
import { expect, openPage, setDevice, test, toasts, type Phone } from './phones'

const dialog = (phone: Phone) => phone.getByRole('dialog')

async function signInByCarrier(phone: Phone, mobile: string) {
  await setDevice(phone, { mobile })
  await phone.getByText('我已阅读并同意').click()
  await phone.getByRole('button', { name: '本机号码登录' }).click()
  const carrier = phone.getByRole('region', { name: '运营商一键登录' })
  await carrier.getByRole('checkbox').check()
  await carrier.getByRole('button', { name: '本机号码一键登录' }).click()
}

test('an Android phone is asked to allow notices, and then brought up to date', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { notifications: false })
  await server.desk('version', { version: '1.4.10' })
  await phone.page().reload()

  await expect(dialog(phone)).toContainText('通知权限开启提醒')
  await expect(dialog(phone).getByRole('button')).toHaveText(['去设置'])
  await dialog(phone).getByRole('button').click()
  await dialog(phone).getByRole('button', { name: '开启通知' }).click()

  await expect(dialog(phone)).toContainText('检测到新版本，点击确定进行升级!')
  await dialog(phone).getByRole('button', { name: '确定' }).click()
  await expect(dialog(phone)).toContainText('升级完成，请点击确定对App进行重启！')
  const restarted = phone.page().waitForEvent('load')
  await dialog(phone).getByRole('button', { name: '确定' }).click()
  await restarted

  await expect(phone.getByText('林小溪')).toBeVisible()
  await openPage(phone, '/pages/set/set')
  await expect(phone.getByText('当前版本V1.4.10')).toBeVisible()
})

test('an iPhone is not offered an update', async ({ phone, server }) => {
  await setDevice(phone, { system: 'ios' })
  await server.desk('version', { version: '1.5' })
  await phone.page().localStorage.removeItem('wenlo/A/app/wenloversion')
  await phone.page().reload()
  await expect.poll(() => phone.page().localStorage.getItem('wenlo/A/app/wenloversion')).toBe('"1.4.7"')
  await expect(dialog(phone)).toBeHidden()
})

test('a letter is announced on the phone of its receiver only, and a tap opens the chat', async ({
  openPhone,
  server,
}) => {
  const [other, receiver] = [await openPhone('A'), await openPhone('B')]
  await signInByCarrier(other, '13700000003')
  await signInByCarrier(receiver, '13700000002')
  await expect(other.getByText('棉花团子')).toBeVisible()
  await expect(receiver.getByText('阿舟在路上')).toBeVisible()

  const { call } = await server.signIn('linxiaoxi')
  const memo = '周末去爬山吗？'
  await call('letter/chatadd', textTo(100_002, memo))
  const notice = receiver.getByRole('button', { name: memo })
  await expect(notice).toContainText('林小溪')
  await expect(other.getByText(memo)).toBeHidden()

  await notice.click()
  await expect(notice).toBeHidden()
  await expect(receiver.getByText(memo)).toBeVisible()

  // A picture that fills the screen gives way to the next one.
  const value = `${server.address}/assets/play/gifs/hello.webp`
  await call('letter/chatadd', {
    ...textTo(100_002, ''),
    pic: { type: 'img', value, toppic: value, original: value },
  })
  await receiver.getByRole('button', { name: '查看图片' }).click()
  const picture = receiver.page().getByRole('dialog', { name: '图片' })
  await expect(picture).toBeVisible()
  const third = await server.signIn('nannan')
  await third.call('letter/chatadd', textTo(100_002, '晚上开播'))
  await receiver.getByRole('button', { name: '晚上开播' }).click()
  await expect(receiver.getByText('晚上开播')).toBeVisible()
  await expect(picture).toBeHidden()
  await receiver.page().goBack()
  await expect(receiver.getByText(memo)).toBeVisible()
})

test('a phone announces no letters of its former user, though the server learns late that it has changed hands', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'azhou')
  const { call } = await server.signIn('linxiaoxi')
  await call('letter/chatadd', textTo(100_002, '在吗？'))
  await expect(phone.getByText('在吗？')).toBeVisible()
  await openPage(phone, '/pages/set/set')
  await phone.getByRole('button', { name: '退出登录' }).click()
  await dialog(phone).getByRole('button', { name: '确定' }).click()

  const savecid = '**/api/user/savecid'
  await phone.page().route(savecid, (route) => route.abort('internetdisconnected'))
  const missed = phone.page().waitForEvent('requestfailed')
  await signInByCarrier(phone, '13700000003')
  await missed
  await call('letter/chatadd', textTo(100_002, '只告诉你'))
  const learned = phone.page().waitForResponse(savecid)
  await phone.page().unroute(savecid)
  await learned
  await call('letter/chatadd', textTo(100_003, '你好，团子'))

  await phone.page().evaluate(() => history.back())
  await expect(phone.getByText('你好，团子')).toBeVisible()
  await expect(phone.getByText('只告诉你')).toBeHidden()
})

test('the carrier signs in the owner of the SIM, unless another way is wanted', async ({ phone }) => {
  await setDevice(phone, { mobile: '' })
  await phone.getByRole('checkbox').click()
  await phone.getByRole('button', { name: '本机号码登录' }).click()
  await expect(toasts(phone)).toContainText(['请确保手机安装了sim卡并开启移动网络!'])

  await setDevice(phone, { mobile: '13700000001' })
  // A hiccup of the network only delays the carrier's page.
  const page = '**/CarrierLogin*.js'
  await phone.page().route(page, (route) => route.abort('internetdisconnected'), { times: 1 })
  await phone.getByRole('button', { name: '本机号码登录' }).click()
  await phone.getByRole('button', { name: '其他登录方式' }).click()
  // A page of its own, on which nothing is agreed to yet.
  await expect(phone.getByRole('checkbox')).not.toBeChecked()
  await signInByCarrier(phone, '13700000001')
  await expect(phone.getByText('林小溪')).toBeVisible()
})

test('an app whose files are gone after a release offers to start anew', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const page = phone.page()
  const openSettings = () => phone.getByRole('button', { name: '设置', exact: true }).click()
  await page.route('**/build/*', (route) => route.abort('internetdisconnected'))
  await phone.getByRole('button', { name: '用户设置' }).click()
  await openSettings()
  await expect(toasts(phone)).toHaveText(['页面加载失败，请检查网络后重试'])

  await page.route(`${server.address}/`, (route) => route.fulfill({ body: 'a newer page' }))
  await openSettings()
  await expect(phone.getByText('Wenlo交友已更新')).toBeVisible()
  await page.unrouteAll()
  await phone.getByRole('button', { name: '重新打开' }).click()
  await expect(dialog(phone)).toBeHidden()
  await expect(page.locator('[data-page="pages/user/user"]')).toBeVisible()
})

test('a computer shows the app as wide as a phone, and the way to the desk', async ({ browser, server }) => {
  const page = await browser.newPage({ viewport: { width: 1280, height: 720 }, hasTouch: false })
  await page.goto(server.address)
  await expect(page.frameLocator('iframe').getByRole('button', { name: '短信登录' })).toBeVisible()
  await page.getByRole('link', { name: 'Open the desk' }).click()
  await expect(page.getByRole('region', { name: 'Phone B' })).toBeVisible()
  await page.close()
})

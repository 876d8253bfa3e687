import {
  expect,
  holdBack,
  openPage,
  press,
  recordVoice,
  setDevice,
  tapMoving,
  test,
  toasts,
  type Phone,
} from './phones'

/** Opens the form, agrees, asks for a code and types the one that the SMS brings. */
async function signInBySms(phone: Phone, mobile: string, readCode: (mobile: string) => Promise<string>) {
  await phone.getByRole('button', { name: '短信登录' }).click()
  await phone.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await phone.getByPlaceholder('手机号').fill(mobile)
  await phone.getByText('点击获取').click()
  await expect(toasts(phone).last()).toHaveText('验证码已发送')
  await phone.getByPlaceholder('验证码').fill(await readCode(mobile))
  await phone.getByRole('button', { name: '登录', exact: true }).click()
}

const currentTab = (phone: Phone) => phone.locator('[aria-current=page]')

test('a newcomer signs in with the code of an SMS and is still signed in after a reload', async ({
  phone,
  server,
}) => {
  await phone.getByRole('button', { name: '短信登录' }).click()
  await phone.getByPlaceholder('手机号').fill('13912345678')
  await phone.getByText('点击获取').click()
  await expect(toasts(phone)).toHaveText(['请阅读并同意协议和政策!'])
  await phone.getByRole('button', { name: '短信登录' }).click()

  const letThrough = await holdBack(phone, 'user/captchalogin')
  await signInBySms(phone, '13912345678', server.smsCode)
  await expect(phone.getByRole('status')).toHaveText('正在登录···')
  letThrough()
  await expect(currentTab(phone)).toHaveText('我的')

  await phone.page().reload()
  await expect(currentTab(phone)).toHaveText('我的')
})

test('a code that was never asked for keeps nobody waiting', async ({ phone, server }) => {
  await phone
    .page()
    .route('**/api/user/sendcaptcha', (route) => route.abort('internetdisconnected'), { times: 1 })
  await phone.getByRole('button', { name: '短信登录' }).click()
  await phone.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await phone.getByPlaceholder('手机号').fill('13912345678')
  await phone.getByText('点击获取').click()
  await expect(toasts(phone)).toHaveText(['网络连接失败，请检查网络后重试'])
  await phone.getByText('点击获取').click()
  await expect(toasts(phone).last()).toHaveText('验证码已发送')
  await expect(phone.getByText('点击获取')).toBeHidden()
  expect(await server.smsCode('13912345678')).toMatch(/^\d{4}$/)
})

test('a document slides over the login page and leaves it as it was', async ({ phone }) => {
  await phone.getByRole('button', { name: '短信登录' }).click()
  await phone.getByPlaceholder('手机号').fill('13912345678')
  await phone.getByRole('button', { name: '隐私政策' }).click()
  await expect(phone.getByRole('heading', { name: '隐私政策' })).toBeVisible()
  await expect(phone.frameLocator('iframe').getByText('我们收集什么')).toBeVisible()

  await phone.page().goBack()
  await expect(phone.getByPlaceholder('手机号')).toHaveValue('13912345678')
  for (const form of ['检测 登录', '短信登录']) await phone.getByRole('button', { name: form }).click()
  await expect(phone.getByPlaceholder('手机号')).toHaveValue('13912345678')
})

test('the back key works after a link inside a document', async ({ phone }) => {
  await phone.getByRole('button', { name: '隐私政策' }).click()
  const document = phone.frameLocator('iframe')
  await document.getByRole('link', { name: '个人信息收集明细' }).click()
  await expect(document.getByRole('heading', { name: '个人信息收集明细' })).toBeVisible()
  await phone.getByRole('button', { name: '返回' }).click()

  await phone.getByRole('button', { name: '短信登录' }).click()
  await phone.getByRole('button', { name: '用户协议' }).click()
  await expect(phone.getByRole('heading', { name: '用户协议' })).toBeVisible()
  await phone.page().evaluate(() => history.back())
  await expect(phone.getByPlaceholder('手机号')).toBeVisible()
})

test('two phones in one browser stay two users', async ({ openPhone }) => {
  const first = await openPhone('A', 'linxiaoxi')
  const second = await openPhone('B', 'azhou')
  await first.page().reload()
  await second.page().reload()
  await expect(first.getByText('林小溪')).toBeVisible()
  await expect(second.getByText('阿舟在路上')).toBeVisible()
})

test('one phone in two windows signs out and in there together', async ({ context, openPhone, server }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const other = await context.newPage()
  await other.goto(`${server.address}/?phone=A`)
  await expect(other.getByText('林小溪').first()).toBeVisible()
  await openPage(phone, '/pages/set/set')
  await press(phone, '退出登录', '确定')
  await expect(other.getByRole('button', { name: '短信登录' })).toBeVisible()
  await signInBySms(phone, '13912345678', server.smsCode)
  await expect(other.getByText('可能感兴趣的人')).toBeVisible()
})

test('a revoked session leads to the login page, each time anew', async ({ phone, server }) => {
  const mobile = '13912345678'
  const { userinfo } = await server.signIn(mobile)
  const told: string[] = []
  for (let round = 0; round < 2; round++) {
    const letThrough = await holdBack(phone, 'letter/unread')
    await signInBySms(phone, mobile, server.smsCode)
    await expect(currentTab(phone)).toHaveText('我的')
    await server.desk('revoke', { waste_id: userinfo.waste_id })
    letThrough()

    told.push('登陆失效401')
    await expect(toasts(phone)).toContainText(told)
    await expect(phone.getByRole('button', { name: '短信登录' })).toBeVisible()
    expect(await phone.page().localStorage.getItem('wenlo/A/app/userInfo')).toBeNull()
  }
})

test('a sign-in that the server missed or turned away can be repeated', async ({ phone, server }) => {
  await phone.getByRole('button', { name: '检测 登录' }).click()
  await phone.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await phone.getByLabel('用户名').fill('linxiaoxi')
  await phone.getByLabel('密码').fill('wenlo2026')

  await server.stop()
  await phone.getByRole('button', { name: '登录', exact: true }).click()
  await expect(toasts(phone)).toHaveText(['网络连接失败，请检查网络后重试'])
  await expect(phone.getByRole('status')).toBeHidden()

  await server.startAgain()
  await phone.page().route('**/api/user/login', (route) => route.fulfill({ status: 401 }), { times: 1 })
  await phone.getByRole('button', { name: '登录', exact: true }).click()
  await expect(toasts(phone)).toContainText(['登陆失效401'])
  await expect(phone.getByRole('status')).toBeHidden()

  await phone.getByRole('button', { name: '登录', exact: true }).click()
  await expect(phone.getByText('林小溪')).toBeVisible()
  await openPage(phone, '/pages/set/set')
  await expect(phone.getByText(/当前版本V\d/)).toBeVisible()
})

/** Runs in the browser, and takes from it what iOS 15 lacks. */
function growOld() {
  const lacking = new Map<object, string[]>([
    [window, ['BroadcastChannel', 'DecompressionStream', 'OffscreenCanvas', 'structuredClone']],
    [AbortSignal, ['any', 'timeout']],
    [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
    [CanvasRenderingContext2D.prototype, ['roundRect']],
    [HTMLElement.prototype, ['inert']],
    [Object, ['hasOwn']],
    [Path2D.prototype, ['roundRect']],
    [String.prototype, ['at']],
    [URLSearchParams.prototype, ['size']],
  ])
  for (const [holder, names] of lacking) for (const name of names) Reflect.deleteProperty(holder, name)
}

test('with iOS 15 people sign in, record their voice and see gifts', async ({
  context,
  openPhone,
  server,
}) => {
  await context.addInitScript(growOld)
  const phone = await openPhone('A')
  await signInBySms(phone, '13912345678', server.smsCode)
  await expect(currentTab(phone)).toHaveText('我的')

  await setDevice(phone, { system: 'ios', permissions: ['android.permission.RECORD_AUDIO'] })
  await phone.getByRole('button', { name: '录制声音介绍' }).click()
  await recordVoice(phone)
  await expect(phone.getByRole('button', { name: '播放声音介绍' })).toBeVisible()

  const known = await openPhone('B', 'linxiaoxi')
  await tapMoving(known.getByRole('button', { name: /送的/ }).first())
  await expect(known.locator('canvas')).toBeVisible()
  await expect(known.locator('canvas')).toBeHidden()
})

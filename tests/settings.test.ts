import {
  chooseFiles,
  expect,
  fetchAnswer,
  moveFinger,
  openPage,
  press,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'

test('what is hidden stays hidden after a restart, until another phone shows it', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/set/privacy')
  const posts = phone.getByRole('switch', { name: '隐藏我的动态信息' })
  await expect(posts).not.toBeChecked()

  const changedAt = Date.now()
  await posts.click()
  await expect(posts).toBeDisabled()
  await expect(phone.getByRole('switch', { name: '隐藏我的关注信息' })).toBeEnabled()
  await expect(toasts(phone)).toHaveText(['设置成功'])
  await expect(posts).toBeChecked()
  await expect(posts).toBeEnabled()
  expect(Date.now() - changedAt).toBeGreaterThanOrEqual(3000)

  await phone.page().reload()
  await openPage(phone, '/pages/set/privacy')
  await expect(posts).toBeChecked()

  await openPage(phone, '/pages/set/rule?code=policy')
  const { call } = await server.signIn('linxiaoxi')
  await call('zuser/hidetrends', { hide_trends: 0 })
  await phone.page().goBack()
  await expect(posts).not.toBeChecked()
})

test('an identity is checked by an operator', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'azhou')
  const review = '/pages/set/authentication'
  const name = phone.getByPlaceholder('请输入您的真实姓名')
  const number = phone.getByPlaceholder('请输入您的身份证号')
  await openPage(phone, review)

  await phone.getByRole('button', { name: '身份证正面照' }).click()
  await phone.getByRole('button', { name: '确定' }).click()
  for (const [opens, caption] of [
    ['使用时允许', '身份证正面照'],
    ['身份证反面照', '身份证反面照'],
  ]) {
    await chooseFiles(phone.getByRole('button', { name: opens }), 'server/assets/avatar/3.jpg')
    await expect(phone.getByRole('button', { name: `删除${caption}` })).toBeVisible()
  }
  await name.fill('林小溪')
  await number.fill('110101199003071234')

  await phone.getByRole('button', { name: '提交审核' }).click()
  await expect(toasts(phone)).toContainText(['请阅读并同意隐私政策!'])
  await phone.getByRole('checkbox').click()
  // Only goes on to the next field, if anything.
  await name.press('Enter')
  await phone.getByRole('button', { name: '提交审核' }).click()
  await expect(phone.getByRole('button', { name: '等待审核' })).toBeVisible()

  const decide = async (accept: boolean) => {
    const [decision] = await server.desk('decisions', {})
    await server.desk('decisions', { id: decision!.id, accept })
  }
  // The page that is open follows what was decided.
  await decide(false)
  await expect(phone.getByRole('button', { name: '审核不通过,请修改' })).toBeVisible()
  await expect(name).toHaveValue('林小溪')
  await expect(number).toHaveValue('110101199003071234')
  // By now the server gives the photos to nobody but their user.
  const photo = phone.getByRole('button', { name: '身份证正面照', exact: true }).locator('img')
  await expect(photo).toHaveAttribute('src', /^blob:/)

  await phone.getByRole('button', { name: '审核不通过,请修改' }).click()
  await expect(phone.getByRole('button', { name: '等待审核' })).toBeVisible()
  // So does one that was covered meanwhile.
  await openPage(phone, '/pages/set/set')
  await decide(true)
  await expect(phone.getByText('你的实名认证已通过')).toBeVisible()
  await phone.page().goBack()
  await expect(phone.getByRole('button', { name: '认证成功' })).toBeVisible()
})

/** Begins a post, and answers how to look for what the phone keeps of it. */
async function beginPost(phone: Phone) {
  await openPage(phone, '/pages/publish/publish')
  await phone.getByRole('textbox').fill('最后一条')
  const drafts = async () =>
    (await phone.page().localStorage.items()).filter(({ name }) => name.includes('/drafts/'))
  await expect.poll(drafts).toHaveLength(1)
  return drafts
}

test('a closed account is gone on every phone', async ({ openPhone }) => {
  // He has orders to complete, whose buyers get their money back.
  const phone = await openPhone('A', 'dalei')
  const other = await openPhone('B', 'dalei')
  const drafts = await beginPost(phone)
  await openPage(phone, '/pages/set/set')
  await phone.getByRole('button', { name: '注销账号' }).click()
  await expect(phone.getByText(/账户注销后将不能恢复![^]+未到账的订单收入\d+星币/)).toBeVisible()
  await phone.getByRole('button', { name: '注销', exact: true }).click()
  await expect(phone.getByRole('heading', { name: /Wenlo交友/ })).toBeVisible()
  await expect(toasts(phone)).toHaveText(['账号已注销'])
  expect(await drafts()).toEqual([])

  await expect(toasts(other)).toContainText([/登陆失效/])
  await expect(other.getByRole('heading', { name: /Wenlo交友/ })).toBeVisible()
})

test('drafts go with a closed account, also where its session ends before the answer comes', async ({
  openPhone,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const drafts = await beginPost(phone)
  await openPage(phone, '/pages/set/set')
  const loginPage = phone.getByRole('heading', { name: /Wenlo交友/ })
  await phone.page().route('**/api/zuser/logoff*', async (route) => {
    const response = await fetchAnswer(route)
    await loginPage.waitFor()
    await route.fulfill({ response })
  })
  await phone.getByRole('button', { name: '注销账号' }).click()
  await press(phone, '注销')
  await expect(toasts(phone)).toContainText(['账号已注销'])
  await expect.poll(drafts).toEqual([])
})

test('signing out ends the session for good, also without a network at that moment', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const token = await phone
    .page()
    .evaluate(() => (JSON.parse(localStorage.getItem('wenlo/A/app/userInfo')!) as { token: string }).token)
  const review = async () => (await fetch(`${server.address}/api/user/review`, { headers: { token } })).status
  await openPage(phone, '/pages/set/set')
  await setDevice(phone, { network: false })
  await phone.getByRole('button', { name: '退出登录' }).click()
  await phone.getByRole('button', { name: '确定' }).click()
  const signIn = phone.getByRole('button', { name: '短信登录' })
  await expect(signIn).toBeVisible()
  expect(await review()).toBe(200)

  // The app is closed meanwhile, and nobody is signed in when it opens again.
  await phone.page().reload()
  await expect(signIn).toBeVisible()
  await setDevice(phone, { network: true })
  await expect.poll(review).toBe(401)
})

/** Moves a finger in from the left edge, once the page that shows `part` stands still. */
async function swipeBack(phone: Phone, part: Phone) {
  await part.hover()
  await moveFinger(phone, { x: 5, y: 400 }, { x: 220, y: 400 })
}

test('a swipe on an iPhone closes what lies on top, and nothing once the user has signed out', async ({
  openPhone,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { system: 'ios' })
  await openPage(phone, '/pages/set/set')
  await openPage(phone, '/pages/userinfo/gamecards')
  const create = phone.getByRole('button', { name: '创建卡片' })
  await create.click()
  const drawer = phone.getByText('没有想要的游戏品类，告诉我们')
  await swipeBack(phone, drawer)
  await expect(drawer).toBeHidden()
  await swipeBack(phone, create)
  await phone.getByRole('button', { name: '退出登录' }).click()
  await phone.getByRole('button', { name: '确定' }).click()

  const signIn = phone.getByRole('button', { name: '短信登录' })
  await swipeBack(phone, signIn)
  await signIn.click()
  await expect(phone.getByPlaceholder('手机号')).toBeVisible()
})

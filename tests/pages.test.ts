import { expect, openPage, press, test, toasts } from './phones'

test('a double tap on the back arrow closes one page', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/set/set')
  await openPage(phone, '/pages/set/rule?code=policy')
  await phone.getByRole('button', { name: '返回' }).dblclick({ delay: 80 })
  await expect(phone.getByText('退出登录')).toBeVisible()
  await expect(phone.page().locator('[data-page="pages/set/set"]')).toBeVisible()
})

test('a page that the network kept away opens once it is back', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const page = phone.page()
  const openSettings = () => phone.getByRole('button', { name: '设置', exact: true }).click()
  const failure = '页面加载失败，请检查网络后重试'
  await phone.getByRole('button', { name: '用户设置' }).click()

  await page.context().setOffline(true)
  await openSettings()
  await expect(toasts(phone)).toHaveText([failure])
  await expect(page.getByRole('alert')).toBeHidden()

  await page.context().setOffline(false)
  // One of its files is lost on the way.
  await page.route('**/build/*.css', (route) => route.abort('internetdisconnected'), { times: 1 })
  await openSettings()
  await expect(toasts(phone)).toHaveText([failure, failure])

  await openSettings()
  await expect(phone.getByText('退出登录')).toBeVisible()
})

test('a page that a failing server has left empty offers to try again', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  // The browser tells of it, too.
  phone.page().removeAllListeners('console')
  await phone.page().route('**/revenuedetails*', (route) => route.fulfill({ status: 500 }), { times: 1 })
  await openPage(phone, '/pages/user/wallet-detail?code=account_money')
  await press(phone, '确定')
  const offer = phone.getByRole('button', { name: '加载失败，点击重试' })
  await expect(offer).toBeVisible()
  await openPage(phone, '/pages/set/rule?code=policy')
  await expect(offer).toBeHidden()
  await phone.page().goBack()
  await offer.click()
  await expect(phone.getByText('余额:').first()).toBeVisible()
  await expect(offer).toBeHidden()
})

test('a picture that lies on another server comes back with the network', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const page = phone.page()
  let isAway = true
  await page.route('https://pictures.example/**', (route) =>
    isAway
      ? route.abort('internetdisconnected')
      : route.fulfill({ path: 'server/assets/pictures/my-cat.jpg', contentType: 'image/jpeg' }),
  )
  const tried = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'fetch')
  await page.evaluate(() => {
    const picture = document.createElement('img')
    picture.alt = 'a cat'
    picture.src = 'https://pictures.example/cat.jpg'
    document.body.append(picture)
  })
  await tried
  isAway = false
  await expect(page.getByAltText('a cat')).toHaveAttribute('src', 'https://pictures.example/cat.jpg')
})

test('pictures that the network kept away come back with it', async ({ context, openPhone }) => {
  const avatars = '**/avatar/*'
  // From the start: the browser keeps what the first page has shown.
  await context.route(avatars, (route) => route.abort('internetdisconnected'))
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/user/viewuser?uid=100002')
  const shown = phone.locator('img[src*="avatar/"]')
  await expect(phone.getByText('阿舟在路上')).toBeVisible()
  await expect(shown).toHaveCount(0)
  await context.unroute(avatars)
  await expect(shown.first()).toBeVisible()
})

test('pages far below keep where they were scrolled to and what was typed', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const scrolled = phone.locator('.window-content')
  // Its content is still coming.
  await expect
    .poll(() => scrolled.evaluate((area) => (area.scrollTo({ top: 200 }), area.scrollTop)))
    .toBe(200)
  await openPage(phone, '/pages/user/search')
  const field = phone.getByRole('textbox').first()
  await field.fill('晚霞')

  const page = phone.page()
  for (let count = 0; count < 12; count++) await openPage(phone, '/pages/set/set')
  await expect(page.locator('[data-page]').first()).toHaveCSS('display', 'none')
  for (let left = 13; left > 1; left--) {
    await page.goBack()
    await expect(page.locator('[data-page]:not([class*="-leave-active"])')).toHaveCount(left)
  }
  await expect(field).toHaveValue('晚霞')
  await page.goBack()
  await expect(phone.getByText('林小溪').first()).toBeVisible()
  expect(await scrolled.evaluate((area) => area.scrollTop)).toBe(200)
})

test('tabs far below are as they were left', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const page = phone.page()
  const tabs = phone.locator('nav.bar')
  const scrolled = phone.locator('.window-content')
  const topics = phone.getByRole('button', { name: '话题', exact: true })
  const chips = phone.locator('.moods .row')

  await tabs.getByRole('button', { name: '首页' }).click()
  await chips.getByRole('button').nth(1).waitFor()
  await chips.evaluate((row) => row.scrollTo({ left: 40, behavior: 'instant' }))
  await scrolled.evaluate((area) => area.scrollTo({ top: 120, behavior: 'instant' }))
  await tabs.getByRole('button', { name: '广场' }).click()
  await topics.click()
  const opened = page.locator('[data-page]:not([class*="-leave-active"])')
  for (let count = 4; count <= 15; count++) {
    await tabs.getByRole('button', { name: count % 2 ? '语音' : '消息' }).click()
    await expect(opened).toHaveCount(count)
  }
  await expect(
    page.locator('[data-page="pages/square/square"]').getByRole('navigation', { includeHidden: true }),
  ).toHaveCount(0)

  for (let left = 14; left > 2; left--) {
    await page.goBack()
    await expect(opened).toHaveCount(left)
  }
  await expect(topics).toHaveAttribute('aria-pressed', 'true')
  await page.goBack()
  await expect(tabs.getByRole('button', { name: '首页' })).toHaveAttribute('aria-current', 'page')
  expect(await scrolled.evaluate((area) => area.scrollTop)).toBe(120)
  expect(await chips.evaluate((row) => row.scrollLeft)).toBe(40)
})

test('the back key closes page after page, also where it passes over what nobody has tapped on', async ({
  openPhone,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  // As the back button of Firefox does, which Playwright can't press.
  await phone.page().evaluate(() => {
    const tapped: number[] = []
    addEventListener('pointerdown', () => tapped.push(history.state), true)
    const pressBack = () => {
      const below = tapped.filter((entry) => entry < history.state)
      history.go(below.length ? Math.max(...below) - history.state : -history.length)
    }
    Object.assign(globalThis, { pressBack })
  })
  const top = phone.page().locator('[data-page]:not([inert])')
  await phone.getByRole('button', { name: '全部订单' }).click()
  await expect(top).toHaveAttribute('data-page', 'pages/order/ordercate')
  await phone.getByRole('button', { name: '查看' }).first().click()
  await expect(top).not.toHaveAttribute('data-page', 'pages/order/ordercate')
  for (const page of ['pages/order/ordercate', 'pages/user/user']) {
    await phone.page().evaluate('pressBack()')
    await expect(top).toHaveAttribute('data-page', page)
  }
})

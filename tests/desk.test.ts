import { letters } from './chats'
import { expect, openPage, type Phone, test } from './phones'

test.use({ hasTouch: false })

/** How far the page on top is scrolled. */
const scrolled = (phone: Phone) => phone.locator('.window-content').evaluate(({ scrollTop }) => scrollTop)

test('a mouse drags a list like a finger, and opens nothing at the end', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { mouse } = phone.page()
  const drag = async (from: number, to: number) => {
    await mouse.move(190, from)
    await mouse.down()
    await mouse.move(190, to, { steps: 10 })
    await mouse.up()
  }
  await openPage(phone, '/pages/room/list')
  await expect(phone.locator('img').first()).toBeVisible()
  await drag(600, 300)
  await expect.poll(() => scrolled(phone)).toBeGreaterThan(200)
  expect(await phone.page().evaluate(() => String(getSelection()))).toBe('')
  await drag(300, 500)
  await expect.poll(() => scrolled(phone)).toBeLessThan(150)
  await expect(phone.page().locator('[data-page="pages/room/list"]:not([inert])')).toBeVisible()

  await openPage(phone, '/pages/publish/videolist?vid=3')
  const atHand = phone.locator('.cell:not([inert])')
  await expect(atHand).toContainText('零下十五度的银河')
  await mouse.move(190, 400)
  await mouse.wheel(0, 100)
  await expect(atHand).not.toContainText('零下十五度的银河')
})

test('with a keyboard the enter key sends a letter, and breaks its line with shift', async ({
  openPhone,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/chat/chat')
  await phone.getByText('棉花团子').click()
  await phone.getByText('有爱评论～').click()
  await expect(phone.getByRole('textbox')).toBeFocused()
  const { keyboard } = phone.page()
  await keyboard.type('一')
  await keyboard.press('Shift+Enter')
  await keyboard.type('二')
  await keyboard.press('Enter')
  await expect(letters(phone).last()).toContainText(/一\s*二/)
})

test('a phone that opens a page leaves the focus to whoever types beside it', async ({ context, server }) => {
  const desk = await context.newPage()
  await desk.goto(`${server.address}/desk/`)
  const number = desk.getByLabel("User's number")
  const phone = desk.frameLocator('iframe').first()
  await expect(phone.locator('[data-page]')).toBeVisible()
  await number.focus()
  await desk.frames()[1]!.evaluate(() => location.reload())
  await expect(phone.locator('[data-page]')).toBeVisible()
  await expect(number).toBeFocused()
})

test('the operator decides by a button only, and reads what the order comes back for', async ({
  context,
  server,
}) => {
  const desk = await context.newPage()
  await desk.setViewportSize({ width: 1440, height: 900 })
  await desk.goto(`${server.address}/desk/`)
  const operator = desk.getByRole('complementary', { name: 'Operator' })
  await expect(operator).toContainText(/To decide \(\d+\)/)
  const waiting = () => server.desk('decisions', {})
  const before = await waiting()
  const first = operator.getByRole('article').first()
  const reason = first.getByPlaceholder('reason')
  await reason.fill('no')
  await reason.press('Enter')
  expect(await waiting()).toEqual(before)
  await first.getByRole('button', { name: 'Refuse' }).click()
  await expect(operator.getByRole('status')).toHaveText('Refused.')
  expect(await waiting()).toEqual(before.slice(1))
})

test('a text arrives beside the phone that has asked for it, and coins on the page that is open there', async ({
  context,
  openPhone,
  server,
}) => {
  const rich = await openPhone('B', 'linxiaoxi')
  await openPage(rich, '/pages/user/recharge-pentacle')
  const balance = rich.getByText(/星币余额/)
  const before = await balance.textContent()

  const desk = await context.newPage()
  await desk.setViewportSize({ width: 1440, height: 900 })
  await desk.goto(`${server.address}/desk/`)
  const place = (name: string) => desk.getByRole('region', { name: `Phone ${name}` })
  const newcomer = place('A').frameLocator('iframe')
  await newcomer.getByRole('button', { name: '短信登录' }).click()
  await newcomer.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await newcomer.getByPlaceholder('手机号').fill('13912345678')
  await newcomer.getByText('点击获取').click()
  const code = place('A').getByTitle('Copy the code')
  await expect(code).toBeVisible()
  await expect(code).toHaveText(await server.smsCode('13912345678'))
  await expect(place('B').getByTitle('Copy the code')).toHaveCount(0)

  const operator = desk.getByRole('complementary', { name: 'Operator' })
  await operator.getByLabel("User's number").fill('100001')
  await operator.getByRole('button', { name: 'Give coins' }).click()
  await expect(operator.getByRole('status')).toHaveText('The star coins are given.')
  await expect(balance).not.toHaveText(before!)
})

test('no page from elsewhere can hold the desk or the app in a frame', async ({ context, server }) => {
  const page = await context.newPage()
  // To browsers this machine's other name is another site.
  await page.goto(server.address.replace('localhost', '127.0.0.1') + '/share.html')
  const held = (path: string) => `<iframe src="${server.address}${path}"></iframe>`
  await page.setContent(['/share.html', '/desk/', '/'].map(held).join(''))
  const inFrame = (place: number, part: string) => page.frameLocator('iframe').nth(place).locator(part)
  // What is made for others shows.
  await expect(inFrame(0, 'main')).toBeVisible()
  await expect(inFrame(1, '#desk')).toHaveCount(0)
  await expect(inFrame(2, '#app')).toHaveCount(0)
})

test('the list of pages tells whoever sees nothing there why', async ({ context, openPhone, server }) => {
  await openPhone('A', '13912345678')
  const desk = await context.newPage()
  await desk.setViewportSize({ width: 1440, height: 900 })
  await desk.goto(`${server.address}/desk/`)
  const place = (name: string) => desk.getByRole('region', { name: `Phone ${name}` })
  await expect(place('B').getByRole('status')).toContainText('Sign in on the phone first')
  await expect(place('A').getByRole('status')).toHaveCount(0)
  await place('A').getByTitle('pages/chat/crowdchat', { exact: true }).click()
  await expect(place('A').getByRole('status')).toContainText('nothing to show there yet')
})

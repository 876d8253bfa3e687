import { expect, openPage } from './phones'
import { CHAT_ROOM, test } from './rooms'

const turned = { width: 844, height: 390 }
const unfolded = { width: 673, height: 841 }

test('on a tablet people sign in however it is held, and lose nothing when its screen is divided', async ({
  context,
  server,
}) => {
  const tablet = await context.newPage()
  for (const [width, height] of [
    [820, 1180],
    [1180, 820],
  ] as const) {
    await tablet.setViewportSize({ width, height })
    await tablet.goto(server.address)
    const app = tablet.frameLocator('iframe')
    await app.getByRole('button', { name: '短信登录' }).click()
    await expect(app.getByPlaceholder('手机号')).toBeInViewport({ ratio: 1 })
    await expect(tablet.getByRole('link', { name: 'Open the desk' })).toBeHidden()
  }
  const mobile = tablet.frameLocator('iframe').getByPlaceholder('手机号')
  await mobile.fill('13912345678')
  await tablet.setViewportSize({ width: 507, height: 820 })
  await expect(mobile).toBeInViewport({ ratio: 1 })
  await expect(mobile).toHaveValue('13912345678')
})

test('a phone on its side asks to be turned back, and then goes on as before', async ({ phone }) => {
  const mobile = phone.getByPlaceholder('手机号')
  const request = phone.getByText('请把手机竖过来使用')
  await phone.getByRole('button', { name: '短信登录' }).click()
  await mobile.fill('13912345678')
  await phone.page().setViewportSize(turned)
  await expect(request).toBeInViewport({ ratio: 1 })
  await phone.page().setViewportSize({ width: 390, height: 844 })
  await expect(request).toBeHidden()
  await expect(mobile).toHaveValue('13912345678')

  // Unfolded it may be wider than tall, and its keyboard makes the window as low.
  const screen = await phone.page().context().newCDPSession(phone.page())
  const hold = (width: number, screenHeight: number, height: number) =>
    screen.send('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      screenWidth: width,
      screenHeight,
      deviceScaleFactor: 1,
      mobile: true,
    })
  for (const [width, screenHeight, height] of [
    [673, 841, 430],
    [841, 701, 701],
    [841, 701, 400],
  ] as const) {
    await hold(turned.width, turned.height, turned.height)
    await expect(request).toBeVisible()
    await hold(width, screenHeight, height)
    await expect(request).toBeHidden()
    await expect(mobile).toBeInViewport({ ratio: 1 })
  }
})

test('a phone can be unfolded: talk in rooms is not cut, and the quick menu stays at hand', async ({
  enter,
}) => {
  const phone = await enter('A', 'azhou', CHAT_ROOM)
  const talk = phone.getByRole('log', { name: '聊天' })
  await phone.page().setViewportSize(unfolded)
  await expect(talk).toContainText('欢迎来到直播间')
  expect(await talk.evaluate((area) => area.scrollWidth - area.clientWidth)).toBe(0)

  await phone.page().setViewportSize({ width: 390, height: 844 })
  await openPage(phone, '/pages/square/square')
  const menu = phone.getByRole('button', { name: '快捷菜单' })
  await expect(menu).toBeVisible()
  await phone.page().setViewportSize(unfolded)
  await menu.click()
  await expect(phone.getByRole('button', { name: '说说' })).toBeInViewport({ ratio: 1 })
  await expect(menu).toBeInViewport({ ratio: 1 })
})

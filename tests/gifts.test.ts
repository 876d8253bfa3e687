import { expect, loseAnswer, openPage, press, test, toasts, type Phone } from './phones'

const profile = '/pages/user/viewuser?uid=100002'
const newcomer = '13912345678'

async function pay(phone: Phone, choice: string) {
  await phone.getByRole('button', { name: '立即充值' }).click()
  await phone.getByText('是否确定支付?').waitFor()
  await phone.getByRole('button', { name: '确定', exact: true }).click()
  await phone.getByRole('button', { name: choice }).click()
}

test('star coins that a gift lacks are bought, once and only when paid', async ({ openPhone, server }) => {
  const { balance, earn } = await server.signIn(newcomer)
  const phone = await openPhone('A', newcomer)
  await openPage(phone, profile)

  await phone.getByRole('button', { name: '礼物', exact: true }).click()
  await phone.getByRole('button', { name: '玫瑰' }).click()
  await press(phone, '1 >', '编辑数量', '删除', '3', '5')
  await expect(phone.getByText('35星币', { exact: true })).toBeVisible()
  // The phone learns of it when it counts what is missing.
  await earn(5)
  await press(phone, '确认', '发送')
  await expect(phone.getByText('(还需30星币)')).toBeVisible()
  await expect(phone.getByRole('button', { name: '50星币' })).toHaveAttribute('aria-pressed', 'true')

  await phone.getByRole('button', { name: '其他金额' }).click()
  await press(phone, '1', '确认')
  await expect(toasts(phone)).toContainText(['充值金额最低10元!'])
  await press(phone, '5', '确认')
  await expect(phone.getByText('预计到账15星币')).toBeVisible()

  await pay(phone, '取消')
  await expect(toasts(phone)).toContainText(['支付失败或用户取消!'])
  expect(await balance()).toBe(5)

  await pay(phone, '确认付款')
  await expect(toasts(phone)).toContainText(['支付成功'])
  expect(await balance()).toBe(20)
  // The gift is still there to be sent.
  await expect(phone.getByRole('button', { name: '立即充值' })).toBeHidden()
  await expect(phone.getByRole('button', { name: '35 >' })).toBeVisible()
})

test('a gift plays for its giver and waits for its receiver', async ({ openPhone, server }) => {
  const { userinfo, earn } = await server.signIn(newcomer)
  await earn(20)
  const phone = await openPhone('A', newcomer)
  await openPage(phone, profile)

  await phone.getByRole('button', { name: '礼物', exact: true }).click()
  await phone.getByRole('button', { name: '棒棒糖' }).click()
  await phone.getByRole('button', { name: '发送' }).click()
  await expect(phone.locator('canvas')).toBeVisible()
  await expect(phone.getByRole('button', { name: '发送' })).toBeHidden()
  await expect(phone.locator('canvas')).toBeHidden()

  const { call: asReceiver } = await server.signIn('azhou')
  const { data } = await asReceiver('ucenter/viewgift', { pagesize: 100 })
  const fromGiver = data.filter(({ puser }) => puser.waste_id === userinfo.waste_id)
  expect(fromGiver).toMatchObject([{ number: 1, gift: { title: '棒棒糖' } }])
})

test('a gift that goes on playing is neither heard nor drawn under another page', async ({
  openPhone,
  server,
}) => {
  const { earn } = await server.signIn(newcomer)
  await earn(50)
  const phone = await openPhone('A', newcomer)
  await openPage(phone, profile)
  await phone.getByRole('button', { name: '礼物', exact: true }).click()
  await phone.getByRole('button', { name: '棒棒糖' }).click()
  // Ten of them play for half a minute.
  await press(phone, '1 >', '编辑数量', '删除', '1', '0', '确认', '发送')
  await expect(phone.locator('canvas')).toBeVisible()
  await openPage(phone, '/pages/set/set')
  await expect(phone.page().locator('canvas')).toHaveCount(0, { timeout: 5000 })
})

test('a gift whose animation is missing does not cover the page', async ({ openPhone, server }) => {
  const { earn } = await server.signIn(newcomer)
  await earn(20)
  const phone = await openPhone('A', newcomer)
  // The failure is logged.
  phone.page().removeAllListeners('console')
  await phone.page().route('**/*.svga', (route) => route.fulfill({ body: 'nothing to play' }))
  await openPage(phone, profile)
  await phone.getByRole('button', { name: '礼物', exact: true }).click()
  await phone.getByRole('button', { name: '发送' }).click()
  await expect(phone.getByText('+1')).toBeVisible()
  await expect(phone.locator('canvas')).toBeHidden()
})

for (const [place, path, open, send] of [
  ['from the gift sheet', 'gift/viewuserbrushgifts', '礼物', '发送'],
  ['that greets', 'ucenter/brushgiftstalk', '私信Ta', '聊Ta'],
] as const)
  test(`a gift ${place} is paid once when its answer is lost`, async ({ openPhone, server }) => {
    const { userinfo, earn } = await server.signIn(newcomer)
    await earn(100)
    const phone = await openPhone('A', newcomer)
    await openPage(phone, profile)
    await loseAnswer(phone, path, 2)

    await phone.getByRole('button', { name: open, exact: true }).click()
    const button = phone.getByRole('button', { name: send, exact: true })
    for (const _ of [1, 2]) await Promise.all([phone.page().waitForEvent('requestfailed'), button.click()])
    await expect(toasts(phone)).toContainText(['网络连接失败'])
    await button.click()
    await press(phone, '不用了')
    await expect(button).toBeHidden()

    const { call: asReceiver } = await server.signIn('azhou')
    const { data } = await asReceiver('ucenter/viewgift', { pagesize: 100 })
    expect(data.filter(({ puser }) => puser.waste_id === userinfo.waste_id)).toHaveLength(1)
  })

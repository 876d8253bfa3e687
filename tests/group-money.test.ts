import { letters, openGroup, test } from './chats'
import { expect, loseAnswer, type Phone, press, toasts } from './phones'

const group = '周六看银河'
/** Somebody new, who owns no more than a test gives. */
const giver = '13912340001'

test.beforeEach(async ({ server }) => {
  const { call } = await server.signIn(giver)
  const { data } = await call('letter/crowdlist', { keyword: group })
  await call('letter/joincrowd', { session_code: data[0]!.crowd_session_code })
})

async function openForm(phone: Phone) {
  await phone.page().bringToFront()
  await press(phone, '更多')
  // Letters also offer some.
  await press(phone.getByRole('dialog'), '红包')
}

test('a gift to a group shows on the open phones of all members once it can be paid', async ({
  openPhone,
  server,
}) => {
  const { userinfo, balance, earn } = await server.signIn(giver)
  await earn(10)
  const hers = await openPhone('A', giver)
  const phones = [hers, await openPhone('B', 'shanfeng'), await openPhone('C', 'yifan')]
  for (const phone of phones) await openGroup(phone, group)

  await hers.page().bringToFront()
  await press(hers, '礼物')
  await hers.getByRole('button', { name: '玫瑰' }).click()
  await press(hers, '1 >')
  await hers.getByRole('button', { name: /^30/ }).click()
  await press(hers, '发送')
  await expect(hers.getByText('(还需20星币)')).toBeVisible()
  await hers.page().goBack()
  await expect(hers.getByText('(还需20星币)')).toBeHidden()
  await expect(hers.getByText('送玫瑰')).toBeHidden()

  await earn(25)
  await hers.getByRole('button', { name: '发送', exact: true }).dblclick()
  for (const phone of phones) {
    const banner = phone.getByRole('status').filter({ hasText: '送玫瑰' })
    await expect(banner).toContainText(userinfo.nickname)
    await expect(banner).toContainText('X30')
    await expect(phone.locator('canvas')).toBeVisible()
  }
  expect(await balance()).toBe(5)
  await expect(letters(hers).filter({ hasText: '玫瑰' })).toHaveCount(0)
})

test('gifts that come at once show one after another', async ({ openPhone, server }) => {
  const { call, earn } = await server.signIn(giver)
  await earn(10)
  const phone = await openPhone('B', 'shanfeng')
  await openGroup(phone, group)
  const { data } = await call('letter/index', {})
  const { session_code: scene_id } = data.find(({ crowdinfo }) => crowdinfo?.crowd_name === group)!
  for (const gift_id of ['rose', 'lollipop'])
    await call('gift/crowdbrushgifts', { gift_id, number: 1, scene_id })
  const banner = phone.getByRole('status')
  await expect(banner).toContainText('送玫瑰')
  await expect(banner).toContainText('送棒棒糖', { timeout: 10_000 })
  await expect(banner).toBeHidden({ timeout: 10_000 })
})

test('three members share a red packet, a fourth finds it empty, and the rest of another one goes back', async ({
  openPhone,
  server,
}) => {
  const { userinfo, balance, earn } = await server.signIn(giver)
  await earn(30)
  const hers = await openPhone('A', giver)
  const claimers = [
    await openPhone('B', 'shanfeng'),
    await openPhone('C', 'yifan'),
    await openPhone('D', 'muqing'),
  ]
  const late = await openPhone('E', 'xiaoman')
  for (const phone of [hers, ...claimers, late]) await openGroup(phone, group)

  const writer = claimers[0]!
  await writer.page().bringToFront()
  await writer.getByText('有爱评论～').click()
  await writer.getByRole('textbox').fill('谢谢')
  await writer.page().goBack()

  await openForm(hers)
  await hers.getByRole('button', { name: '金额' }).click()
  await press(hers, '1', '0', '确认')
  await hers.getByRole('textbox').fill('看星星去')
  // Whoever taps again because nothing has happened pays once.
  await loseAnswer(hers, 'letter/sendredpacket')
  await press(hers, '塞进红包')
  await expect(toasts(hers)).toHaveCount(1)
  await hers.getByRole('button', { name: '塞进红包' }).dblclick()
  await expect(letters(hers).filter({ hasText: '看星星去' })).toHaveCount(1)
  expect(await balance()).toBe(20)

  const packetOn = (phone: Phone) => phone.getByRole('button', { name: '看星星去' })
  for (const phone of claimers) {
    await phone.page().bringToFront()
    await packetOn(phone).click()
  }
  await Promise.all(claimers.map((phone) => press(phone, '開')))
  for (const phone of claimers) {
    await expect(letters(phone).filter({ hasText: `你领取了${userinfo.nickname}的红包` })).toHaveCount(1)
    await expect(letters(phone).filter({ hasText: /^红包$/ })).toHaveCount(2)
  }
  await expect(letters(hers).filter({ hasText: /领取了你的红包$/ })).toHaveCount(3)
  // The notice of a claim leaves alone what is being written.
  await writer.page().bringToFront()
  await writer.getByRole('button', { name: '谢谢' }).click()
  await expect(writer.getByRole('textbox')).toHaveValue('谢谢')

  await late.page().bringToFront()
  await expect(packetOn(late)).toContainText('已领取')
  await packetOn(late).click()
  const shares = late.getByRole('listitem')
  await expect(shares).toHaveCount(3)
  const amounts = (await shares.allInnerTexts()).map((text) => Number(/\d+\.\d\d/.exec(text)![0]))
  expect(amounts.reduce((sum, amount) => sum + amount, 0)).toBeCloseTo(10, 5)
  await late.page().goBack()

  await openForm(hers)
  await expect(hers.getByRole('textbox')).toHaveValue('看星星去')
  await hers.getByRole('textbox').fill('明天见')
  await press(hers, '塞进红包')
  const second = late.getByRole('button', { name: '明天见' })
  await expect(second).toBeVisible()
  expect(await balance()).toBe(10)
  await server.desk('clock', { forward: 86_400 })
  await expect(second).toContainText('已过期')
  expect(await balance()).toBe(20)
  await late.page().bringToFront()
  await second.click()
  await expect(late.getByText(/红包已于.*过期/)).toBeVisible()
  await expect(late.getByRole('button', { name: '開' })).toBeHidden()
})

test('what speaks against a red packet is told, and nothing of it is lost', async ({ openPhone, server }) => {
  const { earn } = await server.signIn(giver)
  await earn(10)
  const phone = await openPhone('A', giver)
  await openGroup(phone, group)
  await openForm(phone)
  await press(phone, '塞进红包')
  await expect(toasts(phone)).toHaveText(['请输入正确金额!'])
  await press(phone, '减少')
  await expect(toasts(phone)).toContainText(['数量最小3'])
  for (let number = 3; number <= 20; number++) await press(phone, '增加')
  await expect(toasts(phone)).toContainText(['数量最大20'])

  await phone.getByRole('button', { name: '金额' }).click()
  await press(phone, '确认')
  await expect(toasts(phone)).toContainText(['红包金额不正确!'])
  await press(phone, '1', '1', '确认')
  await expect(toasts(phone)).toContainText(['账户余额不足,请充值!'])
  await phone.page().goBack()
  await press(phone, '塞进红包')
  await expect(toasts(phone)).toContainText(['星币余额不足'])
  await expect(phone.getByText('￥11')).toBeVisible()
  await expect(phone.getByText('20', { exact: true })).toBeVisible()
})

test('a red packet that is changed after a lost answer goes out as it is now, and is paid once', async ({
  openPhone,
  server,
}) => {
  const { balance, earn } = await server.signIn(giver)
  await earn(30)
  const phone = await openPhone('A', giver)
  await openGroup(phone, group)
  await openForm(phone)
  await phone.getByRole('button', { name: '金额' }).click()
  await press(phone, '1', '0', '确认')
  await loseAnswer(phone, 'letter/sendredpacket')
  await press(phone, '塞进红包')
  await expect(toasts(phone)).toHaveCount(1)
  await phone.getByRole('textbox').fill('看星星去')
  await press(phone, '增加', '塞进红包')
  await expect(letters(phone).filter({ hasText: '看星星去' })).toHaveCount(1)
  expect(await balance()).toBe(20)
})

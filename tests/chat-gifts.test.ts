import { setTimeout } from 'node:timers/promises'
import { letters, openChat, test, write } from './chats'
import { expect, press, tapMoving, tapTwice, toasts } from './phones'

const newcomer = '13912340001'

test('star coins that a gift lacks are bought in the chat, and the gift plays on both phones', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(newcomer), await server.signIn('azhou')]
  await mei.earn(26)
  const stars = { gift_id: 'star', number: 5, obj_waste_id: bo.userinfo.waste_id }
  await mei.call('gift/viewuserbrushgifts', stars)
  const [hers, his] = [await openPhone('A', newcomer), await openPhone('B', 'azhou')]
  await openChat(hers, bo.userinfo)
  await openChat(his, mei.userinfo)
  await write(his, '在吗')
  // A gift leaves alone what is being written.
  await hers.getByText('有爱评论～').click()
  await hers.getByRole('textbox').fill('在的')
  await hers.page().goBack()

  await hers.getByRole('button', { name: '礼物', exact: true }).click()
  await hers.getByRole('button', { name: '真心' }).click()
  await hers.getByRole('button', { name: '1 >' }).click()
  await hers.getByRole('button', { name: '编辑数量' }).click()
  await press(hers, '删除', '3', '确认')
  const send = hers.getByRole('button', { name: '发送' })
  await send.click()
  await expect(hers.getByText('(还需4.5星币)')).toBeVisible()
  await expect(hers.getByRole('button', { name: '星币 10元' })).toHaveAttribute('aria-pressed', 'true')

  await hers.getByRole('button', { name: '立即充值' }).click()
  await hers.getByRole('button', { name: '确定', exact: true }).click()
  await hers.getByRole('button', { name: '确认付款' }).click()
  await expect(toasts(hers)).toContainText(['支付成功'])
  await expect(hers.getByRole('button', { name: '立即充值' })).toBeHidden()
  await expect(hers.getByText('35.5')).toBeVisible()

  await his.page().bringToFront()
  await send.dblclick()
  await expect(his.locator('canvas')).toBeVisible()
  await expect(letters(hers).getByText('X3', { exact: true })).toBeVisible()
  await expect(letters(his).last()).toContainText('收到礼物真心X3')
  await expect(letters(hers).last()).toContainText('阿舟在路上收到礼物真心X3')
  await expect(hers.locator('footer', { hasText: '发送' })).toHaveText(/^\s*5\.5\D/)
  expect(await mei.balance()).toBe(5.5)

  await hers.page().goBack()
  await hers.getByRole('button', { name: '在的' }).click()
  await expect(hers.getByRole('textbox')).toHaveValue('在的')
})

test('a gift floats over the chat until its receiver looks at it, and its giver learns that it was received', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(newcomer), await server.signIn('azhou')]
  await mei.earn(20)
  const [hers, his] = [await openPhone('A', newcomer), await openPhone('B', 'azhou')]
  await openChat(hers, bo.userinfo)
  await hers.getByRole('button', { name: '礼物', exact: true }).click()
  await hers.getByRole('button', { name: '棒棒糖' }).click()
  const unread = await bo.call('letter/unread', {})
  await hers.getByRole('button', { name: '发送' }).click()
  await expect(letters(hers)).toHaveText(['棒棒糖 X1'])
  // In an open chat its letter would play it at once.
  await expect.poll(() => bo.call('letter/unread', {})).toBe(unread + 1)

  await openChat(his, mei.userinfo)
  await expect(letters(hers)).toContainText(['阿舟在路上收到礼物棒棒糖X1'])
  const floating = his.getByRole('button', { name: `${mei.userinfo.nickname}送的棒棒糖` })
  await tapMoving(floating)
  await expect(his.locator('canvas')).toBeVisible()
  await expect(floating).toBeHidden()
})

test('a gift from the profile plays in the open chat of its receiver', async ({ pair }) => {
  const { mei, hers, bo, his } = pair
  await write(hers, '在吗')
  await expect(letters(his).last()).toContainText('在吗')
  await his.page().bringToFront()
  await mei.call('gift/viewuserbrushgifts', {
    gift_id: 'star',
    number: 1,
    obj_waste_id: bo.userinfo.waste_id,
  })
  await expect(his.locator('canvas')).toBeVisible()
})

test('a double tap gives nothing that its first tap has brought under the finger', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(newcomer), await server.signIn('azhou')]
  await mei.earn(20)
  const hers = await openPhone('A', newcomer)
  await openChat(hers, bo.userinfo)
  const opens = hers.getByRole('button', { name: '礼物', exact: true })
  await opens.click()
  await hers.getByRole('button', { name: '棒棒糖' }).click()
  await press(hers, '发送')
  await expect(letters(hers)).toHaveCount(1)
  await hers.page().goBack()

  // The gift stays chosen, and the button that gives it comes to lie over this one.
  await tapTwice(opens)
  await hers.getByRole('button', { name: '棒棒糖' }).waitFor()
  await hers.page().goBack()
  // On a slow network people tap again when nothing comes, and then it does.
  await hers.page().route('**/api/gift/index*', async (route) => {
    await setTimeout(500)
    await route.continue()
  })
  await tapTwice(opens, 900)
  await hers.getByRole('button', { name: '棒棒糖' }).waitFor()
  await hers.page().goBack()
  // A field that comes under the finger keeps the keyboard.
  await hers.getByText('有爱评论～').dblclick()
  await expect(hers.getByRole('textbox')).toBeFocused()
  await hers.page().goBack()
  await write(hers, '喜欢吗')
  await expect(letters(hers)).toHaveText(['棒棒糖 X1', '喜欢吗'])
})

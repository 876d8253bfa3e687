import { chooseFiles, expect, type Phone, press, toasts } from './phones'
import { CHAT_ROOM, sit, test } from './rooms'

const openDrawer = (phone: Phone) => phone.getByRole('button', { name: '房间设置' }).click()
const background = (phone: Phone) => phone.locator('main > .background > *').last()

test('the owner finds people for an order, once', async ({ enter, server }) => {
  const { call, earn } = await server.signIn('chenmo')
  await earn(100)
  await call('gift/roombrushgifts', { gift_id: 'coffee', number: 3, event: 1, scene_id: CHAT_ROOM })

  const phone = await enter('A', 'linxiaoxi', CHAT_ROOM)
  await openDrawer(phone)
  await phone.getByRole('button', { name: '沉默的鼓手' }).first().click()
  await press(phone, '派单')
  await expect(toasts(phone)).toContainText(['请选择人员!'])

  await press(phone, '全选')
  await expect(phone.getByLabel('接单数量')).toHaveCount(3)
  await press(phone, '全选')
  for (const name of ['阿舟在路上', '林小溪'])
    await phone.locator('.dispatch').getByRole('button', { name }).click()
  const workers = phone.locator('.worker')
  await expect(workers.getByLabel('接单数量').last()).toHaveValue('3')
  await workers.getByLabel('接单数量').first().fill('1')
  await expect(phone.getByText('派单总价80')).toBeVisible()
  await expect(workers).toContainText(['实得15星币', '实得45星币'])
  await press(phone, '派单')
  await expect(phone.locator('.dispatch').getByText('已派单')).toBeVisible()
  await press(phone, '派单')
  await expect(toasts(phone)).toContainText(['请选择人员!', '订单状态不正确!'])
})

test('a new background shows to everybody in the room', async ({ enter }) => {
  const his = await enter('A', 'chenmo', CHAT_ROOM)
  const hers = await enter('B', 'linxiaoxi', CHAT_ROOM)
  const before = (await background(his).getAttribute('src'))!
  await openDrawer(hers)
  await hers.getByText('房间设置').click()
  await chooseFiles(hers.getByRole('button', { name: '图片大小' }), 'server/assets/pictures/my-cat.jpg')
  await expect(hers.getByRole('button', { name: '背景4' })).toBeVisible()
  await expect(background(hers)).toHaveAttribute('src', before)

  await press(hers, '背景1', '使用', '返回')
  await expect(background(hers)).not.toHaveAttribute('src', before)
  await expect(background(his)).toHaveAttribute('src', (await background(hers).getAttribute('src'))!)
})

test('a new price shows on the seat, and whoever is dismissed runs the room no longer', async ({ enter }) => {
  const owner = await enter('A', 'linxiaoxi', CHAT_ROOM)
  const manager = await enter('B', 'azhou', CHAT_ROOM)
  await sit(manager, '➊麦')
  const seat = manager.getByRole('list', { name: '麦位' }).getByRole('listitem').first()
  await expect(seat).toContainText('20')
  await owner.page().bringToFront()
  await openDrawer(owner)
  await owner.getByText('人员设置').click()
  const row = owner.getByRole('listitem').filter({ hasText: /阿舟在路上.*撤职/ })
  await row.getByPlaceholder('用户单价').fill('35')
  await press(row, '改价')
  await expect(seat).toContainText('35')

  await expect(manager.getByRole('button', { name: '房间设置' })).toBeVisible()
  await press(row, '撤职')
  await press(owner, '取消')
  await expect(row).toBeVisible()
  await press(row, '撤职')
  await press(owner, '确定')
  await expect(manager.getByRole('button', { name: '房间设置' })).toBeHidden()
  await expect(seat).not.toContainText('35')
  await expect(row).toBeHidden()
  // The price was taken without a word.
  await expect(toasts(owner)).toHaveText(['已撤职'])
})

test('a member without a role changes nothing', async ({ enter }) => {
  const phone = await enter('A', 'chenmo')
  await openDrawer(phone)
  await expect(phone.getByText('房主和管理员才能查看')).toBeVisible()
  await phone.getByText('房间设置').click()
  await expect(phone.getByRole('button', { name: '图片大小' })).toBeDisabled()
  await press(phone, '背景2')
  await expect(phone.getByRole('button', { name: '使用' })).toBeDisabled()
})

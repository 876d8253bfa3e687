import { expect, loseAnswer, type Phone, press, toasts } from './phones'
import { ROOM, sit, tap, test } from './rooms'

const newcomer = '13912340001'
const banner = (phone: Phone) => phone.getByRole('status').filter({ hasText: '送玫瑰X25' })

test('a gift whose answer got lost is paid once, and the whole room sees it', async ({ enter, server }) => {
  const { userinfo, call } = await server.signIn(newcomer)
  await server.desk('coins', { waste_id: userinfo.waste_id, amount: 30 })
  const [owner, guest] = [await enter('A', 'haoran'), await enter('B', newcomer)]

  await tap(guest, '打赏')
  await guest.getByRole('button', { name: '玫瑰' }).click()
  await press(guest, '1 >', '编辑数量', '删除', '2', '5', '确认')
  await loseAnswer(guest, 'gift/roombrushgifts')
  await press(guest, '发送')
  await expect(banner(guest)).toBeVisible()
  await owner.page().bringToFront()
  await expect(banner(owner)).toBeVisible()
  await guest.page().bringToFront()
  await expect(guest.getByRole('button', { name: '发送' })).toBeEnabled()
  await press(guest, '发送', '不用了')
  await expect(guest.locator('footer', { hasText: '发送' })).toHaveText(/^\s*5\D/)
  expect((await call('ucenter/account', {})).account_money).toBe(5)
  await press(guest, '发送')
  await expect(guest.getByText('(还需20星币)')).toBeVisible()

  await tap(owner, '在线2人', '礼物榜')
  const row = owner.getByRole('listitem').filter({ hasText: userinfo.nickname })
  await expect(row.getByText('25', { exact: true })).toBeVisible()
  await row.getByRole('button').click()
  await expect(owner.getByRole('button', { name: '私信Ta' })).toBeVisible()
})

test('a service is ordered of whoever is chosen on the seats', async ({ enter, server }) => {
  const { userinfo } = await server.signIn(newcomer)
  await server.desk('coins', { waste_id: userinfo.waste_id, amount: 20 })
  const [host, guest] = [await enter('A', 'haoran'), await enter('B', newcomer)]
  await tap(host, '主持')
  await tap(guest, '点单')
  const chip = guest.getByRole('button', { name: '浩然有点困' })
  await expect(chip).toBeVisible()
  await tap(guest, '全麦')
  await expect(chip).toHaveAttribute('aria-pressed', 'true')
  await press(guest, '发送')

  const { call } = await server.signIn('haoran')
  const ordered = async () => (await call('soundroom/orderlist', { room_id: ROOM })).data[0]
  await expect.poll(ordered).toMatchObject({ waste_id: userinfo.waste_id, event: 1, is_dispatch: 1 })
})

test('a gift to a visitor on a seat reaches them, also when its giver has to buy coins first', async ({
  enter,
  server,
}) => {
  const [visitor, giver] = [await server.signIn('dapeng'), await server.signIn(newcomer)]
  const [his, hers] = [await enter('A', 'dapeng'), await enter('B', newcomer)]
  await sit(his, '➊麦')
  await sit(hers, '➋麦')
  await tap(hers, '打赏', '全麦')
  const receivers = hers.locator('.receivers').getByRole('button')
  await expect(receivers).toHaveText([/全麦/, /1/])
  await hers.getByRole('button', { name: '玫瑰' }).click()
  await press(hers, '发送')
  await expect(hers.getByText('(还需1星币)')).toBeVisible()
  await giver.earn(1)
  await expect(hers.getByText('(还需1星币)')).toBeHidden()
  await press(hers, '立即充值', '取消')
  await expect(hers.getByRole('button', { name: '立即充值' })).toBeHidden()

  await press(hers, '发送')
  await expect(toasts(hers)).toContainText(['用户点取消', '礼物已送出'])
  await his.page().bringToFront()
  await expect(his.getByRole('status').filter({ hasText: '送玫瑰X1' })).toBeVisible()
  const { data } = await visitor.call('order/giftrecord', {})
  expect(data[0]).toMatchObject({ number: 1, gift: { title: '玫瑰' } })

  // Nobody else gets what was meant for him.
  await giver.earn(1)
  await press(his, '下麦')
  await hers.page().bringToFront()
  await expect(receivers).toHaveText([/全麦/])
  await press(hers, '发送')
  await expect(toasts(hers)).toContainText(['Ta已经下麦，礼物没有送出'])
  expect(await giver.balance()).toBe(1)
})

test('staff puts somebody out from the list of those present', async ({ enter }) => {
  const [owner, guest] = [await enter('A', 'haoran'), await enter('B', newcomer)]
  await tap(guest, '在线2人')
  const host = guest.getByRole('listitem').filter({ hasText: '浩然' })
  await host.getByRole('button').click({ delay: 800 })
  await expect(guest.getByRole('button', { name: '私信Ta' })).toBeVisible()
  await expect(guest.getByRole('button', { name: '踢出' })).toBeHidden()

  await tap(owner, '在线2人')
  await owner.getByRole('listitem').last().getByRole('button').click({ delay: 800 })
  await tap(owner, '踢出')
  await expect(toasts(guest)).toContainText([/被管理踢出房间/])
  await expect(owner.getByRole('button', { name: '在线1人' })).toBeVisible()
})

import { expect, openPage, test } from './phones'

const newcomer = '13912345678'

test('a recharge and a gift stand in the lists of those whom they concern', async ({ openPhone, server }) => {
  const phone = await openPhone('A', newcomer)
  const rows = phone.getByRole('listitem')

  await openPage(phone, '/pages/user/recharge-pentacle')
  await phone.getByRole('button', { name: '50星币' }).click()
  await phone.getByRole('checkbox').click()
  await phone.getByRole('button', { name: '支付￥50元' }).click()
  await phone.getByRole('button', { name: '确定', exact: true }).click()
  await phone.getByRole('button', { name: '确认付款' }).click()
  await expect(phone.getByText('星币余额50')).toBeVisible()
  await phone.getByRole('button', { name: '账单' }).click()
  await expect(rows).toHaveText([/用户充值!.*￥50/])
  await expect(rows).toContainText('已完成')
  await phone.getByRole('tab', { name: '待支付' }).click()
  await expect(phone.getByText('没有数据~')).toBeVisible()
  await phone.getByRole('tab', { name: '已完成' }).click()
  await expect(rows).toHaveCount(1)
  await phone.getByRole('button', { name: '提现订单' }).click()
  await expect(phone.getByText('没有数据~')).toBeVisible()

  const { call, userinfo } = await server.signIn(newcomer)
  await call('gift/viewuserbrushgifts', { gift_id: 'rose', number: 3, obj_waste_id: 100_002 })
  await openPage(phone, '/pages/order/ordercate')
  await phone.getByRole('button', { name: '查看图文订单' }).click()
  await phone.getByRole('button', { name: '支出订单' }).click()
  await expect(rows).toHaveText([/送出礼物：玫瑰X3.*￥3/])

  const receiver = await openPhone('B', 'azhou')
  await receiver.getByRole('button', { name: '礼物记录' }).click()
  const gift = receiver.getByRole('listitem').filter({ hasText: userinfo.nickname })
  for (const text of ['玫瑰', '价格:1', '数量:3', '总价:3星币', '个人资料'])
    await expect(gift).toContainText(text)
  await gift.getByRole('button', { name: '关注' }).click()
  await expect(gift.getByRole('button', { name: '已关注' })).toBeVisible()
})

import { encipher } from '../server/rules/account/passwords'
import { expect, holdBack, loseAnswer, openPage, press, test, toasts, type Phone } from './phones'
import type { Server } from './server'

const newcomer = '13912345678'

async function pay(phone: Phone, question: string) {
  await phone.getByRole('button', { name: /支付￥/ }).click()
  await expect(phone.getByText('充值确认')).toBeVisible()
  await expect(phone.getByText(question)).toBeVisible()
  await phone.getByRole('button', { name: '确定', exact: true }).click()
  await phone.getByRole('button', { name: '确认付款' }).click()
}

test('star coins are bought for oneself and for somebody else', async ({ openPhone }) => {
  const friend = await openPhone('B', 'miantuan')
  const phone = await openPhone('A', newcomer)
  await phone.getByRole('button', { name: '钱包 0' }).click()
  await expect(phone.getByText('0 星币')).toBeVisible()
  const letThrough = await holdBack(phone, 'ucenter/account')
  await phone.getByRole('button', { name: '充值' }).click()
  await expect(phone.getByText('星币余额--')).toBeVisible()
  letThrough()
  await expect(phone.getByText('星币余额0')).toBeVisible()

  await phone.getByRole('button', { name: '50星币' }).click()
  await phone.getByRole('button', { name: '支付￥50元' }).click()
  await expect(toasts(phone)).toContainText(['请阅读并同意《充值服务协议》!'])
  await phone.getByRole('checkbox').click()
  await pay(phone, '是否确定支付?')
  await expect(toasts(phone)).toContainText(['支付宝支付成功!'])
  await expect(phone.getByText('星币余额50')).toBeVisible()

  await phone.getByRole('button', { name: '为Ta充值' }).click()
  await phone.getByRole('button', { name: '确定', exact: true }).click()
  await expect(toasts(phone)).toContainText(['请输入或选择Ta的ID!'])
  await phone.getByPlaceholder('用户ID').fill('100003')
  await phone.getByRole('button', { name: '确定', exact: true }).click()
  await expect(phone.getByText(/^给好友棉花团子充值？/)).toBeVisible()
  await phone.getByRole('button', { name: '确定', exact: true }).last().click()
  await phone.getByRole('button', { name: '20星币' }).click()
  await phone.getByText('微信').click()
  await pay(phone, '是否确定给Ta充值?')
  await expect(toasts(phone)).toContainText(['微信支付成功!'])

  await openPage(friend, '/pages/user/wallet')
  await expect(friend.getByText('20 星币')).toBeVisible()
  await phone.getByRole('button', { name: '返回' }).click()
  await expect(phone.getByText('50 星币')).toBeVisible()
})

/** Signs somebody in who has 100 star coins, a proven name and a bank card. */
async function createEarner(server: Server) {
  const user = await server.signIn(newcomer)
  await user.earn(100)
  await user.call('zuser/authentication', {
    card_name: encipher('林小溪'),
    card_number: encipher('330106200001011234'),
    front_card: 'avatar/1.jpg',
    back_card: 'avatar/1.jpg',
  })
  const [identity] = await server.desk('decisions', {})
  await server.desk('decisions', { id: identity!.id, accept: true })
  return user
}

test('star coins are withdrawn, and never more than there are', async ({ openPhone, server }) => {
  const { balance, call } = await createEarner(server)
  async function refuseAll() {
    for (const { id } of await server.desk('decisions', {}))
      await server.desk('decisions', { id, accept: false, reason: '收款人不一致' })
  }
  const phones = [await openPhone('A', newcomer), await openPhone('B', newcomer)] as const
  const [phone] = phones
  await phone.getByRole('button', { name: '提现申请' }).click()

  await phone.getByRole('button', { name: '银行卡' }).click()
  await phone.getByLabel('银行卡号').fill('6222')
  await phone.getByRole('button', { name: '添加账户' }).click()
  await expect(toasts(phone)).toContainText(['请输入正确的银行卡号！'])
  await phone.getByLabel('银行卡号').fill('6222 0212 3456 7890')
  await phone.getByLabel('收款人').fill('林小溪')
  await phone.getByLabel('开户行信息').fill('杭州西湖支行')
  await phone.getByRole('button', { name: '添加账户' }).click()
  await expect(phone.getByLabel('林*溪 ************7890')).toBeChecked()
  await phone.getByRole('button', { name: '支付宝钱包' }).click()
  await phone.getByRole('button', { name: '允许' }).click()
  await expect(phone.getByLabel('支付宝用户A')).toBeChecked()

  await phone.getByLabel('提现金额').fill('50')
  await expect(phone.getByText('手续费1.50元')).toBeVisible()
  await phone.getByRole('button', { name: '提现', exact: true }).click()
  await expect(toasts(phone)).toContainText(['请先勾选用户提现协议'])
  await phone.getByRole('checkbox').click()

  await loseAnswer(phone, 'withdrawal/dowithdraw')
  await phone.getByRole('button', { name: '提现', exact: true }).click()
  await expect(toasts(phone)).toContainText(['网络连接失败'])
  // The lost one has been refused since.
  await refuseAll()
  await press(phone, '提现', '再来一次')
  await expect(phone.getByText('¥50')).toBeVisible()
  await expect(phone.getByText('今日可提现8次')).toBeVisible()

  await openPage(phones[1], '/pages/user/earnings')
  await phones[1].getByRole('checkbox').click()
  for (const each of phones) await each.getByLabel('提现金额').fill('30')
  await Promise.all(phones.map((each) => each.getByRole('button', { name: '提现', exact: true }).click()))
  for (const each of phones) await expect(toasts(each)).toContainText([/提现申请已提交|余额不足/])
  await expect.poll(balance).toBe(20)

  // The wallet that is open follows what the operator decides.
  const cid = (await phone.page().localStorage.getItem('wenlo/A/push_clientid'))!
  await call('user/savecid', { cid })
  await openPage(phone, '/pages/user/wallet')
  await expect(phone.getByText('20 星币')).toBeVisible()
  await refuseAll()
  await expect(phone.getByText('100 星币')).toBeVisible()
  await expect(phone.getByText(/未通过，金额已退回钱包。原因：收款人不一致/).first()).toBeVisible()
})

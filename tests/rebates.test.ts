import {
  chooseFiles,
  expect,
  openPage,
  permissions,
  press,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'
import type { Server, SignedIn } from './server'

/** Orders a badminton racket in the outside shop, which the user's own link opens. */
async function orderByLink(phone: Phone, { userinfo, shop }: SignedIn) {
  const { id, openid } = userinfo
  const answer = await shop('vendor/generate', {
    goods_sign_list: ['badminton-racket-1'],
    custom_parameters: { uid: id, time: 0, platform: 'app', openid, page_sign: '' },
  })
  const [link] = answer.goods_promotion_url_generate_response.goods_promotion_url_list
  const page = await phone.page().context().newPage()
  await page.goto(link!.url)
  await page.getByRole('button', { name: '下单' }).click()
  await expect(page.getByText('下单成功')).toBeVisible()
  await page.close()
}

/** Lets phone A hear of what concerns the user, as it would after they have signed in there by hand. */
async function hearOfNews(phone: Phone, { call }: SignedIn) {
  const cid = (await phone.page().localStorage.getItem('wenlo/A/push_clientid'))!
  await call('user/savecid', { cid })
}

/** A notice of a decision that comes down over the tabs just then would take the tap on one. */
const muteNotices = (phone: Phone) => setDevice(phone, { notifications: false })

/** Decides what waits for the operator in a user's name. */
async function decide(server: Server, { userinfo }: SignedIn, accept: boolean) {
  const waiting = await server.desk('decisions', {})
  const { id } = waiting.find(({ waste_id }) => waste_id === userinfo.waste_id)!
  await server.desk('decisions', { id, accept })
}

test('what is bought by the own link brings a rebate once the order is settled', async ({
  openPhone,
  server,
}) => {
  const buyer = await server.signIn('13912345678')
  const phone = await openPhone('A', '13912345678')
  const stranger = await openPhone('B', '13912345679')
  await hearOfNews(phone, buyer)
  await orderByLink(phone, buyer)

  await phone.getByRole('button', { name: '已下单' }).click()
  await muteNotices(phone)
  const order = phone.getByRole('listitem').filter({ visible: true })
  await expect(order).toContainText(['订单审核'])
  await expect(order).toContainText(['约返：6.32元'])
  await openPage(stranger, '/pages/order/userorder')
  await expect(stranger.getByText('还没有返佣订单').first()).toBeVisible()

  await decide(server, buyer, true)
  await expect(order).toContainText(['审核成功'])
  await decide(server, buyer, true)
  await expect(order).toContainText(['订单结算'])
  await phone.getByRole('tab', { name: '可提现' }).click()
  await order.click()
  await expect(phone.getByText('¥6.32')).toBeVisible()
  await phone.getByRole('button', { name: '去提现' }).click()
  await expect(phone.getByText('余额:6.32元')).toBeVisible()
})

test('rebates are applied for, and come back when the operator refuses', async ({ openPhone, server }) => {
  const earner = await server.signIn('azhou')
  const phone = await openPhone('A', 'azhou')
  await hearOfNews(phone, earner)
  await muteNotices(phone)
  await openPage(phone, '/pages/user/tixian')
  await expect(phone.getByText('余额:24.9元')).toBeVisible()

  const apply = async (money: string) => {
    await phone.getByPlaceholder('请输入提现金额').fill(money)
    await phone.getByRole('button', { name: '申请', exact: true }).click()
  }
  await apply('19.99')
  await expect(toasts(phone)).toContainText(['金额不符合规则，请重新填写！'])
  await apply('20')
  await phone.getByRole('button', { name: '去上传' }).click()
  await phone.getByRole('textbox', { name: '微信号' }).fill('azhou')
  await phone.getByRole('textbox', { name: '手机号' }).fill('13912345678')
  await setDevice(phone, { permissions })
  await chooseFiles(phone.getByRole('button', { name: '添加收款码' }), 'server/assets/pictures/my-cat.jpg')
  await expect(phone.getByRole('button', { name: '添加收款码' }).locator('img')).toBeVisible()
  await press(phone, '保 存')
  await expect(toasts(phone)).toContainText(['保存成功'])
  await phone.page().goBack()
  await press(phone, '申请')
  await expect(phone.getByRole('row', { name: '20 元 审核中' })).toBeVisible()
  await expect(phone.getByText('余额:4.9元')).toBeVisible()
  await apply('20')
  await expect(toasts(phone)).toContainText(['返佣余额不足'])

  await decide(server, earner, false)
  await expect(phone.getByText('余额:24.9元')).toBeVisible()
  await expect(phone.getByText('没有正在处理的申请')).toBeVisible()
  await phone.getByRole('tab', { name: '审核驳回' }).click()
  await expect(phone.getByRole('row', { name: '20 元 审核驳回' })).toBeVisible()
})

test('the purse for reward tasks is filled once its order is paid', async ({ openPhone }) => {
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, '/pages/user/recharge')
  const recharge = phone.getByRole('button', { name: '充值', exact: true })
  const order = phone.getByRole('button', { name: '立即充值' })
  await recharge.click()
  await expect(phone.getByText('0元', { exact: true })).toBeVisible()
  await order.click()
  await expect(toasts(phone)).toContainText(['请输入正确的金额'])
  await phone.page().goBack()
  await phone.getByRole('button', { name: '20元' }).click()
  await recharge.click()

  await order.click()
  await phone.getByRole('button', { name: '取消' }).click()
  await expect(toasts(phone)).toContainText(['支付失败或用户取消!'])
  await order.click()
  await phone.getByRole('button', { name: '确认付款' }).click()
  await expect(phone.getByText('账户金额：20元')).toBeVisible()
  await expect(order).toBeHidden()
})

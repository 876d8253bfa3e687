import { expect, openPage, press, test, toasts } from './phones'

test('a changed password signs in, and all other phones are signed out', async ({ openPhone }) => {
  const other = await openPhone('B', 'linxiaoxi')
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/set/set')
  await phone.getByText('修改密码').click()
  await phone.getByPlaceholder('请输入原密码').fill('wenlo2026')
  await phone.getByPlaceholder('请输入新密码').fill('springtime88')
  await phone.getByPlaceholder('请确认密码').fill('springtime89')
  await press(phone, '保 存')
  await expect(toasts(phone)).toHaveText(['密码确认失败'])
  await phone.getByPlaceholder('请确认密码').fill('springtime88')
  // Notices go on arriving here.
  const registered = phone.page().waitForResponse('**/api/user/savecid')
  await press(phone, '保 存')
  await expect(toasts(phone)).toHaveText(['密码确认失败', '保存成功，其他手机已退出登录'])
  await expect(other.getByRole('button', { name: '短信登录' })).toBeVisible()
  expect((await registered).status()).toBe(200)

  await phone.page().goBack()
  await press(phone, '退出登录', '确定')
  await press(phone, '检测 登录')
  await phone.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await phone.getByLabel('用户名').fill('linxiaoxi')
  await phone.getByLabel('密码').fill('springtime88')
  await press(phone, '登录')
  await expect(phone.getByText('林小溪')).toBeVisible()
})

test('whoever has forgotten the password sets another one with a code', async ({ openPhone, server }) => {
  const mobile = '13912345678'
  const phone = await openPhone('A', mobile)
  await openPage(phone, '/pages/set/set')
  await phone.getByText('修改密码').click()
  await press(phone, '忘记原密码？')
  await phone.getByPlaceholder('用户名').fill('xiaozhou')
  await phone.getByPlaceholder('密 码').fill('wenlo2026')
  await phone.getByPlaceholder('确认密码').fill('wenlo2026')
  await phone.getByPlaceholder('手机号').fill(mobile)
  await press(phone, '发送')
  await expect(toasts(phone)).toHaveText(['验证码已发送'])
  await phone.getByPlaceholder('验证码').fill(await server.smsCode(mobile))
  await press(phone, '保 存')
  await expect(toasts(phone)).toContainText(['保存成功，其他手机已退出登录'])
  // By user name and password.
  await server.signIn('xiaozhou')
})

test('a payment password is set with a code that the own phone has received', async ({
  openPhone,
  server,
}) => {
  const mobile = '13912345678'
  const phone = await openPhone('A', mobile)
  await openPage(phone, '/pages/userinfo/edit?type=paypwd')
  await phone.getByPlaceholder('支付密码，6-16位字母和数字').fill('spring88')
  await phone.getByPlaceholder('确认支付密码').fill('spring88')
  await press(phone, '发送')
  await expect(toasts(phone)).toHaveText(['验证码已发送'])
  await phone.getByPlaceholder('验证码', { exact: true }).fill(await server.smsCode(mobile))
  await press(phone, '保 存')
  await expect(toasts(phone)).toContainText(['保存成功'])
})

test('a sample purchase goes from a changed address to a cancelled order', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/order/createOrder')
  await phone.getByText('示例用户 小周').click()
  await phone.getByRole('button', { name: '编辑' }).last().click()
  await phone.getByPlaceholder('收货人手机号码').fill('16600000000')
  await press(phone, '提交')
  await expect(toasts(phone)).toHaveText(['请输入正确的手机号码'])
  await phone.getByPlaceholder('收货人手机号码').fill('13800000003')
  await phone.getByRole('switch', { name: '设为默认' }).click()
  await press(phone, '提交')

  // It is one more address.
  await expect(phone.getByText('大学城图书馆')).toHaveCount(2)
  await phone.getByText('13800000003').click()
  await expect(phone.getByText('13800000003')).toBeVisible()

  await press(phone, '提交订单', '确认支付')
  await expect(phone.getByText('示例页面')).toBeVisible()
  await press(phone, '查看订单')
  await phone.getByRole('tab', { name: '待付款' }).click()
  await press(phone.getByRole('tabpanel', { name: '待付款' }), '取消订单')
  await expect(phone.getByText('未获取到相关数据!')).toBeVisible()
  await phone.getByRole('tab', { name: '全部' }).click()
  await expect(phone.getByText('订单已关闭')).toHaveCount(2)

  await phone.page().goBack()
  await expect(phone.getByText('林小溪')).toBeVisible()
})

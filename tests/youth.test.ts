import { startOfDay } from '../server/clock'
import { encipher } from '../server/rules/account/passwords'
import { letters, openChat, textTo, write } from './chats'
import { expect, openPage, press, test, toasts, type Phone } from './phones'
import { publish } from './posts'
import type { Server } from './server'

/** Lets time pass until an hour of the day, for the server and for a phone. */
async function passUntil(hour: number, phone: Phone, server: Server) {
  const now = await server.desk('clock', { forward: 0 })
  const forward = (startOfDay(now) + hour * 3600 + 86_400 - now) % 86_400
  await phone.page().clock.setSystemTime((now + forward) * 1000)
  await server.desk('clock', { forward })
}

/** Taps a button that answers with a toast. */
async function tap(phone: Phone, button: string, told: string) {
  await press(phone, button)
  await expect(toasts(phone).last()).toHaveText(told)
}

/** The boxes of a password. */
const boxes = (phone: Phone, label: string) => phone.getByLabel(label, { exact: true })

test('youth mode keeps its user on their own page until somebody knows the password', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await passUntil(10, phone, server)
  for (const page of ['service/homepage', 'user/user']) await openPage(phone, `/pages/${page}`)
  await press(phone, '用户设置', '青少年模式', '开启青少年模式')
  await tap(phone, '确定', '请输入密码')
  await boxes(phone, '设置密码').fill('1234')
  await tap(phone, '确定', '请输入确认密码')
  await boxes(phone, '确认密码').fill('1235')
  await tap(phone, '确定', '确认密码输入不正确')
  await boxes(phone, '确认密码').fill('1234')
  await tap(phone, '确定', '青少年模式已开启')
  await expect(phone.getByRole('heading', { name: '青少年模式已开启' })).toBeVisible()

  // Below lay "首页", which they may no longer see.
  await phone.page().goBack()
  await press(phone, 'Wenlo交友')
  await expect(phone.getByRole('button', { name: 'ID:100001' })).toBeVisible()
  await press(phone, '退出青少年模式', '关闭青少年模式')
  await boxes(phone, '保护密码').fill('1235')
  await tap(phone, '确定', '保护密码输入不正确')
  await boxes(phone, '保护密码').fill('1234')
  await tap(phone, '确定', '青少年模式已关闭')
  await press(phone, '开启青少年模式')
  await expect(boxes(phone, '设置密码')).toHaveValue('')
  await phone.page().goBack()
  await press(phone, '返回我的页面')
  await expect(phone.getByRole('button', { name: '用户设置' })).toBeVisible()
})

test('neither a notice nor a link leads out of youth mode', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  await publish(
    mei,
    '<a href="/pages/publish/topic?id=1">#今晚的天空#</a> <a href="https://a.example">a.example</a>',
  )
  const phone = await openPhone('A', 'linxiaoxi')
  await passUntil(10, phone, server)
  // Somebody switches it on elsewhere.
  await mei.call('zuser/setyoung', { value: encipher('1234') })
  const id = phone.getByRole('button', { name: 'ID:100001' })
  await expect(id).toBeVisible()

  const images = `${server.address}/assets/play/gifs/cheers.webp`
  await bo.call('letter/chatadd', { ...textTo(mei.userinfo.waste_id, ''), images })
  const closed = '青少年模式下不能打开此页面'
  await phone.getByRole('button', { name: /^有人 / }).click()
  await expect(toasts(phone).last()).toHaveText(closed)
  await expect(id).toBeVisible()

  await phone.getByRole('button', { name: '查看作品' }).first().click()
  for (const [link, told] of [
    ['#今晚的天空#', 2],
    ['a.example', 3],
  ] as const) {
    await expect(phone.page().getByRole('alert')).toBeHidden()
    await phone.getByRole('link', { name: link }).click()
    await expect(toasts(phone)).toHaveText(Array<string>(told).fill(closed))
  }
  expect(phone.page().context().pages()).toHaveLength(1)
})

test('who has forgotten the password gets a new one from customer service', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await passUntil(10, phone, server)
  await press(phone, '用户设置', '青少年模式', '开启青少年模式')
  for (const label of ['设置密码', '确认密码']) await boxes(phone, label).fill('1234')
  await press(phone, '确定', '关闭青少年模式', '忘记密码？联系在线客服')
  await write(phone, '我忘记了青少年模式的密码')

  const desk = await phone.page().context().newPage()
  await desk.goto(`${server.address}/desk/`)
  await desk.getByLabel("User's number").fill('100001')
  await desk.getByRole('button', { name: 'Renew youth password' }).click()
  const told = desk.getByRole('complementary', { name: 'Operator' }).getByRole('status')
  await expect(told).toHaveText(/The new password is \d{4}/)
  const [password] = /\d{4}/.exec(await told.innerText())!
  await desk.close()

  const service = await openPhone('B', 'kefu')
  await openChat(service, (await server.signIn('linxiaoxi')).userinfo)
  await write(service, `新密码是${password}`)
  await phone.page().bringToFront()
  await expect(letters(phone).last()).toContainText(password!)
  await phone.page().goBack()
  await boxes(phone, '保护密码').fill(password!)
  await tap(phone, '确定', '青少年模式已关闭')
})

test('strangers and minors do not talk to one another, and at night minors are signed out', async ({
  openPhone,
  server,
}) => {
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await hers.page().bringToFront()
  await passUntil(20, hers, server)
  await press(hers, '用户设置', '青少年模式', '开启青少年模式')
  for (const label of ['设置密码', '确认密码']) await boxes(hers, label).fill('1234')
  await press(hers, '确定', '进入青少年模式', '广场')
  await hers.getByRole('listitem').filter({ hasText: '阿舟在路上' }).getByRole('button').click()
  await hers.getByRole('button', { name: '查看资料 阿舟在路上' }).click()
  await tap(hers, '主页', '已开启青少年模式,不允许查看Ta人主页!')
  await tap(hers, '私信Ta', '已开启青少年模式,不允许此操作!')

  await his.page().bringToFront()
  await openChat(his, (await server.signIn('linxiaoxi')).userinfo)
  await write(his, '你好')
  await expect(toasts(his).last()).toHaveText('对方已设置未成年保护,不允许发送内容!')

  await hers.page().bringToFront()
  await passUntil(22, hers, server)
  await hers.page().reload()
  await expect(toasts(hers)).toHaveText(['青少年保护规定,22:00-6:00不允许登录!'])
  await expect(hers.page().locator('[data-page="pages/login/login"]')).toBeVisible()
  await expect.poll(() => hers.page().localStorage.getItem('wenlo/A/app/userInfo')).toBeNull()
})

import { encipher } from '../server/rules/account/passwords'
import {
  expect,
  loseAnswer,
  openPage,
  press,
  recordVoice,
  setDevice,
  tapMoving,
  test,
  toasts,
} from './phones'

test('a recorded voice introduction is heard on another phone, though its answer got lost', async ({
  openPhone,
  server,
}) => {
  const mobile = '13912345678'
  const speaker = await openPhone('A', mobile)
  await setDevice(speaker, { permissions: ['android.permission.RECORD_AUDIO'] })
  await speaker.getByRole('button', { name: '录制声音介绍' }).click()
  await expect(speaker.getByText('长按录音,剩余3次')).toBeVisible()
  await loseAnswer(speaker, 'ucenter/usersound')
  await recordVoice(speaker)
  await expect(speaker.getByRole('button', { name: '播放声音介绍' })).toBeVisible()
  await expect(toasts(speaker)).toContainText(['声音介绍已保存'])

  const { userinfo } = await server.signIn(mobile)
  expect(userinfo.sound_video_count).toBe(2)
  const listener = await openPhone('B', 'azhou')
  await openPage(listener, `/pages/user/viewuser?uid=${userinfo.waste_id}`)
  const heard = listener.page().waitForResponse(/\/oss\/sound\//)
  await listener.getByRole('button', { name: '播放声音介绍' }).click()
  expect((await heard).ok()).toBe(true)
  const counter = listener.getByRole('button', { name: '停止声音介绍' })
  for (const left of [/[3-5]s/, /[12]s/]) await expect(counter).toHaveText(left)
  await expect(listener.getByRole('button', { name: '播放声音介绍' })).toBeVisible()
})

test('the own page plays received gifts and follows whom it suggests', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const gifts = phone.getByRole('button', { name: /送的/ })
  await expect(gifts).toHaveCount(5)
  const second = await gifts.nth(1).getAttribute('aria-label')
  await tapMoving(gifts.nth(1))
  await expect(phone.locator('canvas')).toBeVisible()
  await expect(gifts).toHaveCount(4)
  await expect(phone.getByRole('button', { name: second! })).toHaveCount(0)

  const followed = phone.getByRole('definition').nth(1)
  await expect(followed).toHaveText('10')
  const suggested = phone.getByRole('listitem').filter({ hasText: '可能认识' }).first()
  await suggested.getByRole('button', { name: '关注' }).click()
  await expect(suggested).toContainText('已关注')
  await expect(followed).toHaveText('11')

  const menu = phone.getByRole('button', { name: '快捷菜单' })
  await menu.click()
  await phone.page().goBack()
  await expect(menu).toHaveAttribute('aria-expanded', 'false')
  await menu.click()
  await phone.getByRole('button', { name: '客服' }).click()
  await expect(phone.getByText('Wenlo客服')).toBeVisible()
})

test('the own page shows what has changed while another page covered it', async ({ openPhone, server }) => {
  const newcomer = '13912345678'
  const phone = await openPhone('A', newcomer)
  const { call, earn, userinfo } = await server.signIn(newcomer)
  const wallet = phone.getByRole('button', { name: '钱包' })
  await expect(wallet).toHaveText('钱包 0')
  await openPage(phone, '/pages/set/rule?code=policy')
  await earn(15)
  await phone.page().goBack()
  await expect(wallet).toHaveText('钱包 15')

  await phone.getByRole('button', { name: '提现申请' }).click()
  await expect(toasts(phone)).toContainText(['用户还未实名认证!'])

  const photos = { front_card: 'picture/front.jpg', back_card: 'picture/back.jpg' }
  const [card_name, card_number] = [encipher('王小美'), encipher('110101199003071234')]
  await call('zuser/authentication', { card_name, card_number, ...photos })
  const decision = (await server.desk('decisions', {})).find(({ nickname }) => nickname === userinfo.nickname)
  await server.desk('decisions', { id: decision!.id, accept: true })
  await phone.getByRole('button', { name: '提现申请' }).click()
  await expect(phone.getByText('用户提现协议')).toBeVisible()
})

test('a work is deleted once its author has said yes, and none shows while they are hidden', async ({
  openPhone,
  server,
}) => {
  const { call } = await server.signIn('linxiaoxi')
  const phone = await openPhone('A', 'linxiaoxi')
  const works = phone.getByRole('button', { name: /^作品 \d/ })
  await expect(works).toHaveText('作品 13')
  const remove = phone.getByRole('button', { name: '删除作品' }).first()
  await remove.click()
  await press(phone, '取消')
  // Whoever tries again after a lost answer sees that the work is gone.
  await loseAnswer(phone, 'article/delarticle')
  for (const told of [/网络/, '内容不存在或已被删除']) {
    await remove.click()
    await press(phone, '确定')
    await expect(toasts(phone).last()).toHaveText(told)
  }
  await expect(works).toHaveText('作品 12')
  await remove.click()
  await press(phone, '确定')
  await expect(toasts(phone).last()).toHaveText('删除成功')
  await expect(works).toHaveText('作品 11')

  await openPage(phone, '/pages/set/rule?code=policy')
  await call('zuser/hidetrends', { hide_trends: 1 })
  await phone.page().goBack()
  await expect(phone.getByRole('button', { name: '快捷菜单' })).toBeVisible()
  await expect(works).toBeHidden()
})

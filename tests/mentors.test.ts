import {
  chooseFiles,
  expect,
  loseAnswer,
  openPage,
  permissions,
  press,
  recordVoice,
  setDevice,
  test,
  toasts,
} from './phones'

test('a player pays, proves a number and speaks to become a mentor whom others find', async ({
  openPhone,
  server,
}) => {
  const newcomer = '13912345678'
  const player = await openPhone('A', newcomer)
  await setDevice(player, { permissions })
  const { userinfo, call, earn } = await server.signIn(newcomer)

  await player.getByRole('button', { name: '游戏卡片' }).click()
  await player.getByRole('button', { name: '创建卡片' }).click()
  await player.getByRole('button', { name: '月夜狼人' }).click()
  await player.getByPlaceholder('游戏昵称').fill('天黑请睡觉，天亮了也请安静，我还想再睡一会儿')
  await player.getByLabel('段位').selectOption('黄金')
  await player.getByRole('button', { name: '保 存' }).click()
  const card = player.getByRole('article')
  await expect(card).toContainText('段位黄金')
  // Two drawers lie over the page.
  for (const covered of ['游戏昵称', '没有想要的游戏品类，告诉我们']) {
    await player.page().goBack()
    await expect(player.getByText(covered).or(player.getByPlaceholder(covered))).toBeHidden()
  }
  await expect(player.getByRole('button', { name: '删除卡片' })).toBeInViewport({ ratio: 1 })
  await player.getByRole('button', { name: '返回' }).click()

  const strip = player.getByRole('listitem').filter({ hasText: '天黑请睡觉' })
  await earn(299)
  await strip.click()
  await card.getByRole('button', { name: '申请认证导师' }).click()
  const pay = player.getByRole('button', { name: '支付', exact: true })
  await pay.click()
  await expect(player.getByText('账户余额不足!')).toBeVisible()
  await player.getByRole('button', { name: '充值' }).click()
  await expect(player.getByText('为Ta充值')).toBeVisible()
  await earn(1)
  await player.page().goBack()
  await expect(player.getByText('账户: 300')).toBeVisible()
  await expect(player.getByText('账户余额不足!')).toBeHidden()
  await loseAnswer(player, 'ucenter/applymentorpayed')
  await pay.click()
  await player.getByRole('dialog').getByRole('button', { name: '支付' }).click()
  await expect(toasts(player)).toContainText(['网络连接失败，请检查网络后重试'])
  await expect(player.getByText('支付成功!')).toBeVisible()

  const apply = player.getByRole('button', { name: '申请认证导师' })
  await apply.click()
  await expect(toasts(player)).toContainText(['请完善介绍声音!'])
  await player.getByRole('button', { name: '录制声音介绍' }).click()
  await recordVoice(player)
  const voice = player.getByRole('button', { name: '播放声音介绍' })
  await expect(voice).toHaveText(/\ds/)
  await player.getByRole('button', { name: '删除声音介绍' }).click()
  await player.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await expect(voice).toBeVisible()
  await chooseFiles(player.getByText('添加技能图片'), 'server/assets/pictures/game-on.jpg')
  await player.getByPlaceholder('描述一下..').fill('盘逻辑不伤和气')

  const mobile = '13887654321'
  await player.getByLabel('手机号').fill(mobile)
  await player.getByRole('button', { name: '点击获取' }).click()
  await expect(toasts(player)).toContainText(['验证码已发送'])
  await player.getByPlaceholder('验证码').fill(await server.smsCode(mobile))
  await expect(player.getByLabel('手机号')).toBeDisabled()
  await apply.click()
  await expect(toasts(player)).toContainText(['申请已提交，请等待审核'])

  // The page closes, and the one below knows.
  await strip.click()
  await expect(card.getByRole('button', { name: '审核中' })).toBeDisabled()
  await card.getByRole('button', { name: '关闭' }).click()
  const decide = async (accept: boolean) => {
    const [decision] = await server.desk('decisions', {})
    await server.desk('decisions', { id: decision!.id, accept, amounts: [12, 100] })
  }
  const [applied] = await call('ucenter/cardlist', {})
  await openPage(player, `/pages/user/apply-mentor?param=${applied!.id}&code=apply`)
  await expect(player.getByText('支付成功!')).toBeVisible()
  await decide(false)
  await expect(player.getByText('需支付')).toBeVisible()
  await player.page().goBack()
  await strip.click()
  await card.getByRole('button', { name: '申请认证导师' }).click()
  await expect(player.getByRole('button', { name: '播放声音介绍' })).toBeVisible()
  await expect(player.getByText('1张')).toBeVisible()
  await earn(100)
  await pay.click()
  await player.getByRole('dialog').getByRole('button', { name: '支付' }).click()
  await expect(player.getByText('支付成功!')).toBeVisible()
  await apply.click()

  await expect(strip).toBeVisible()
  await decide(true)
  await strip.click()
  await card.getByRole('button', { name: '编辑导师资料' }).click()
  await player.getByLabel('手机号').fill('13800001111')
  await player.getByRole('button', { name: '编辑导师资料' }).click()
  await expect(toasts(player)).toContainText(['请先完成手机验证'])

  const buyer = await openPhone('B', 'azhou')
  const { data } = await call('zuser/mymentor', {})
  await openPage(buyer, `/pages/user/apply-mentor?param=${data[0]!.id}&code=view`)
  await expect(buyer.getByText('12星币')).toBeVisible()
  await expect(buyer.getByPlaceholder('描述一下..')).toHaveValue('盘逻辑不伤和气')
  await buyer.getByRole('button', { name: '找Ta开黑~' }).click()
  await expect(buyer.getByText(userinfo.nickname)).toBeVisible()
})

test('a card goes only after a question, which names the money that goes with it', async ({
  openPhone,
  server,
}) => {
  const newcomer = '13912345678'
  const { call, earn, balance } = await server.signIn(newcomer)
  await earn(300)
  await call('ucenter/addcard', { category_id: 1, game_nickname: '随便玩玩' })

  const player = await openPhone('A', newcomer)
  const remove = player.getByRole('button', { name: '删除卡片' })
  const question = player.getByRole('dialog')
  await player.getByRole('listitem').filter({ hasText: '随便玩玩' }).click()
  await press(player, '申请认证导师', '支付')
  await press(question, '支付')
  await expect(player.getByText('支付成功!')).toBeVisible()
  await openPage(player, '/pages/userinfo/gamecards')
  await remove.click()
  await expect(question).toContainText('100星币审核费用不退')
  await press(question, '取消')
  expect(await balance()).toBe(0)
  await remove.click()
  await press(question, '确定')
  await expect(remove).toBeHidden()
  expect(await balance()).toBe(200)
})

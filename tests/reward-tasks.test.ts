import {
  chooseFiles,
  expect,
  loseAnswer,
  openPage,
  permissions,
  press,
  setDevice,
  tapTwice,
  test,
  toasts,
} from './phones'

const picture = 'server/assets/pictures/coffee-break.jpg'

test('a task is paid for, done again after a refusal, and rewarded', async ({ openPhone, server }) => {
  const publisher = await openPhone('A', '13912345678')
  const taker = await openPhone('B', 'azhou')
  for (const phone of [publisher, taker]) {
    await setDevice(phone, { permissions })
    await openPage(phone, '/pages/task/ts_index')
  }

  await press(publisher, '发布')
  await publisher.getByText('任务类型').click()
  await publisher.getByRole('radio', { name: '关注互动' }).click()
  await publisher.page().goBack()
  await publisher.getByLabel('任务标题').fill('给茶馆写一句话')
  await publisher.getByLabel('任务说明').fill('打开茶馆的主页，看看照片。')
  await publisher.getByLabel('验收要求').fill('写下你最喜欢的一张。')
  await publisher.getByLabel('任务链接').fill('teahouse.example/photos')
  await press(publisher, '申请发布')
  await expect(toasts(publisher)).toContainText(['至少有一张操作图例！'])
  for (const label of ['操作图例', '验收图例']) {
    const field = publisher.getByRole('group', { name: label })
    await chooseFiles(field.getByRole('button', { name: '添加图片' }), picture)
    await expect(field.getByRole('button', { name: '删除图片' })).toBeVisible()
  }

  await expect(publisher.getByText('总价:2.40元')).toBeVisible()
  await press(publisher, '申请发布')
  await expect(toasts(publisher)).toContainText(['账户余额不足￥2.40，任务没有发布，请先充值！'])
  const { shop, call } = await server.signIn('13912345678')
  const trade_no = await shop('payed/payorder', { trade_no: '202605011200007', pay_money: 2.4 })
  await server.payment('pay', { order: await call('alipay/alipay', { out_trade_no: trade_no! }) })

  // Only its own button publishes, and not by the second tap of those that open the page.
  await publisher.getByText('任务类型').click()
  await press(publisher, '关闭')
  await publisher.getByLabel('单价', { exact: true }).press('Enter')
  await publisher.page().goBack()
  await tapTwice(publisher.getByRole('button', { name: '发布', exact: true }))

  // The first answer gets lost; the second tap must not pay for another task.
  await loseAnswer(publisher, 'mzktask/addtask')
  await press(publisher, '申请发布')
  await expect(toasts(publisher)).toContainText(['网络'])
  await press(publisher, '申请发布', '不用了')
  await expect(publisher.getByRole('button', { name: '给茶馆写一句话' })).toHaveCount(1)
  expect(await shop('mzktask/getuser', {})).toBe(0)

  await openPage(taker, '/pages/task/ts_index')
  await taker.getByRole('button', { name: '给茶馆写一句话' }).click()
  await expect(taker.getByRole('link')).toHaveAttribute('href', 'https://teahouse.example/photos')
  await press(taker, '领取任务')
  await expect(toasts(taker)).toContainText(['领取成功'])
  await taker.page().goBack()
  await press(taker, '我的任务')
  await press(taker, '提交审核')
  await taker.getByLabel('任务要求留言:').fill('窗边的那一张')
  await chooseFiles(taker.getByRole('button', { name: '添加图片' }), picture)
  await expect(taker.getByRole('button', { name: '删除图片' })).toBeVisible()
  await press(taker, '提交')
  await expect(toasts(taker)).toContainText(['提交成功，请等待审核'])

  const [refused] = await server.desk('decisions', {})
  await server.desk('decisions', { id: refused!.id, accept: false, reason: '看不清楚' })
  await taker.page().goBack()
  await taker.getByRole('tab', { name: '审核失败' }).click()
  await press(taker, '提交审核')
  await taker.getByLabel('任务要求留言:').fill('门口的那一张')
  await press(taker, '提交')
  await expect(taker.getByText('没有审核失败的任务')).toBeVisible()

  const [proof] = await server.desk('decisions', {})
  expect(proof).toMatchObject({ pictures: [expect.stringContaining('/oss/')] })
  const other = await server.signIn('azhou')
  const before = await other.shop('account/orderrecord', {})
  await server.desk('decisions', { id: proof!.id, accept: true })
  const { balance } = await other.shop('account/orderrecord', {})
  expect(balance).toBeCloseTo(before.balance + 0.8)

  const [task] = (await shop('mzktask/mzklist', { page: 1, row: 1 }))!.data
  for (const name of ['linxiaoxi', 'miantuan'])
    await (await server.signIn(name)).shop('mzktask/apply', { id: task!.id })
  await publisher.getByRole('button', { name: '给茶馆写一句话' }).click()
  await press(publisher, '任务结束')
  await expect(toasts(publisher)).toContainText(['1.任务停用； 2.任务已领取完； 3.您已参与过了'])
})

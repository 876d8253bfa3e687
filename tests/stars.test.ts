import { expect, openPage, test, toasts } from './phones'

test('signing in earns stars once a day, and finished tasks earn more', async ({ openPhone }) => {
  const mobile = '13912345678'
  const first = await openPhone('A', mobile)
  const second = await openPhone('B', mobile)
  for (const phone of [first, second]) {
    await phone.getByRole('button', { name: '等级' }).click()
    await phone.getByRole('button', { name: '签到/任务赚星' }).click()
    await expect(phone.getByText('已连续签到0天')).toBeVisible()
  }
  const balance = first.getByRole('button', { name: '星星明细' })
  await expect(balance).toHaveText('0')

  await first.getByRole('button', { name: '立即签到' }).click()
  await expect(first.getByText('已连续签到1天，继续加油哦~')).toBeVisible()
  await first.getByRole('button', { name: '确认' }).click()
  await expect(balance).toHaveText('10')
  await expect(first.getByRole('button', { name: '今日已签到' })).toBeVisible()

  await second.getByRole('button', { name: '立即签到' }).click()
  await expect(toasts(second)).toContainText(['今日已签到'])
  await expect(second.getByText('继续加油哦~')).toHaveCount(0)

  const task = first.getByRole('listitem').filter({ hasText: '关注一位新朋友' })
  await task.getByRole('button', { name: '去关注' }).click()
  await first
    .getByRole('button', { name: /^关注 / })
    .first()
    .click()
  await expect(first.getByText('已关注').first()).toBeVisible()
  await first.page().goBack()
  await task.getByRole('button', { name: '领取' }).click()
  await expect(first.getByText('+10星星')).toBeVisible()
  await first.page().goBack()
  await expect(task.getByRole('button', { name: '已领取' })).toBeVisible()
  await expect(balance).toHaveText('20')

  await first.page().goBack()
  await first.getByRole('button', { name: '收入/兑换记录' }).click()
  const changes = first.getByRole('listitem')
  await expect(changes.nth(0)).toContainText(/每日任务.*\+10 余额:20/)
  await expect(changes.nth(1)).toContainText(/签到.*\+10 余额:10/)
})

test('the level page opens at the own level and shows what stars can buy', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/user/level')
  const shelf = (name: string) => phone.getByRole('tabpanel', { name })
  await expect(shelf('超值卡券')).toContainText('心意券使用有效期7天300星星')
  await phone.getByRole('tab', { name: '限定装扮' }).click()
  await expect(shelf('限定装扮')).toContainText('流星进场特效使用有效期15天60星币')
  await expect(phone.getByText('进度25%差667点经验升级')).toBeAttached()
})

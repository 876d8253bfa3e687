import { htmlEncodeByRegExp } from '#contract/escaped'
import { textTo } from './chats'
import {
  chooseFiles,
  expect,
  holdBack,
  loseAnswer,
  openPage,
  permissions,
  press,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'
import type { Server } from './server'

/** What the operator sees of the newest task, which is then published. */
async function approve(server: Server) {
  const asked = (await server.desk('decisions', {})).filter(({ title }) => title === 'New task')
  const task = asked.find(({ lines }) => lines.join().includes('周末调查'))!
  await server.desk('decisions', { id: task.id, accept: true })
  return task
}

/** The notice that it is approved names it, too. */
const card = (phone: Phone) => phone.getByRole('main').getByRole('button', { name: '周末调查' })

test('a task with a picture is paid for once, and listed when it is approved', async ({
  openPhone,
  server,
}) => {
  const publisher = await server.signIn('linxiaoxi')
  const before = await publisher.balance()
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  await press(phone, '任务大厅')
  await expect(phone.getByText('立即赚').first()).toBeVisible()
  await press(phone, '快捷菜单', '发布')

  await phone.getByLabel('任务标题').fill('a')
  await press(phone, '申请发布')
  await expect(toasts(phone)).toContainText(['任务标题填写不正确'])
  await phone.getByLabel('任务标题').fill('周末调查')
  const nextYear = String(new Date().getFullYear() + 1)
  await phone.getByRole('button', { name: /^20\d\d-/ }).click()
  await press(phone, nextYear, '下一步', '确认')
  await phone.getByLabel('任务数量').fill('5')
  await phone.getByLabel('任务单价').fill('10')
  await press(phone, '申请发布')
  await expect(toasts(phone)).toContainText(['任务说明不能为空'])
  await phone.getByRole('textbox', { name: '请输入任务说明' }).fill('周末去哪里')
  await chooseFiles(phone.getByRole('button', { name: '插入图片' }), 'server/assets/pictures/camp.jpg')
  await expect(phone.getByRole('img', { name: '图像' })).toBeVisible()

  await loseAnswer(phone, 'task/addtask')
  await press(phone, '申请发布')
  await expect(toasts(phone)).toContainText(['网络'])
  await press(phone, '申请发布', '不用了')
  await expect(toasts(phone)).toContainText(['上次的已经成功'])
  await expect(phone.getByText('立即赚').first()).toBeVisible()
  await expect(card(phone)).toHaveCount(0)
  expect(await publisher.balance()).toBeCloseTo(before - 50)

  expect((await approve(server)).pictures).toHaveLength(1)
  await phone.getByRole('tab', { name: '最新发布' }).click()
  await expect(card(phone)).toContainText(/剩5个\s*立即赚/)
  await card(phone).click()
  await expect(phone.getByText(new RegExp(`^${nextYear}-`))).toBeVisible()
  await expect(phone.getByText('周末去哪里')).toBeVisible()
  await expect(phone.getByRole('img', { name: '图像' })).toBeVisible()
})

test('too little money leads to the recharge page, and the form keeps what it holds', async ({
  openPhone,
}) => {
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, '/pages/task/vq-task-add')
  await phone.getByLabel('任务标题').fill('周末调查')
  await phone.getByLabel('任务数量').fill('5')
  await phone.getByLabel('任务单价').fill('10')
  await phone.getByRole('textbox', { name: '请输入任务说明' }).fill('周末去哪里')
  await press(phone, '申请发布')
  await expect(phone.page().locator('[data-page="pages/user/recharge-pentacle"]')).toBeVisible()
  await phone.page().goBack()
  await expect(phone.getByText('周末去哪里')).toBeVisible()
})

test('the last place of a task goes to one of two who tap for it', async ({ openPhone, server }) => {
  const publisher = await server.signIn('linxiaoxi')
  await publisher.earn(10)
  await publisher.call('task/addtask', {
    task_title: '周末调查',
    task_number: '1',
    task_unit_money: '10',
    category_id: 2,
    category_memo: '',
    use_devices: 0,
    people_type: 0,
    settlement_time: 0,
    task_direction: htmlEncodeByRegExp('<p>周末去哪里</p>'),
  })
  await approve(server)

  const takers = [await openPhone('A', 'azhou'), await openPhone('B', 'xiayu')]
  for (const phone of takers) {
    await openPage(phone, '/pages/task/vq-task')
    await phone.getByRole('tab', { name: '砍价助力' }).click()
    await card(phone).click()
    await expect(phone.getByText(/赚[\d.]+星币/)).toBeVisible()
  }
  await Promise.all(takers.map((phone) => press(phone, '领取任务')))
  for (const phone of takers) await expect(toasts(phone)).toHaveText([/领取成功|任务已被领完/])
  const told = await Promise.all(takers.map((phone) => toasts(phone).innerText()))
  expect(told.toSorted()).toEqual(['任务已被领完', '领取成功'])
  // It is back on the list.
  await expect(card(takers[told.indexOf('领取成功')]!)).toContainText(/剩0个\s*进行中/)
  await expect(takers[told.indexOf('任务已被领完')]!.getByText('领取任务')).toBeVisible()
})

test('the back key waits until a task is taken, and leaves its list open', async ({ openPhone }) => {
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, '/pages/task/vq-task')
  await phone.getByText('立即赚').first().click()
  await expect(phone.getByText(/赚[\d.]+星币/)).toBeVisible()
  const answer = await holdBack(phone, 'task/claimtasks')
  await press(phone, '领取任务')
  await expect(phone.getByText('正在领取')).toBeVisible()
  await phone.page().goBack()
  answer()
  await expect(phone.getByText('进行中')).toHaveCount(1)
})

test('a notice that is tapped while a task is being taken opens above the list', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, '/pages/task/vq-task')
  await phone.getByText('立即赚').first().click()
  const answer = await holdBack(phone, 'task/claimtasks')
  await press(phone, '领取任务')
  await expect(phone.getByText('正在领取')).toBeVisible()
  const [mei, bo] = [await server.signIn('13912345678'), await server.signIn('azhou')]
  await bo.call('letter/chatadd', textTo(mei.userinfo.waste_id, '在吗'))
  await phone.getByRole('button', { name: '在吗' }).click()
  answer()
  await expect(phone.getByRole('heading', { name: bo.userinfo.nickname })).toBeVisible()
  await phone.page().goBack()
  await expect(phone.getByText('进行中')).toHaveCount(1)
})

test('a list goes on to its end, and a category without tasks says so', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/task/vq-task')
  await expect(phone.getByText('立即赚').first()).toBeVisible()
  await expect(async () => {
    await phone.page().mouse.wheel(0, 5000)
    await expect(phone.getByText('没有更多数据~')).toBeVisible({ timeout: 500 })
  }).toPass()
  await phone.getByRole('tab', { name: '砍价助力' }).click()
  await expect(phone.getByRole('heading', { name: '砍价助力' })).toBeInViewport()
  await expect(phone.getByText('没有更多数据~')).toHaveCount(0)
  await expect(phone.getByText('立即赚')).toHaveCount(0)
})

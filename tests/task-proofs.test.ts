import { htmlEncodeByRegExp } from '#contract/escaped'
import {
  chooseFiles,
  expect,
  loseAnswer,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  test as base,
  toasts,
} from './phones'
import type { SignedIn } from './server'

const mobile = '13912345678'

/** Whoever publishes tasks, and 阿舟, who earns 1.2 times what they cost. */
const test = base.extend<{
  publisher: SignedIn
  taker: SignedIn
  publish: (title: string) => Promise<string>
}>({
  publisher: async ({ server }, use) => use(await server.signIn(mobile)),
  taker: async ({ server }, use) => use(await server.signIn('azhou')),

  /** Publishes a task, and answers its code. */
  publish: async ({ server, publisher, taker }, use) => {
    await publisher.earn(100)
    await use(async (task_title) => {
      await publisher.call('task/addtask', {
        task_title,
        task_number: '2',
        task_unit_money: '10',
        category_id: 8,
        category_memo: '',
        use_devices: 0,
        people_type: 0,
        settlement_time: 0,
        task_direction: htmlEncodeByRegExp('<p>拍一张周末的照片</p>'),
      })
      const asked = await server.desk('decisions', {})
      const { id } = asked.find(({ lines }) => lines.some((line) => line.includes(task_title)))!
      await server.desk('decisions', { id, accept: true })
      return (await taker.call('task/tasklist', { orderby: 'createtime' })).data[0]!.task_code
    })
  },
})

/** Fetches the list anew. */
const showAll = (phone: Phone) => phone.getByRole('tab', { name: '全部' }).click()

async function writeProof(phone: Phone, text: string) {
  await press(phone.getByRole('listitem').first(), '填写完成证明')
  await phone.getByRole('textbox').fill(text)
}

/** From the own tasks to the proof that waits. */
async function openProof(phone: Phone) {
  await openPage(phone, '/pages/task/vq-task-record')
  await press(phone, '发布任务')
  await press(phone.getByRole('listitem').first(), '审核')
  await expect(phone.getByText('第1号任务者')).toBeVisible()
  await press(phone, '审核')
}

test('a proof is refused, handed in again and paid once', async ({
  openPhone,
  publisher,
  taker,
  publish,
}) => {
  await taker.call('task/claimtasks', { task_code: await publish('周末调查') })
  const before = await taker.balance()
  const his = await openPhone('B', 'azhou')
  await setDevice(his, { permissions })
  await openPage(his, '/pages/task/vq-task-record')
  const order = his.getByRole('listitem').first()
  await expect(order).toContainText('赚12星币')
  await writeProof(his, '')
  await chooseFiles(his.getByRole('button', { name: '插入图片' }), 'server/assets/pictures/my-cat.jpg')
  await expect(his.getByRole('textbox').getByRole('img')).toBeVisible()
  await press(his, '关闭')
  await writeProof(his, '拍好了')
  await loseAnswer(his, 'task/applycomplete')
  await press(his, '提交完成说明')
  await expect(toasts(his)).toContainText(['网络连接失败'])
  await press(his, '提交完成说明', '不用了')
  await expect(order).toContainText('待确认')

  const hers = await openPhone('A', mobile)
  await openProof(hers)
  await expect(hers.getByText('拍好了')).toBeVisible()
  await press(hers, '驳回')
  await hers.getByRole('textbox').fill('看不清楚')
  await press(hers, '提交驳回说明')
  await expect(hers.getByRole('listitem')).toContainText('未通过')

  await his.page().bringToFront()
  await showAll(his)
  await press(order, '原因')
  await expect(his.getByText('看不清楚')).toBeVisible()
  await expect(his.getByRole('button', { name: '通过' })).toBeHidden()
  await his.page().goBack()
  await writeProof(his, '重新拍了一张')
  await expect(his.getByText('可提交2次')).toBeVisible()
  await press(his, '提交完成说明')
  await expect(order).toContainText('待确认')

  await hers.page().bringToFront()
  await showAll(hers)
  await press(hers, '审核')
  await expect(hers.getByText('重新拍了一张')).toBeVisible()
  await hers.getByRole('button', { name: '通过' }).dblclick()
  await expect(hers.getByRole('listitem')).toContainText('已完成')
  expect(await taker.balance()).toBe(before + 12)
  expect(await publisher.balance()).toBe(80)

  await his.page().bringToFront()
  await openPage(his, '/pages/task/vq-task-ranking')
  await expect(his.getByRole('heading', { name: '我的排名 1' })).toBeVisible()
  await expect(his.getByText('已赚138星币', { exact: true })).toBeVisible()
})

test('who is barred proves no other task', async ({ openPhone, taker, publish }) => {
  for (const title of ['听一首歌', '周末调查'])
    await taker.call('task/claimtasks', { task_code: await publish(title) })
  const his = await openPhone('B', 'azhou')
  await openPage(his, '/pages/task/vq-task-record')
  await writeProof(his, '做完了')
  await press(his, '提交完成说明')
  await expect(his.getByRole('listitem').first()).toContainText('待确认')

  const hers = await openPhone('A', mobile)
  await openProof(hers)
  await press(hers, '禁止用户接单', '确定')
  await expect(toasts(hers)).toContainText(['已禁止该用户接单'])
  await expect(hers.getByText('第1号任务者')).toBeVisible()

  await his.page().bringToFront()
  await showAll(his)
  await press(his.getByRole('listitem').filter({ hasText: '听一首歌' }), '填写完成证明')
  await expect(toasts(his)).toContainText(['已被发布者拉黑,多次被拉黑将取消领取任务权限!'])
})

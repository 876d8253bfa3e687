import type { Server } from './server'
import { letters, openGroup, pullDown } from './chats'
import {
  chooseFiles,
  expect,
  openPage,
  type Phone,
  permissions,
  press,
  setDevice,
  test,
  toasts,
} from './phones'
import { speak } from './sound'

/** Its members among others: 林小溪, 沉默的鼓手 and 安安画画, whom somebody has just sent an order there. */
const group = '今晚开黑吗'

/** Signs a member in with an empty history, and answers the number of the group. */
async function startAfresh(server: Server, account: string) {
  const { call } = await server.signIn(account)
  const { data } = await call('letter/index', { page: 1, pagesize: 10 })
  const { session_code } = data.find(({ crowdinfo }) => crowdinfo?.crowd_name === group)!
  await call('letter/emptychat', { session_code })
  return { call, session_code }
}

const bubbles = (phone: Phone) => letters(phone).locator('p')

test('all members see at once what one of them writes, and hear it', async ({ openPhone }) => {
  const [hers, his, third] = [
    await openPhone('A', 'linxiaoxi'),
    await openPhone('B', 'chenmo'),
    await openPhone('C', 'anan'),
  ]
  for (const phone of [hers, his, third]) await openGroup(phone, group)
  const sounds: string[] = []
  for (const [name, phone] of Object.entries({ hers, his, third }))
    phone.page().on('request', (request) => request.url().includes('prompt-sound') && sounds.push(name))

  await hers.page().bringToFront()
  await hers.getByText('有爱评论～').click()
  await hers.getByRole('textbox').fill('<b>你好</b>')
  await hers.getByRole('button', { name: '表情' }).first().click()
  await hers.getByRole('button', { name: '微笑', exact: true }).click()
  await hers.getByRole('button', { name: '发送' }).first().click()
  for (const [phone, colour] of [
    [hers, 'rgb(0, 128, 255)'],
    [his, 'rgb(255, 255, 255)'],
    [third, 'rgb(255, 255, 255)'],
  ] as const) {
    await expect(bubbles(phone).last()).toHaveText('<b>你好</b>')
    await expect(bubbles(phone).last().getByAltText('[微笑]')).toBeVisible()
    await expect(bubbles(phone).last()).toHaveCSS('background-color', colour)
    await expect(bubbles(phone).getByText('你好')).toHaveCount(1)
  }
  await expect(hers.getByRole('textbox')).toBeHidden()
  expect(new Set(sounds)).toEqual(new Set(['his', 'third']))
  await hers.getByText('有爱评论～').click()
  await expect(hers.getByRole('textbox')).toHaveValue('')
})

test('a member who is elsewhere gets a notice, which opens the group', async ({ openPhone, server }) => {
  const { call, session_code } = await startAfresh(server, 'chenmo')
  const phone = await openPhone('A', 'linxiaoxi')
  await call('letter/crowdchatadd', { session_code, memo: '排练完了，来吗？' })
  const notice = phone.getByRole('button', { name: group })
  await expect(notice).toContainText('沉默的鼓手: 排练完了，来吗？')
  await notice.click()
  await expect(phone.getByRole('heading', { name: group })).toBeVisible()
  await expect(bubbles(phone).last()).toHaveText('排练完了，来吗？')

  // Nobody reads what comes under another page.
  await openPage(phone, '/pages/set/rule?code=policy')
  await call('letter/crowdchatadd', { session_code, memo: '带上吉他' })
  await expect(notice).toContainText('带上吉他')
  await phone.page().goBack()
  await expect(bubbles(phone).last()).toHaveText('带上吉他')
  await expect(phone.getByText('沉默的鼓手: 带上吉他')).toBeHidden()
})

test('pulling brings the older letters of all members, each once', async ({ openPhone, server }) => {
  const [mei, bo] = [await startAfresh(server, 'linxiaoxi'), await startAfresh(server, 'chenmo')]
  const texts = Array.from({ length: 23 }, (_, count) => `第${count + 1}封`)
  for (const [count, memo] of texts.entries())
    await (count % 2 ? mei : bo).call('letter/crowdchatadd', { session_code: mei.session_code, memo })

  const phone = await openPhone('A', 'linxiaoxi')
  await openGroup(phone, group)
  for (const shown of [10, 20, 23]) {
    await expect(bubbles(phone)).toHaveText(texts.slice(-shown))
    await pullDown(phone)
  }
  await expect(phone.getByText('下拉加载更多')).toBeHidden()
})

test('a picture takes along the text that was begun, and a voice clip does not', async ({
  openPhone,
  server,
}) => {
  await startAfresh(server, 'linxiaoxi')
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  await openGroup(phone, group)
  await phone.getByText('有爱评论～').click()
  await phone.getByRole('textbox').fill('我的猫')
  await phone.page().goBack()
  await phone.getByRole('button', { name: '更多' }).click()
  await chooseFiles(phone.getByRole('button', { name: '相册' }), 'server/assets/pictures/my-cat.jpg')
  await expect(letters(phone)).toHaveCount(1)
  await expect(letters(phone)).toContainText('我的猫')
  await expect(letters(phone).getByRole('button', { name: '查看图片' })).toBeVisible()

  await phone.getByText('有爱评论～').click()
  await phone.getByRole('textbox').fill('可爱吧')
  await phone.page().goBack()
  await phone.getByRole('button', { name: '说话' }).click()
  await speak(phone.getByText('按住说话'), 1)
  await expect(letters(phone)).toHaveCount(2)
  await expect(bubbles(phone)).toHaveText(['我的猫'])
  await phone.getByRole('button', { name: '打字' }).click()
  await phone.getByText('可爱吧').click()
  await press(phone, '发送')
  await expect(bubbles(phone)).toHaveText(['我的猫', '可爱吧'])
})

test('an order in a group is for its mentor to take, and all see that it was taken', async ({
  openPhone,
}) => {
  const [hers, mentor] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'anan')]
  for (const phone of [hers, mentor]) await openGroup(phone, group)
  const order = (phone: Phone) => letters(phone).filter({ hasText: 'NO:' })

  await order(hers).getByRole('button', { name: '接受' }).click()
  await expect(toasts(hers)).toHaveText(['只有接单的导师可以操作'])
  await order(mentor).getByRole('button', { name: '接受' }).click()
  await expect(bubbles(hers).last()).toHaveText(/^单号:\d+已接单~$/)
  await expect(order(hers)).toContainText('已接单')
})

test('a double tap opens what a tap opens', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openGroup(phone, group)
  for (const [button, opened] of [
    ['更多', '相册'],
    ['群聊信息', '退出群聊'],
  ] as const) {
    await phone.getByRole('button', { name: button, exact: true }).dblclick()
    await expect(phone.getByText(opened)).toBeVisible()
    await phone.page().goBack()
    await expect(phone.getByText(opened)).toBeHidden()
  }
})

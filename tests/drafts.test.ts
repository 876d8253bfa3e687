import { letters, openChat } from './chats'
import {
  chooseFiles,
  expect,
  loseAnswer,
  openPage,
  permissions,
  press,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'

async function restart(phone: Phone) {
  await phone.page().reload()
  await expect(phone.getByText('林小溪').first()).toBeVisible()
}

test('a post outlives the back key and a restart, until it is published', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  await openPage(phone, '/pages/square/square')
  const openEditor = () => openPage(phone, '/pages/publish/publish')
  const text = phone.getByRole('textbox')
  const picture = phone.getByRole('button', { name: '查看图片' })

  await openEditor()
  await text.click()
  await phone.page().keyboard.type('#爬山#  周六出发')
  await press(phone, '关闭')
  await chooseFiles(
    phone.getByRole('button', { name: '添加图片' }),
    'server/assets/pictures/morning-hills.jpg',
  )
  await expect(picture).toBeVisible()
  await phone.page().goBack()
  await openEditor()
  await expect(text).toHaveText('#爬山#  周六出发', { useInnerText: true })
  await restart(phone)
  await openPage(phone, '/pages/square/square')
  await openEditor()
  await expect(text).toContainText('周六出发')
  await expect(picture).toBeVisible()

  await press(phone, '发布')
  await expect(phone.locator('article.post').first()).toContainText('周六出发')
  await openEditor()
  await expect(text).toHaveText('')
  await expect(picture).toHaveCount(0)
})

test('a task comes back with its formatted text, and is paid once if its answer got lost before', async ({
  openPhone,
  server,
}) => {
  const publisher = await server.signIn('linxiaoxi')
  const before = await publisher.balance()
  const phone = await openPhone('A', 'linxiaoxi')
  const open = () => openPage(phone, '/pages/task/vq-task-add')
  await open()
  await phone.getByLabel('任务标题').fill('周末调查')
  await phone.getByLabel('任务数量').fill('5')
  await phone.getByLabel('任务单价').fill('10')
  const text = phone.getByRole('textbox', { name: '请输入任务说明' })
  await text.click()
  await press(phone, '居中', '粗体')
  await phone.page().keyboard.type('周末去哪里')
  await loseAnswer(phone, 'task/addtask')
  await press(phone, '申请发布')
  await expect(toasts(phone)).toContainText(['网络'])

  await restart(phone)
  await open()
  await expect(phone.getByLabel('任务标题')).toHaveValue('周末调查')
  await expect(text.getByText('周末去哪里')).toHaveCSS('text-align', 'center')
  await expect(text.locator('strong')).toHaveText('周末去哪里')
  await press(phone, '申请发布', '不用了')
  await expect(toasts(phone)).toContainText(['上次的已经成功'])
  expect(await publisher.balance()).toBeCloseTo(before - 50)
})

test('each conversation keeps its own letter', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const [azhou, miantuan] = [await server.signIn('azhou'), await server.signIn('miantuan')]
  const letter = phone.getByRole('textbox')
  await openChat(phone, miantuan.userinfo)
  await phone.getByText('有爱评论～').click()
  await letter.fill('周六一起去')
  await restart(phone)
  await openChat(phone, azhou.userinfo)
  await phone.getByText('有爱评论～').click()
  await expect(letter).toHaveValue('')
  await phone.page().goBack()
  await phone.page().goBack()

  await openChat(phone, miantuan.userinfo)
  await phone.getByText('周六一起去').click()
  await expect(letter).toHaveValue('周六一起去')
  await press(phone, '发送')
  await expect(phone.getByRole('article')).toContainText(['周六一起去'])
  await expect(phone.getByText('有爱评论～')).toBeVisible()
})

test('a draft that is open twice is one, and sent once', async ({ openPhone, server }) => {
  const { userinfo } = await server.signIn('miantuan')
  const [phone, window] = [await openPhone('A', 'linxiaoxi'), await openPhone('A', 'linxiaoxi')]
  const letter = (place: Phone) => place.getByRole('textbox')
  const editor = (place: Phone) => place.locator('[contenteditable]')

  for (const place of [phone, phone, window]) await openChat(place, userinfo)
  await phone.getByText('有爱评论～').click()
  await letter(phone).fill('周六一起去')
  await window.getByText('周六一起去').click()
  await letter(window).fill('周日一起去')
  await press(window, '发送')
  await expect(letters(window)).toContainText(['周日一起去'])
  await expect(letter(phone)).toHaveValue('')
  await phone.page().goBack()
  await phone.page().goBack()
  await expect(phone.getByText('有爱评论～')).toBeVisible()

  for (const place of [phone, window]) await openPage(place, '/pages/publish/publish')
  await editor(phone).click()
  await phone.page().keyboard.type('#爬山#  周六出发')
  await expect(editor(window)).toHaveText('#爬山#  周六出发', { useInnerText: true })
  await editor(window).click()
  await window.page().keyboard.press('End')
  await window.page().keyboard.type('，带上水')
  await expect(editor(phone)).toHaveText('#爬山#  周六出发，带上水', { useInnerText: true })
  await press(window, '发布')
  await expect(editor(phone)).toHaveText('')
})

test('the place of a post can be taken off, and doesn’t wait for the next one', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  const openEditor = () => openPage(phone, '/pages/publish/publish')
  const city = phone.getByText('杭州市')
  await openEditor()
  await phone.getByRole('textbox').fill('在湖边')
  await press(phone, '你在哪里', '确定')
  await expect(city).toBeVisible()
  await press(phone, '移除位置')
  await expect(city).toBeHidden()

  await press(phone, '你在哪里', '确定')
  await expect(city).toBeVisible()
  await phone.page().goBack()
  await openEditor()
  await expect(phone.getByRole('textbox')).toHaveText('在湖边')
  await expect(city).toBeHidden()

  // It is the same post without it, also to the phone.
  await press(phone, '你在哪里', '确定')
  await loseAnswer(phone, 'article/createsay')
  await press(phone, '发布')
  await expect(toasts(phone)).toContainText(['网络'])
  await restart(phone)
  await openEditor()
  await press(phone, '发布', '不用了')
  await expect(phone.getByText('林小溪').first()).toBeVisible()
})

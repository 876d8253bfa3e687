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

const square = '/pages/square/square'
const posts = (phone: Phone) => phone.locator('article.post')

async function openEditor(phone: Phone) {
  await setDevice(phone, { permissions })
  await openPage(phone, '/pages/publish/publish')
  const editor = phone.getByRole('textbox')
  await editor.click()
  return editor
}

/** Writes a word as an input method does: letters first, which the chosen characters replace. */
async function compose(phone: Phone, letters: string, word: string) {
  const input = await phone.page().context().newCDPSession(phone.page())
  for (let typed = 1; typed <= letters.length; typed++) {
    const cursor = { selectionStart: typed, selectionEnd: typed }
    await input.send('Input.imeSetComposition', { text: letters.slice(0, typed), ...cursor })
  }
  await input.send('Input.insertText', { text: word })
}

test('a post about a topic is published once and stands first on the square of others', async ({
  openPhone,
}) => {
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await hers.page().bringToFront()
  await openPage(hers, square)
  await expect(posts(hers).first()).toBeVisible()
  const editor = await openEditor(hers)
  const { keyboard } = hers.page()
  await keyboard.type('## 周六出发')
  for (const _ of '# 周六出发') await keyboard.press('ArrowLeft')
  await compose(hers, 'pa', '爬')
  await expect(editor.getByText('#爬#', { exact: true })).toHaveCSS('color', 'rgb(37, 209, 208)')
  await compose(hers, 'shan', '山')
  await expect(editor).toHaveText('#爬山# 周六出发')
  await expect(hers.getByText('创建话题')).toBeVisible()
  await press(hers, '关闭')
  await chooseFiles(
    hers.getByRole('button', { name: '添加图片' }),
    'server/assets/pictures/morning-hills.jpg',
  )
  await expect(hers.getByRole('button', { name: '查看图片' })).toBeVisible()

  await loseAnswer(hers, 'article/createsay')
  await press(hers, '发布')
  await expect(toasts(hers)).toContainText(['网络'])
  await press(hers, '发布', '不用了')
  await expect(posts(hers).first()).toContainText('#爬山# 周六出发')
  await expect(posts(hers).filter({ hasText: '#爬山#' })).toHaveCount(1)

  await his.page().bringToFront()
  await openPage(his, square)
  const post = posts(his).first()
  await expect(post).toContainText('刚刚推荐')
  await expect(post).toContainText('#爬山# 周六出发')
  await post.getByRole('link', { name: '#爬山#' }).click()
  await expect(his.getByRole('heading', { name: '#爬山#' })).toBeVisible()
  await expect(posts(his)).toHaveCount(1)
  await expect(posts(his)).toContainText('周六出发')
  await expect(posts(his)).toContainText('0评论 | 1喜欢 | 0礼物')
})

test('a chosen topic is there once, and the user goes on writing behind it', async ({
  openPhone,
  server,
}) => {
  const { call } = await server.signIn('linxiaoxi')
  const { data } = await call('article/catelist', { title: '', recommend: 1 })
  const { title } = data[0]!
  const phone = await openPhone('A', 'linxiaoxi')
  const editor = await openEditor(phone)
  const topic = phone.getByRole('button', { name: `#${title}`, exact: true })
  await topic.click()
  await expect(editor).toBeFocused()
  await phone.page().keyboard.type('一起去')
  await expect(editor).toHaveText(`#${title}# 一起去`)
  await topic.click()
  await expect(editor).toHaveText(`#${title}# 一起去`)
})

test('typed markup reaches everybody as the same characters', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, square)
  await openEditor(phone)
  await press(phone, '发布')
  await expect(toasts(phone)).toContainText(['请输入内容!'])
  await phone.getByRole('textbox').click()
  await phone.page().keyboard.type('3 < 5 & <b>')
  await press(phone, '发布')
  await expect(posts(phone).first()).toContainText('3 < 5 & <b>')
})

test('a short video is seen by its uploader at once, and by others once the operator allows it', async ({
  openPhone,
  server,
}) => {
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await hers.page().bringToFront()
  await setDevice(hers, { permissions })
  await openPage(hers, '/pages/publish/addvideo')
  const upload = hers.getByRole('button', { name: '上传视频' })
  await chooseFiles(upload, 'server/assets/videos/sunset-sail.mp4')
  await expect(hers.getByRole('button', { name: '播放视频' })).toBeVisible()
  const title = hers.getByPlaceholder('请输入视频标题')
  await title.fill('十五个字的标题还在允许的长度内吗')
  await press(hers, '确认发布')
  await expect(toasts(hers)).toContainText(['标题长度超出，请修改!'])
  await title.fill('十五个字的标题还在允许的长度内')
  await press(hers, '确认发布')
  await expect(toasts(hers)).toContainText(['标题长度超出，请修改!', '提交成功,审核中..'])

  const video = (phone: Phone) => phone.getByRole('button', { name: '十五个字的标题还在允许的长度内' })
  const openVideos = async (phone: Phone) => {
    await openPage(phone, square)
    await press(phone.getByRole('navigation'), '视频')
    await expect(phone.getByRole('listitem').first()).toBeVisible()
  }
  await openVideos(hers)
  await expect(video(hers)).toBeVisible()
  await his.page().bringToFront()
  await openVideos(his)
  await expect(video(his)).toHaveCount(0)
  const [decision] = await server.desk('decisions', {})
  await server.desk('decisions', { id: decision!.id, accept: true })
  await openVideos(his)
  await expect(video(his)).toBeVisible()
})

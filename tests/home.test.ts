import { expect, holdBack, moveFinger, openPage, type Phone, press, test, toasts } from './phones'

async function openHome(phone: Phone) {
  await press(phone, '首页')
  await expect(phone.getByRole('button', { name: 'Wenlo交友' })).toBeVisible()
}

test('each tile leads where it says', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  for (const [tile, path] of [
    ['Wenlo交友', 'pages/room/soundroomchat'],
    ['小纸条 随机开聊', 'pages/service/paper'],
    ['嗨个歌 以歌会友', 'pages/room/soundroomchat'],
    ['休闲玩', 'pages/games/xiaoxiaole'],
    ['许愿星', 'pages/service/wish'],
    ['图片集', 'pages/service/photos'],
    ['地图聊', 'pages/service/maptalk'],
  ] as const) {
    await openPage(phone, '/pages/service/homepage')
    await press(phone, tile)
    await expect(phone.page().locator(`[data-page="${path}"]`).last()).toBeVisible()
  }
})

test('a group that somebody opens is found by its mood, and joined', async ({ openPhone }) => {
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await openHome(hers)
  await hers.getByRole('button', { name: '点击创群' }).click()
  await hers.getByRole('textbox', { name: '群名称' }).fill('江边唱歌')
  await hers.getByRole('textbox', { name: '群描述' }).fill('风很大，声音会飘过去')
  await hers.getByText('请选择标签').click()
  await hers.getByRole('checkbox', { name: '唱歌' }).click()
  await hers.page().goBack()
  await press(hers, '所属地区', '确认', '申请创建')
  await expect(toasts(hers)).toContainText(['群聊创建成功'])
  const group = (phone: Phone) => phone.getByRole('button', { name: '江边唱歌' })
  await expect(group(hers)).toHaveCount(1)

  await openHome(his)
  await press(his, '唱歌')
  await expect(his.getByRole('button', { name: '武汉过早团' })).toHaveCount(0)
  await group(his).click()
  const details = his.getByRole('dialog')
  await expect(details).toContainText('江边唱歌(1)')
  await expect(details.getByRole('listitem')).toHaveText(['林小溪'])
  await expect(details.getByRole('img', { name: '群主' })).toBeVisible()
  await press(details, '申请加入')
  await expect(toasts(his)).toContainText(['加入成功'])
  await expect(details).toBeHidden()
  await group(his).click()
  await expect(details).toContainText('江边唱歌(2)')
  await press(details, '申请加入')
  await expect(toasts(his)).toContainText(['你已在该群聊中'])
  await expect(details).toBeHidden()

  // A second tap on a mood takes it back, and so does the chip that stands for all.
  for (const chip of ['唱歌', '人气']) {
    await press(his, chip)
    await expect(his.getByRole('button', { name: '武汉过早团' })).toBeVisible()
    await press(his, '唱歌')
    await expect(his.getByRole('button', { name: '武汉过早团' })).toHaveCount(0)
  }
})

test('of two groups the one that was tapped last opens', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openHome(phone)
  const letThrough = await holdBack(phone, 'letter/crowdinfo', 1)
  for (const name of ['周六看银河', '武汉过早团']) await phone.getByRole('button', { name }).click()
  const details = phone.getByRole('dialog')
  await expect(details).toContainText('武汉过早团')
  const late = phone.page().waitForResponse('**/letter/crowdinfo*')
  letThrough()
  await (await late).finished()
  await expect(details).toContainText('武汉过早团')
})

test('mentors are those of the chosen game, and a tap opens one', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openHome(phone)
  await press(phone, '电竞', '个人', '荒岛求生')
  const mentors = phone.getByRole('article').getByRole('heading')
  await expect(mentors).toHaveText(['沐晴', '北辰'])
  await press(phone, '极速弯道')
  await expect(mentors).toHaveText(['一帆风顺', '果果不吃辣'])
  await mentors.first().click()
  await expect(phone.page().locator('[data-page="pages/user/apply-mentor"]')).toBeVisible()
  await expect(phone.getByText('车神')).toBeVisible()
  await phone.page().goBack()

  await press(phone, '语音室')
  await phone.getByText('弯道不减速').click()
  await expect(phone.getByText('ID:60008')).toBeVisible()
})

test('a game is found among all, and its host and a playmate are a tap away', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  const page = phone.page()
  await openHome(phone)
  await press(phone, '电竞', '全部游戏')
  await press(phone.getByRole('dialog'), '自走棋盘')
  await expect(phone.getByRole('dialog')).toBeHidden()
  await expect(phone.getByText('落子无悔')).toBeVisible()
  await expect(phone.getByRole('button', { name: '自走棋盘', exact: true })).toBeInViewport()

  await press(phone, '语音竞单 专人接待')
  await expect(page.locator('[data-page="pages/room/soundroom"]')).toBeVisible()
  await page.goBack()
  await press(phone, '一键安排 快速反应')
  await expect(page.locator('[data-page="pages/service/matching"]')).toBeVisible()
})

test('pulling the page brings new groups, but a finger on a popup does not pull', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'azhou')
  await openHome(phone)
  await expect(phone.getByRole('button', { name: '武汉过早团' })).toBeVisible()
  const { call } = await server.signIn('linxiaoxi')
  await call('letter/createcrowd', {
    title: '江边唱歌',
    describe: '风很大，来唱',
    label_ids: [{ id: 1 }],
    crowd_labels_ids: '1',
    area_code: '420103',
    address: '',
    province_name: '',
    city_name: '',
    area_name: '',
    purchase_id: 'a',
  })
  let asked = 0
  phone.page().on('request', (request) => (asked += Number(request.url().includes('letter/crowdlist'))))
  const pull = () => moveFinger(phone, { x: 195, y: 350 }, { x: 195, y: 650 })

  await press(phone, '搜索群聊')
  await phone.getByRole('button', { name: '重置' }).click({ trial: true })
  await pull()
  await press(phone, '关闭')
  await expect(phone.getByRole('dialog')).toBeHidden()
  await pull()
  await expect(phone.getByRole('button', { name: '江边唱歌' })).toBeVisible()
  expect(asked).toBe(1)
})

import {
  chooseFiles,
  expect,
  holdBack,
  loseAnswer,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  test,
  toasts,
} from './phones'

const lake = { latitude: 30.2525, longitude: 120.1489 }
/** Two kilometres away. */
const north = { ...lake, latitude: 30.2705 }

/** Opens the map on a phone that is at a place, and waits for somebody who is around. */
async function openMap(phone: Phone, place = lake, around = '林小溪') {
  await setDevice(phone, { permissions })
  await phone.page().context().setGeolocation(place)
  await openPage(phone, '/pages/service/maptalk')
  await expect(marker(phone, around)).toBeAttached()
}

/** Somebody on the map. */
const marker = (phone: Phone, name: string) => phone.getByRole('button', { name, exact: true })
/** What somebody says there. */
const message = (phone: Phone, title: string) => phone.getByRole('button', { name: title })

async function comment(phone: Phone, text: string, emoji: string) {
  await phone.getByRole('textbox').fill(text)
  await press(phone, '表情', emoji)
  await phone.getByRole('button', { name: '发送' }).first().click()
}

test('a message is published at a place, and liked and answered by whoever is around', async ({
  openPhone,
}) => {
  const [hers, his] = [await openPhone('A', 'nannan'), await openPhone('B', 'azhou')]
  await openMap(his, north)
  await press(his, '💬')
  await his.getByLabel('标题').fill('ab')
  const send = his.getByRole('button', { name: '确认发布' })
  // It rests for three seconds only.
  await Promise.all([expect(send).toBeDisabled(), send.click()])
  await expect(toasts(his)).toContainText(['信息标题需要超过2个字!'])

  await his.getByLabel('标题').fill('一起爬山')
  await press(his, '运动')
  await his.getByText('请选择标签').click()
  await his.getByRole('checkbox', { name: '旅行' }).click()
  await his.page().goBack()
  await chooseFiles(his.getByRole('button', { name: '添加图片' }), 'server/assets/pictures/my-cat.jpg')
  await expect(his.getByRole('button', { name: '删除图片' })).toBeVisible()
  await his.getByLabel('描述').fill('周六早上六点，北高峰脚下见')
  await press(his, '确认发布')
  await expect(message(his, '运动 一起爬山')).toBeVisible()

  await openMap(hers)
  await message(hers, '运动 一起爬山').click()
  await expect(hers.getByText('周六早上六点')).toBeVisible()
  await expect(hers.getByRole('listitem').filter({ hasText: '旅行' })).toBeVisible()
  await hers.getByRole('button', { name: '喜欢' }).click()
  const like = hers.getByRole('button', { name: '喜欢' })
  await expect(like).toHaveText('1')
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await hers.getByRole('button', { name: '评论' }).click()
  await hers.getByText('有爱评论').click()
  await comment(hers, '算我一个', '微笑')
  await expect(hers.getByText('1条评论')).toBeVisible()

  await message(his, '运动 一起爬山').click()
  await expect(his.getByRole('button', { name: '喜欢' })).toHaveText('1')
  await his.getByRole('button', { name: '评论' }).click()
  await press(his, '回复')
  await comment(his, '不见不散', '微笑')
  await expect(his.getByText('2条评论')).toBeVisible()
  await expect(his.getByRole('article').last()).toContainText('作者')
})

test('two at the same place see each other', async ({ openPhone }) => {
  const plateau = { latitude: 29.65, longitude: 91.12 }
  const [hers, his] = [await openPhone('A', 'nannan'), await openPhone('B', 'azhou')]
  await openMap(hers, plateau, '喃喃读诗')
  await openMap(his, plateau, '喃喃读诗')
  await expect(marker(his, '阿舟在路上')).toHaveCount(0)
  await hers.page().goBack()
  await openMap(hers, plateau, '阿舟在路上')
  await expect(marker(hers, '喃喃读诗')).toHaveCount(0)
})

test('a message stands where its author has marked the map, and near them without a mark', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'azhou')
  await openMap(phone)
  const { call } = await server.signIn('nannan')
  const publish = async (title: string) => {
    await press(phone, '💬')
    await phone.getByLabel('标题').fill(title)
    await phone.getByLabel('描述').fill('有人一起吗')
    await press(phone, '确认发布')
    await expect(message(phone, title)).toBeVisible()
    return call('map/detail', { ta_waste_id: 100_002 })
  }
  const near = await publish('就在附近')
  expect(near.latitude).toBeCloseTo(lake.latitude, 2)

  await press(phone, '标注')
  await phone.getByRole('group', { name: '地图' }).click({ position: { x: 195, y: 150 } })
  await expect(marker(phone, '阿舟在路上的标注')).toBeVisible()
  const marked = await publish('北边见面')
  // Some 270 px further north.
  expect(marked.latitude - near.latitude).toBeCloseTo(0.04, 2)

  // It stays the same message when its draft comes back without the mark.
  await press(phone, '💬')
  await phone.getByLabel('标题').fill('明天也在')
  await phone.getByLabel('描述').fill('有人一起吗')
  await loseAnswer(phone, 'map/addinfo')
  await press(phone, '确认发布')
  await expect(toasts(phone)).toContainText(['网络'])
  await phone.page().reload()
  await expect(phone.getByText('阿舟在路上').first()).toBeVisible()
  await openMap(phone)
  await press(phone, '💬', '确认发布', '不用了')
  await expect(phone.getByRole('heading', { name: '发布信息' })).toBeHidden()
})

test('whoever keeps the place to themselves sees nobody, and can still write', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/service/maptalk')
  await press(phone, '取消')
  await press(phone, '💬')
  await expect(phone.getByRole('heading', { name: '发布信息' })).toBeVisible()
  await press(phone, '关闭')
  await expect(marker(phone, '林小溪')).toHaveCount(0)
})

test('a like goes to the message that was tapped last, whatever comes late', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'azhou')
  await openMap(phone)
  const letThrough = await holdBack(phone, 'map/detail', 1)
  await message(phone, '西湖边看日落').click()
  await message(phone, '桂花米糕试吃').click()
  await expect(phone.getByRole('heading', { name: '桂花米糕试吃' })).toBeVisible()
  const late = phone.page().waitForResponse('**/api/map/detail')
  letThrough()
  await late
  await phone.getByRole('button', { name: '喜欢' }).click()
  await expect(phone.getByRole('button', { name: '喜欢' })).toHaveText('1')
  const { call, userinfo } = await server.signIn('miantuan')
  expect(await call('map/detail', { ta_waste_id: userinfo.waste_id })).toMatchObject({
    title: '桂花米糕试吃',
    thumb_number: 1,
  })
})

test('taps mark places while that is on, each a way to the own card', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openMap(phone)
  const marks = marker(phone, '阿舟在路上的标注')
  const tapMap = (x: number, y: number) =>
    phone.getByRole('group', { name: '地图' }).click({ position: { x, y } })
  await tapMap(60, 200)
  await press(phone, '标注')
  await tapMap(60, 250)
  await expect(marks).toHaveCount(1)
  await tapMap(200, 150)
  await expect(marks).toHaveCount(2)
  await press(phone, '📍')
  await marks.first().click()
  await expect(phone.getByRole('heading', { name: '阿舟在路上' })).toBeVisible()
  await phone.page().goBack()
  await press(phone, '⚙')
  await expect(toasts(phone)).toContainText(['功能未开启!'])
})

import { letters } from './chats'
import {
  chooseFiles,
  expect,
  holdBack,
  loseAnswer,
  moveFinger,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  test,
  toasts,
} from './phones'

/** The card on top of the pile. */
const top = (phone: Phone) => phone.locator('article:not([inert])')

const choose = (phone: Phone, item: '筛选' | '刷新') => press(phone, '快捷菜单', item)

test('a new photo is found on the wall, and a gift opens the chat with whom it shows', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  await bo.earn(50)
  await mei.call('ucenter/atlas', { atlas: [] })
  // Nobody else keeps it a secret.
  await mei.call('ucenter/infochange', { gender: 0 })
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await setDevice(hers, { permissions })
  await hers.getByRole('button', { name: '写真' }).first().click()
  await expect(hers.getByText('还没有照片')).toBeVisible()
  await chooseFiles(hers.getByRole('button', { name: '上传' }), 'server/assets/pictures/my-cat.jpg')
  await expect(top(hers)).toBeVisible()
  await expect.poll(() => mei.call('ucenter/photos', {})).toHaveLength(1)

  await press(his, '首页', '图片集')
  await expect(top(his)).toBeVisible()
  await choose(his, '筛选')
  await press(his, '保密', '确定', '取消')
  const games = mei.userinfo.card.map(({ category }) => category.title)
  await expect(top(his).getByRole('listitem')).toHaveText(['杭州市', '浙江大学', '白羊座', ...games])
  const [photo] = await mei.call('ucenter/photos', {})
  await expect(top(his).locator('img')).toHaveAttribute('src', photo!.image)

  await press(his, '打招呼', '聊Ta')
  await expect(letters(his)).toHaveCount(1)
  await expect(letters(his)).toContainText('小情书')
  await press(hers, '返回')
  await hers.getByRole('button', { name: '消息' }).click()
  await expect(hers.locator('[data-session]').filter({ hasText: '阿舟在路上' })).toBeVisible()
})

test('a refresh beyond the free one is paid once, and its people come to the top', async ({
  openPhone,
  server,
}) => {
  const bo = await server.signIn('azhou')
  await bo.earn(10)
  const before = await bo.balance()
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/service/photos')
  const firstOfDay = await top(phone).innerText()
  await choose(phone, '刷新')
  await expect(top(phone)).not.toHaveText(firstOfDay, { useInnerText: true })
  const liked = await top(phone).innerText()
  await press(phone, '喜欢')
  await expect(top(phone)).not.toHaveText(liked, { useInnerText: true })
  const known = await top(phone).innerText()

  await choose(phone, '刷新')
  await expect(phone.getByText('今日刷新次数已用完!')).toBeVisible()
  await loseAnswer(phone, 'ucenter/atlasrefresh')
  await press(phone, '继续')
  await expect(toasts(phone)).toContainText(['网络连接失败'])
  await choose(phone, '刷新')
  await expect(top(phone)).not.toHaveText(known, { useInnerText: true })
  expect(await bo.balance()).toBe(before - 2)

  // They are there again later that day, without another question to the server.
  const shown = await top(phone).innerText()
  await phone.page().goBack()
  await holdBack(phone, 'ucenter/atlasindex')
  await openPage(phone, '/pages/service/photos')
  await expect(top(phone)).toHaveText(shown, { useInnerText: true })
})

test('the photo on top is deleted, and the newest state is saved last', async ({ openPhone, server }) => {
  const mei = await server.signIn('linxiaoxi')
  const [camp, lake, peaks] = ['camp', 'red-lake', 'snow-peaks'].map((name) => ({
    image: `${server.address}/oss/pictures/${name}.jpg`,
  })) as [{ image: string }, { image: string }, { image: string }]
  await mei.call('ucenter/atlas', { atlas: [camp, lake, peaks] })
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  await openPage(phone, '/pages/service/photos-template')
  const picture = top(phone).locator('img')
  const saved = async () => (await mei.call('ucenter/photos', {})).map(({ image }) => image)

  await expect(picture).toHaveAttribute('src', camp.image)
  await moveFinger(phone, { x: 100, y: 400 }, { x: 300, y: 420 })
  await expect(picture).toHaveAttribute('src', lake.image)

  const letThrough = await holdBack(phone, 'ucenter/atlas')
  await chooseFiles(phone.getByRole('button', { name: '上传' }), 'server/assets/pictures/my-cat.jpg')
  await expect(picture).not.toHaveAttribute('src', lake.image)
  const added = (await picture.getAttribute('src'))!
  await press(phone, '删除', '取消')
  await expect(picture).toHaveAttribute('src', added)
  await press(phone, '删除', '确定')
  await expect(picture).toHaveAttribute('src', lake.image)
  await press(phone, '删除', '确定')
  await expect(picture).toHaveAttribute('src', peaks.image)
  letThrough()
  await expect.poll(saved).toEqual([camp.image, peaks.image])
  expect(added).toContain('/oss/')

  // What was thrown off is in the set still.
  await press(phone, '删除', '确定')
  await expect(picture).toHaveAttribute('src', camp.image)
})

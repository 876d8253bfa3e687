import {
  expect,
  loseAnswer,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  tapMoving,
  test,
  toasts,
} from './phones'
import { lines, tap } from './rooms'
import { speak } from './sound'

const newcomer = '13912340001'
/** Wishes of the sample world. */
const SEEDED = 30

/** The faces in the sky, the newest wish first. */
const faces = (phone: Phone) => phone.getByRole('button', { name: /的愿望$/ })

async function openNewest(phone: Phone, author: string) {
  await phone.page().bringToFront()
  await expect(faces(phone).first()).toHaveAccessibleName(`${author}的愿望`)
  await tapMoving(faces(phone).first())
}

/** Writes to the others on the wall. */
async function say(phone: Phone, text: string) {
  await tap(phone, '聊聊～')
  await phone.getByRole('textbox').fill(text)
  await phone.getByRole('button', { name: '发送' }).first().click()
}

test('a wish floats in the sky, where all read or hear it and only its author deletes it', async ({
  openPhone,
}) => {
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  for (const phone of [hers, his]) {
    await setDevice(phone, { permissions })
    await openPage(phone, '/pages/service/wish')
    await expect(faces(phone)).toHaveCount(SEEDED)
  }

  await tap(hers, '许愿', '发送')
  await expect(toasts(hers)).toContainText(['请输入你的愿望！'])
  await press(hers, '点击输入文字')
  await hers.getByRole('textbox').fill('和你<b>看海</b>[微笑]')
  await press(hers, '表情', 'GIF')
  await hers.getByRole('button', { name: '选择图片' }).first().click()
  // Between that of the form and that of the emoji panel.
  const send = hers.getByRole('button', { name: '发送' }).nth(1)
  await send.click()
  await expect(toasts(hers)).toContainText(['愿望里只能写文字和表情！'])
  await press(hers, '移除图片')
  await send.click()
  await expect(hers.getByRole('textbox')).toBeHidden()
  // Whoever taps again after a lost answer has one wish.
  await loseAnswer(hers, 'soundroom/addcomment')
  await press(hers, '发送')
  await expect(toasts(hers)).toHaveCount(3)
  await press(hers, '发送', '不用了')
  await expect(hers.getByRole('button', { name: '清空文字' })).toBeHidden()
  await expect(faces(hers)).toHaveCount(SEEDED + 1)

  await tap(his, '刷新')
  await expect(faces(his)).toHaveCount(SEEDED + 1)
  await openNewest(his, '林小溪')
  await expect(his.getByText('“和你<b>看海</b>”')).toBeVisible()
  await expect(his.getByAltText('[微笑]')).toBeVisible()
  await expect(his.getByRole('button', { name: '删除愿望' })).toBeHidden()
  await press(his, '关闭')

  await openNewest(hers, '林小溪')
  await press(hers, '删除愿望')
  await expect(hers.getByText('删除将不能恢复，请确定！')).toBeVisible()
  await press(hers, '确定')
  await expect(faces(hers)).toHaveCount(SEEDED)

  await tap(his, '许愿', '声音')
  await speak(his.getByText('长按发声'), 3)
  await expect(faces(his).first()).toHaveAccessibleName('阿舟在路上的愿望')
  await tap(hers, '刷新')
  await openNewest(hers, '阿舟在路上')
  const sound = hers.page().waitForResponse((answer) => answer.request().resourceType() === 'media')
  await press(hers, '播放愿望')
  await expect(hers.getByRole('button', { name: '停止播放' })).toBeVisible()
  expect((await sound).ok()).toBe(true)
  // It returns by itself.
  await expect(hers.getByRole('button', { name: '播放愿望' })).toBeVisible()
})

test('whoever watches the wishes can talk and give gifts, and joins again after looking away', async ({
  openPhone,
  server,
}) => {
  const { earn } = await server.signIn(newcomer)
  await earn(12)
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', newcomer)]
  await openPage(hers, '/pages/service/wish')
  await hers.page().bringToFront()
  const { userinfo } = await server.signIn(newcomer)
  const announced = hers.getByText(`${userinfo.nickname}进入房间`).waitFor({ timeout: 60_000 })
  await openPage(his, '/pages/service/wish')
  await announced

  await say(hers, '★')
  await expect(toasts(hers)).toContainText([/^不支持特殊字符/])
  await expect(hers.getByRole('textbox')).toHaveValue('★')
  await hers.getByRole('textbox').fill('晚上好[微笑]')
  await press(hers, '表情', 'GIF', '搜索表情包')
  await hers.getByPlaceholder('搜索表情包').fill('干饭')
  await hers.getByRole('button', { name: '干饭啦' }).click()
  await hers.getByRole('button', { name: '发送' }).first().click()
  for (const phone of [hers, his]) {
    await expect(lines(phone)).toHaveText([/林小溪:晚上好/])
    await expect(lines(phone).getByAltText('[微笑]')).toBeVisible()
    await expect(lines(phone).locator('img[src*="/gifs/eating"]')).toBeVisible()
  }

  await tap(his, '礼物')
  await his.getByRole('button', { name: '玫瑰' }).click()
  await press(his, '1 >', '编辑数量', '删除', '1', '5', '确认', '发送')
  await expect(his.getByText('(还需3星币)')).toBeVisible()
  await his.page().goBack()
  await press(his, '15 >', '10 你真完美')
  const played = hers.locator('canvas').waitFor()
  await press(his, '发送')
  await played
  await his.page().goBack()

  await openPage(hers, '/pages/set/rule?code=policy')
  await say(his, '还在吗')
  await expect(lines(his)).toHaveCount(2)
  await hers.page().goBack()
  await say(hers, '我回来了')
  await expect(lines(his)).toHaveCount(3)
  await expect(lines(hers)).toHaveCount(0)
  await tap(hers, '离开后聊天已关闭 重新加入')
  await expect(hers.getByText('林小溪进入房间')).toBeVisible()
  await say(his, '欢迎回来')
  await expect(lines(hers)).toHaveText([/欢迎回来$/])
})

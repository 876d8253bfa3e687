import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ffmpeg } from '../server/media/ffmpeg'
import { letters, openChat } from './chats'
import {
  chooseFiles,
  expect,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  test,
  toasts,
  untilRecorded,
} from './phones'
import { speak } from './sound'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-media-'))
const video = (seconds: number) => join(folder, `${seconds}.mp4`)

test.beforeAll(async () => {
  const film = 'server/assets/videos/sunset-sail.mp4'
  for (const seconds of [1.5, 4])
    await ffmpeg({ from: film, making: ['-t', `${seconds}`, '-c', 'copy'], to: video(seconds) })
})
test.afterAll(() => rmSync(folder, { recursive: true }))

const tile = (phone: Phone, name: '图片' | '视频') => phone.getByRole('button', { name, exact: true })

test('a picture, a clip, a video and a place arrive and open', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await setDevice(hers, { permissions })
  await openChat(his, mei.userinfo)
  await openChat(hers, bo.userinfo)
  await hers.page().bringToFront()

  const more = hers.getByRole('button', { name: '更多' })
  await more.click()
  await chooseFiles(tile(hers, '图片'), 'server/assets/pictures/my-cat.jpg')
  await expect(letters(hers)).toHaveCount(1)
  await more.click()
  await chooseFiles(tile(hers, '视频'), video(4))
  await expect(letters(hers)).toHaveCount(2)

  await more.click()
  await hers.getByRole('button', { name: '位置' }).click()
  await hers.getByRole('button', { name: '确定' }).click()
  await expect(letters(hers)).toHaveCount(3)
  await hers.page().goBack()

  await hers.getByRole('button', { name: '说话' }).click()
  const hold = hers.getByText('按住说话')
  await speak(hold, 1, 40)
  await speak(hold, 3, 30)
  await expect(letters(hers)).toHaveCount(4)
  await speak(hold, 1)

  await his.page().bringToFront()
  await expect(letters(his)).toHaveCount(5)
  await expect(letters(his).nth(3)).toContainText(/[3-5]s/)

  await his.getByRole('button', { name: '查看图片' }).click()
  await expect(his.page().getByRole('dialog', { name: '图片' }).locator('img')).toBeVisible()
  await his.getByRole('button', { name: '返回' }).last().click()

  const clips = his.getByRole('button', { name: /^语音/ })
  await clips.first().click()
  await expect(clips.first()).toHaveAttribute('aria-pressed', 'true')
  await clips.last().click()
  await expect(clips.last()).toHaveAttribute('aria-pressed', 'true')
  await expect(clips.first()).toHaveAttribute('aria-pressed', 'false')
  await expect(clips.last()).toHaveAttribute('aria-pressed', 'false')

  const player = his.page().getByRole('dialog', { name: '视频' })
  await his.getByRole('button', { name: '播放视频' }).click()
  await expect(player).toBeVisible()
  await expect(player, 'closes at its end').toBeHidden()

  await letters(his).nth(2).getByRole('button', { name: '杭州市' }).click()
  await his.getByRole('button', { name: '百度地图' }).click()
  await expect(his.getByText(/baidumap:.*location=30\.\d{6},120\.\d{6}.*coord_type=gcj02/)).toBeVisible()
})

test('what can’t be sent is told of and leaves everything as it was', async ({ openPhone, server }) => {
  const bo = await server.signIn('azhou')
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { permissions })
  await phone.page().clock.install()
  await openChat(phone, bo.userinfo)

  await phone.getByRole('button', { name: '更多' }).click()
  const large = Buffer.alloc(5 * 2 ** 20 + 1)
  readFileSync(video(4)).copy(large)
  const page = { name: 'cat.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('<script>') }
  await chooseFiles(tile(phone, '视频'), video(1.5))
  await chooseFiles(tile(phone, '视频'), { name: 'film.mp4', mimeType: 'video/mp4', buffer: large })
  await chooseFiles(tile(phone, '图片'), page)
  await expect(toasts(phone)).toHaveText(['视频时间太短!', '视频大小超过5M!', '请选择图片文件'])
  await phone.page().goBack()

  await phone.getByRole('button', { name: '说话' }).click()
  const hold = phone.getByText('按住说话')
  const speaking = speak(hold, 31)
  await untilRecorded(phone, 1)
  await phone.page().clock.runFor(30_000)
  await speaking
  await expect(toasts(phone)).toContainText(['语音太长了'])
  await expect(letters(phone)).toHaveCount(0)

  await setDevice(phone, { network: false })
  await speak(hold, 1)
  await expect(phone.getByText('网络连接失败，文件没有上传')).toBeVisible()
  await setDevice(phone, { network: true })
  // As a notice does that has waited for the network, too.
  await openPage(phone, '/pages/set/set')
  const busy = { status: 429, json: { code: 0, msg: '操作太频繁，请5秒后再试', data: null } }
  await phone.page().route('**/common/upload', (route) => route.fulfill(busy), { times: 1 })
  await press(phone, '重试')
  await expect(phone.getByText('操作太频繁，请5秒后再试')).toBeVisible()
  await press(phone, '重试', '返回')
  await expect(letters(phone)).toHaveCount(1)
})

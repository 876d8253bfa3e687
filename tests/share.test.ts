import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openGroup, textTo } from './chats'
import { expect, openPage, press, test, toasts, type Phone } from './phones'

/** What the cameras of all phones look at. */
const view = join(tmpdir(), `wenlo-view-${process.pid}.mjpeg`)

test.use({
  launchOptions: [
    async ({ launchOptions }, use) => {
      const args = [...launchOptions.args!, `--use-file-for-fake-video-capture=${view}`]
      await use({ ...launchOptions, args })
    },
    { scope: 'worker' },
  ],
})

test.afterAll(() => rm(view, { force: true }))

async function scan(phone: Phone) {
  await phone.getByRole('button', { name: '扫一扫' }).click()
  await phone.getByRole('button', { name: '确定' }).click()
}

test('scanning a share code follows its owner, once', async ({ openPhone, server }) => {
  const owner = await openPhone('B', 'azhou')
  await openPage(owner, '/pages/user/qrcode')
  // The page has arrived and stands still.
  await owner.getByAltText('我的分享码').click({ trial: true })
  await owner.page().screenshot({ path: view, type: 'jpeg' })

  const visitor = await openPhone('A', '13912345678')
  await openPage(visitor, '/pages/user/qrcode')
  await scan(visitor)
  await visitor.getByRole('button', { name: '使用时允许' }).click()
  await expect(toasts(visitor)).toHaveText(['关注成功!'])
  await expect(visitor.getByRole('alert')).toBeHidden()

  await openPage(visitor, '/pages/friend/care-friend?city=')
  await scan(visitor)
  await expect(toasts(visitor)).toHaveText(['关注成功!', '关注成功!'])
  await visitor.getByRole('button', { name: '关注列表' }).click()
  await expect(visitor.getByRole('listitem')).toContainText([/阿舟在路上.*已关注/])

  // Whoever has blocked the owner since is asked about that.
  const [{ call }, { userinfo }] = [await server.signIn('13912345678'), await server.signIn('azhou')]
  const { session_code } = await call('letter/chatadd', textTo(userinfo.waste_id, '在吗'))
  await call('letter/joinblack', { session_code, obj_waste_id: userinfo.waste_id })
  await scan(visitor)
  await press(visitor, '移出并关注')
  await expect(toasts(visitor)).toHaveText(['关注成功!', '关注成功!', '关注成功!'])
})

test('the code of a group leads into it, except from the code of another group', async ({ openPhone }) => {
  const member = await openPhone('B', 'kaikai')
  await openGroup(member, '今晚开黑吗')
  await member.getByRole('button', { name: '群聊信息' }).click()
  await member.getByText('群二维码').click()
  await member.getByAltText('群二维码').click({ trial: true })
  await member.page().screenshot({ path: view, type: 'jpeg' })

  const visitor = await openPhone('A', '13912345678')
  await openPage(visitor, '/pages/crowdqrcode/crowdqrcode?session_code=1&crowd_name=a%26b&crowd_logo=')
  await expect(visitor.getByRole('heading', { name: 'a&b' })).toBeVisible()
  await scan(visitor)
  await visitor.getByRole('button', { name: '使用时允许' }).click()
  await expect(visitor.getByRole('button', { name: '扫一扫' })).toBeVisible()

  await openPage(visitor, '/pages/user/qrcode')
  await scan(visitor)
  await expect(visitor.getByText('群聊“今晚开黑吗”有7位成员')).toBeVisible()
  await visitor.getByRole('button', { name: '加入群聊' }).click()
  await expect(visitor.getByRole('article').last()).toContainText('加入:今晚开黑吗')
  await expect(toasts(visitor)).toHaveText(['加入成功'])
})

test('the code of a brochure shows it, and leads to its owner', async ({ openPhone }) => {
  const owner = await openPhone('B', 'azhou')
  await openPage(owner, '/pages/service/hehuoren')
  await owner.getByText('推荐分享').click()
  await owner.getByRole('button', { name: '保存宣传册码' }).click({ trial: true })
  await owner.page().screenshot({ path: view, type: 'jpeg' })

  const visitor = await openPhone('A', '13912345678')
  await openPage(visitor, '/pages/user/qrcode')
  await scan(visitor)
  await visitor.getByRole('button', { name: '使用时允许' }).click()
  await expect(visitor.frameLocator('iframe').getByText('阿舟在路上', { exact: true })).toBeVisible()
  await expect(toasts(visitor)).toHaveCount(0)
  await visitor.getByRole('button', { name: '认识推荐人' }).click()
  await expect(visitor.getByRole('button', { name: '私信Ta' })).toBeVisible()
})

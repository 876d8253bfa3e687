import { letters, test, textTo, write } from './chats'
import { expect, holdBack, openPage, type Phone, press, setDevice } from './phones'

const row = (phone: Phone, nickname: string) => phone.locator('[data-session]').filter({ hasText: nickname })

/** Turns a switch in the settings of the open chat: on after a question, off without one. */
async function turn(phone: Phone, name: string, question?: string) {
  await phone.page().bringToFront()
  await phone.getByRole('button', { name: '聊天设置' }).click()
  await phone.getByRole('switch', { name }).click()
  if (question) {
    await expect(phone.getByText(question)).toBeVisible()
    await phone.getByRole('button', { name: '确定' }).click()
  }
  await expect(phone.getByRole('switch', { name, checked: !!question })).toBeVisible()
  await phone.page().goBack()
  await expect(phone.getByRole('switch', { name })).toBeHidden()
}

test('a conversation is read, pinned and removed from the list', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/chat/chat')
  const names = phone.getByRole('main').locator('b')
  const singer = row(phone, '糖糖爱唱歌')
  await expect(names).toContainText(['喃喃读诗', '糖糖爱唱歌', '棉花团子'])
  await expect(singer).toHaveText(/^3/)

  await singer.click()
  await expect(letters(phone)).toHaveCount(3)
  await turn(phone, '置顶聊天', '设置为置顶聊天?')
  await phone.page().goBack()
  await expect(names).toContainText(['糖糖爱唱歌', '喃喃读诗', '棉花团子'])
  await expect(singer).not.toHaveText(/^3/)

  const baker = row(phone, '棉花团子')
  const waiting = phone.getByRole('button', { name: '消息' })
  await expect(waiting).toHaveText(/11/)
  await baker.hover()
  await phone.page().mouse.down()
  const remove = phone.getByRole('button', { name: '删除该聊天' })
  await expect(remove).toBeVisible()
  await phone.page().mouse.up()
  await remove.click()
  await press(phone, '确定')
  await expect(baker).toBeHidden()
  await expect(waiting).toHaveText(/9/)
  await expect(singer).toBeVisible()
})

test('the list follows the letters of all phones, with notices or without', async ({ openPhone, server }) => {
  const [quiet, other] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'linxiaoxi')]
  await setDevice(quiet, { notifications: false })
  for (const phone of [quiet, other]) await openPage(phone, '/pages/chat/chat')
  const { userinfo } = await server.signIn('linxiaoxi')
  const { call } = await server.signIn('miantuan')
  await expect(row(quiet, '棉花团子')).toHaveText(/^2/)
  await call('letter/chatadd', textTo(userinfo.waste_id, '到楼下了'))
  for (const phone of [quiet, other]) await expect(row(phone, '棉花团子')).toHaveText(/^3.*到楼下了/)

  const notice = other.getByRole('button', { name: '到楼下了' })
  await expect(notice).toHaveCount(2)
  await row(quiet, '棉花团子').click()
  await expect(notice).toHaveCount(1)
  await expect(row(other, '棉花团子')).not.toHaveText(/^3/)
})

test('a phone that was out of reach catches up', async ({ openPhone, server }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/chat/chat')
  const [own, friend] = [await server.signIn('linxiaoxi'), await server.signIn('miantuan')]
  const tell = (memo: string) => friend.call('letter/chatadd', textTo(own.userinfo.waste_id, memo))
  const notices = () =>
    phone.page().evaluate(() => {
      const { notices } = JSON.parse(localStorage.getItem('wenlo/A/device')!) as {
        notices: { content: string }[]
      }
      return notices.map(({ content }) => content)
    })
  await tell('到楼下了')
  await expect.poll(notices).toContain('到楼下了')

  await setDevice(phone, { network: false })
  const { session_code } = await tell('门开着')
  // Read on another phone.
  const { waste_id: obj_waste_id } = friend.userinfo
  await own.call('letter/chatinfo', { session_code, obj_waste_id, page: 1, pagesize: 10 })
  await setDevice(phone, { network: true })
  await expect(row(phone, '棉花团子')).toHaveText(/^棉花团子.*门开着/)
  await row(phone, '棉花团子').click()
  await expect.poll(notices).toEqual([])
})

test('rows of a tab that was left stay away from the next one', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/chat/chat')
  const letThrough = await holdBack(phone, 'notice/mynotice')
  const notices = phone.page().waitForResponse('**/notice/mynotice*')
  await phone.getByRole('button', { name: '通知' }).click()
  await phone.getByRole('button', { name: '赞', exact: true }).click()
  await expect(phone.getByText('我点赞了ID:').first()).toBeVisible()
  letThrough()
  await (await notices).finished()
  await expect(phone.getByText('系统通知')).toBeHidden()
  await expect(phone.getByText('我点赞了ID:').first()).toBeVisible()
})

test('a blocked user is told so, and is heard again once unblocked or followed', async ({
  pair: { mei, hers, bo, his },
}) => {
  const unread = () => bo.call('letter/unread', {})
  const before = await unread()
  await write(hers, '在吗')
  await expect(letters(his)).toContainText(['在吗'])
  await turn(his, '加入黑名单', '加入黑名单后，你将不再收到对方的消息')

  await write(hers, '怎么不理我')
  await expect(hers.getByText('消息已发出,但被对方拒收了!')).toBeVisible()
  expect(await unread()).toBe(before)

  await turn(his, '加入黑名单')
  await write(hers, '还在吗')
  await expect(letters(his).locator('p')).toHaveText(['在吗', '还在吗'])

  // Without the chat, whose settings hold the switch, he finds her by her number.
  await turn(his, '加入黑名单', '加入黑名单后，你将不再收到对方的消息')
  await openPage(his, '/pages/friend/care-friend')
  await his.getByPlaceholder('搜索昵称/ID').fill(String(mei.userinfo.waste_id))
  await press(his, '搜索', '关注 林小溪', '移出并关注')
  await expect(his.getByRole('button', { name: '已关注 林小溪' })).toBeVisible()
  await write(hers, '又可以聊了')
  await expect.poll(unread).toBe(before + 1)
})

test('phones go by the clock of the server', async ({ pair: { hers, his }, server }) => {
  await server.desk('clock', { forward: 86_400 })
  await write(hers, '又是新的一天')
  for (const phone of [hers, his]) {
    await phone.page().bringToFront()
    await expect(letters(phone)).toContainText(['又是新的一天'])
    await expect(phone.getByRole('log').locator('time')).toHaveText([/^\d+:\d\d$/])
  }
  await openPage(his, '/pages/chat/chat')
  await expect(row(his, '林小溪').locator('time')).toHaveText(/^\d+:\d\d$/)
})

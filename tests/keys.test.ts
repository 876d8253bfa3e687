import { letters, openChat, write } from './chats'
import { expect, openPage, permissions, setDevice, test, untilRecorded } from './phones'

test('a page, a question and a popup have the focus in turn, and give it back', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  await openPage(phone, '/pages/set/set')
  await expect(phone.page()).toHaveTitle('设置')
  const settings = phone.page().getByRole('region', { name: '设置', exact: true })
  await expect(settings).toBeFocused()

  const leave = phone.getByRole('button', { name: '退出登录' })
  await leave.press('Enter')
  const question = phone.getByRole('dialog', { name: '确定要退出登录么' })
  await expect(question).toBeFocused()
  // A second press asks nothing again, and the focus goes round inside.
  await keyboard.press('Enter')
  for (const choice of ['取消', '确定', '取消']) {
    await keyboard.press('Tab')
    await expect(question.getByRole('button', { name: choice })).toBeFocused()
  }
  await expect(question.getByRole('button', { name: '取消' })).toHaveCSS('outline-style', 'solid')
  await keyboard.press('Escape')
  await expect(question).toBeHidden()
  await expect(leave).toBeFocused()

  const noticeSwitch = phone.getByRole('switch').last()
  const isOn = await noticeSwitch.getAttribute('aria-checked')
  await noticeSwitch.press(' ')
  await expect(noticeSwitch).toHaveAttribute('aria-checked', isOn === 'true' ? 'false' : 'true')

  const about = phone.getByRole('button', { name: '个人资料' })
  await about.press('Enter')
  await expect(phone.page()).toHaveTitle('编辑资料')
  await expect(about).toBeHidden()
  await keyboard.press('Escape')
  await expect(about).toBeFocused()
  await expect(phone.page()).toHaveTitle('设置')

  await openPage(phone, '/pages/user/delisting')
  const marriage = phone.getByRole('button', { name: '婚姻' })
  await marriage.press(' ')
  await expect(phone.getByRole('dialog', { name: '婚姻' })).toBeFocused()
  await keyboard.press('Shift+Tab')
  await expect(phone.getByRole('dialog').locator(':focus')).toBeVisible()
  await keyboard.press('Escape')
  await expect(marriage).toBeFocused()

  // The year, the month, the day.
  const birthday = phone.getByRole('button', { name: '生日' })
  await expect(birthday).toContainText('1999-03-26')
  await birthday.press('Enter')
  await phone.getByRole('button', { name: '确认' }).focus()
  for (const key of ['Tab', 'ArrowUp', 'Tab', 'Tab', 'ArrowDown', 'ArrowDown']) await keyboard.press(key)
  await expect(phone.getByRole('button', { name: '28', exact: true })).toBeFocused()
  await phone.getByRole('button', { name: '确认' }).press('Enter')
  await expect(birthday).toContainText('1998-03-28')
})

test('a key that is held down acts once', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  /** Playwright repeats a key that is pressed again before it goes up. */
  async function hold(key: string) {
    for (let time = 0; time < 8; time++) {
      await keyboard.down(key)
      await expect(phone.page().locator('.settling, .question-leave-active')).toHaveCount(0)
    }
    await keyboard.up(key)
  }
  await openPage(phone, '/pages/set/set')
  const leave = phone.getByRole('button', { name: '退出登录' })
  await leave.press('Enter')
  await phone.getByRole('dialog').getByRole('button', { name: '取消' }).focus()
  await hold('Enter')
  await expect(phone.getByRole('dialog')).toBeHidden()
  await expect(leave).toBeFocused()

  await openPage(phone, '/pages/user/delisting')
  await hold('Escape')
  await expect(phone.page()).toHaveTitle('设置')
})

test('the tab bar is reached without passing through the list above it', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await phone.getByRole('button', { name: '广场' }).press('Enter')
  await expect(phone.page().getByRole('region', { name: '广场' })).toBeFocused()
  await phone.page().keyboard.press('Shift+Tab')
  await expect(phone.getByRole('button', { name: '我的' })).toBeFocused()
})

test('a gift and a spoken letter are sent by keys, again and again', async ({ openPhone, server }) => {
  const { userinfo: friend } = await server.signIn('miantuan')
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  await setDevice(phone, { permissions })
  await openChat(phone, friend)
  await phone.getByRole('button', { name: '礼物' }).press('Enter')
  const send = phone.getByRole('button', { name: '发送' })
  await send.focus()
  for (const times of [1, 2]) {
    await keyboard.press('Enter')
    await expect(letters(phone).filter({ hasText: '小星星' })).toHaveCount(times)
    await expect(send).toBeFocused()
  }
  await keyboard.press('Escape')

  await phone.getByRole('button', { name: '说话' }).press('Enter')
  await keyboard.press('Tab')
  await keyboard.down('Space')
  await untilRecorded(phone, 2)
  await keyboard.up('Space')
  await expect(letters(phone).last()).toContainText(/\ds/)
})

test('the menu key does what a long press does, and escape takes it back', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  await phone.getByRole('button', { name: '消息' }).press('Enter')
  const talk = phone.locator('[data-session]').filter({ hasText: '棉花团子' })
  await expect(talk).toBeVisible()
  await talk.press('ContextMenu')
  await keyboard.press('Escape')
  await expect(talk).toBeFocused()
  await keyboard.press('ContextMenu')
  await keyboard.press('Tab')
  await expect(phone.getByRole('button', { name: '删除该聊天' })).toBeFocused()
  await keyboard.press('Enter')
  await phone.getByRole('dialog').getByRole('button', { name: '确定' }).press('Enter')
  await expect(talk).toBeHidden()
})

test('the quick menu and the emoji open by keys', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  await openPage(phone, '/pages/square/square')
  await phone.getByRole('button', { name: '快捷菜单' }).press('Enter')
  for (const item of ['写真', '视频', '分享码', '说说']) {
    await keyboard.press('Tab')
    await expect(phone.locator(':focus')).toHaveAccessibleName(item)
  }
  await keyboard.press('Enter')
  await expect(phone.page()).toHaveTitle('发布说说')
  await keyboard.press('Escape')

  await phone.getByRole('button', { name: '评论' }).first().press('Enter')
  const comment = phone.getByRole('button', { name: '有爱评论' })
  // A key that is pressed while the page is still on its way does nothing.
  await expect(comment).toBeVisible()
  await comment.press('Enter')
  await phone.getByRole('button', { name: '表情' }).press('Enter')
  for (let stop = 0; stop < 5; stop++) await keyboard.press('Tab')
  await expect(phone.getByRole('button', { name: '微笑' })).toBeFocused()
})

test('a way to sign in leads into its form, and tells that it is open', async ({ phone }) => {
  const [bySms, byAccount] = ['短信登录', '检测 登录'].map((name) => phone.getByRole('button', { name }))
  await bySms!.press('Enter')
  await expect(phone.getByRole('form', { name: '短信登录' })).toBeFocused()
  await expect(bySms!).toHaveAttribute('aria-expanded', 'true')
  await byAccount!.press('Enter')
  await expect(phone.getByRole('form', { name: '检测登录' })).toBeFocused()
  await phone.page().keyboard.press('Tab')
  await expect(phone.getByLabel('用户名')).toBeFocused()
  await expect(bySms!).toHaveAttribute('aria-expanded', 'false')
  await bySms!.press('Enter')
  await expect(phone.getByRole('form', { name: '短信登录' })).toBeFocused()
})

test('a conversation keeps the focus when a letter moves it to the top', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { keyboard } = phone.page()
  await phone.getByRole('button', { name: '消息' }).press('Enter')
  const talks = phone.getByRole('main').locator('[data-session]')
  const talk = talks.filter({ hasText: '老吴的茶馆' })
  // The first one stays where it is pinned.
  await expect(talks.nth(1)).not.toContainText('老吴的茶馆')
  await talk.press('Enter')
  await write(phone, '我来添水')
  await expect(letters(phone).last()).toContainText('我来添水')
  await keyboard.press('Escape')
  await expect(talks.nth(1)).toContainText('我来添水')
  await expect(talk).toBeFocused()
})

test('a carousel goes to what gets the focus', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/index/index')
  await phone.getByRole('button', { name: '今日热卖' }).focus()
  for (const banner of ['九块九包邮', '精选好货']) {
    await phone.page().keyboard.press('Tab')
    await expect(phone.getByRole('button', { name: banner })).toBeFocused()
    await expect(phone.getByRole('button', { name: banner })).toBeInViewport({ ratio: 1 })
  }
})

test('arrow keys change tabs', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/task/vq-task-record')
  const tabs = phone.getByRole('tab')
  await tabs.first().press('ArrowRight')
  await expect(tabs.nth(1)).toBeFocused()
  await expect(tabs.nth(1)).toHaveAttribute('aria-selected', 'true')
  await phone.page().keyboard.press('ArrowLeft')
  await expect(tabs.first()).toHaveAttribute('aria-selected', 'true')
})

test('a finger leaves no outline, and opens no keyboard by going back', async ({ openPhone, server }) => {
  const { userinfo: friend } = await server.signIn('miantuan')
  const phone = await openPhone('A', 'linxiaoxi')
  await openChat(phone, friend)
  await write(phone, '今晚吃什么')
  await expect(letters(phone).last().getByRole('button', { name: '我的资料' })).toBeVisible()

  await phone.getByText('有爱评论～').tap()
  const field = phone.getByRole('textbox')
  await field.fill('火锅')
  await openPage(phone, '/pages/set/set')
  const leave = phone.getByRole('button', { name: '退出登录' })
  await leave.tap()
  await phone.getByRole('dialog').getByRole('button', { name: '取消' }).tap()
  await expect(leave).toBeFocused()
  await expect(leave).toHaveCSS('outline-style', 'none')

  await phone.page().goBack()
  await expect(field).toHaveValue('火锅')
  await expect(field).not.toBeFocused()
})

test.describe('on a computer', () => {
  test.use({ hasTouch: false })

  test('a text has its cursor again when the page above it closes', async ({ openPhone, server }) => {
    const { userinfo: friend } = await server.signIn('miantuan')
    const phone = await openPhone('A', 'linxiaoxi')
    await openChat(phone, friend)
    await phone.getByText('有爱评论～').click()
    const field = phone.getByRole('textbox')
    await field.fill('火锅')
    await field.press('ArrowLeft')
    await openPage(phone, '/pages/set/set')
    await phone.page().goBack()
    await expect(field).toBeFocused()
    await phone.page().keyboard.type('辣')
    await expect(field).toHaveValue('火辣锅')
  })
})

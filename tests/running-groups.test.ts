import { letters, openChat, openGroup, write } from './chats'
import { expect, type Phone, press, test, toasts } from './phones'

const button = (phone: Phone, name: string) => phone.getByRole('button', { name, exact: true })

test('a new group stands in the list, and whoever accepts an invitation is seen to join', async ({
  openPhone,
  server,
}) => {
  const host = await server.signIn('linxiaoxi')
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'chenmo')]
  await hers.page().clock.install()
  await hers.getByRole('button', { name: '消息' }).click()
  await button(hers, '创建群聊').click()
  const name = hers.getByRole('textbox', { name: '群名称' })
  const apply = button(hers, '申请创建')
  await name.fill('羽')
  await apply.dblclick()
  await expect(toasts(hers)).toHaveText(['信息标题需要超过2个字!', '3s内只能点击一次!'])

  await name.fill('羽毛球')
  await hers.getByText('请选择标签').click()
  for (const label of ['运动', '同城', '交友']) await hers.getByRole('checkbox', { name: label }).click()
  await expect(toasts(hers)).toContainText(['最多选择2个标签~'])
  await hers.page().goBack()
  await button(hers, '所属地区').click()
  await button(hers, '确认').click()
  await hers.getByRole('textbox', { name: '群描述' }).fill('每周三晚上打球')
  await hers.page().clock.fastForward(3000)
  await apply.click()
  await expect(toasts(hers)).toContainText(['群聊创建成功'])

  await openGroup(hers, '羽毛球')
  await button(hers, '群聊信息').click()
  await button(hers, '邀请好友').click()
  const invite = button(hers, '邀请')
  await invite.click()
  await expect(toasts(hers)).toContainText(['请选择被邀请人!'])
  await hers.getByRole('checkbox', { name: '沉默的鼓手' }).click()
  await invite.click()
  await expect(invite).toBeHidden()

  await openChat(his, host.userinfo)
  await letters(his).last().getByText('邀请入群').click()
  await button(his, '加入群聊').click()
  await expect(toasts(his)).toContainText(['加入成功'])
  await button(hers, '返回').last().click()
  await expect(letters(hers).last()).toContainText('加入:')
  await button(hers, '群聊信息').click()
  await expect(hers.getByRole('dialog')).toContainText('羽毛球(2)')
})

test('whoever is removed is out at once, and an emptied history is empty for one alone', async ({
  openPhone,
}) => {
  const [host, his, third] = [
    await openPhone('A', 'kaikai'),
    await openPhone('B', 'chenmo'),
    await openPhone('C', 'linxiaoxi'),
  ]
  for (const phone of [host, his, third]) await openGroup(phone, '今晚开黑吗')
  const number = third.locator('.number')
  const members = Number((await number.innerText()).slice(1, -1))
  await button(host, '群聊信息').click()
  await press(host, '移除凯凯写代码', '确定')
  await expect(toasts(host)).toContainText(['不能移除自己'])
  await button(host, '移除沉默的鼓手').click()
  await expect(host.getByText('将该成员移除群聊!')).toBeVisible()
  await button(host, '确定').click()
  await expect(toasts(host)).toContainText(['已移出群聊'])
  await expect(number).toHaveText(`(${members - 1})`)
  await expect(button(host, '移除沉默的鼓手')).toHaveCount(0)
  await button(host, '返回').last().click()

  await write(his, '在吗')
  await expect(toasts(his)).toContainText(['你不在该群聊中'])
  await write(third, '八点见')
  await expect(letters(host).last()).toContainText('八点见')
  await expect(letters(his).filter({ hasText: '八点见' })).toHaveCount(0)

  await button(third, '群聊信息').click()
  await third.getByText('清空聊天记录').click()
  await button(third, '确定').click()
  await button(third, '返回').last().click()
  await expect(letters(third)).toHaveCount(0)
  await expect(letters(host).last()).toContainText('八点见')

  await button(third, '群聊信息').click()
  await third.getByText('退出群聊').click()
  await button(third, '确定').click()
  await expect(third.getByRole('heading', { name: '消息' })).toBeVisible()
  await expect(third.getByRole('button', { name: '今晚开黑吗' })).toHaveCount(0)
})

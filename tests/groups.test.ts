import { letters, openChat } from './chats'
import { expect, test, toasts } from './phones'

test('an invitation arrives in the chat, shows its group and is accepted once', async ({
  openPhone,
  server,
}) => {
  const [host, guest] = [await server.signIn('beichen'), await server.signIn('azhou')]
  const phone = await openPhone('A', 'azhou')
  await openChat(phone, host.userinfo)
  const invitations = letters(phone).filter({ hasText: '邀请入群' })
  await expect(invitations).toHaveCount(1)

  const { waste_id } = guest.userinfo
  const { data } = await host.call('letter/chatinfo', { obj_waste_id: waste_id, session_code: 0 })
  const { share_msg } = data.find(({ share_msg }) => share_msg)!
  const { crowd_session_code: session_code } = JSON.parse(share_msg) as { crowd_session_code: number }
  await host.call('letter/invitecrowd', { session_code, ids: [waste_id] })
  await expect(invitations).toHaveCount(2)

  const group = phone.getByRole('dialog')
  await invitations.last().getByText('周六看银河').click()
  await expect(group).toContainText('周六看银河(9)')
  await expect(group.getByRole('listitem')).toHaveCount(9)
  await expect(group.getByText('更多')).toBeVisible()
  await group.getByRole('button', { name: '加入群聊' }).dblclick()
  await expect(toasts(phone)).toHaveText(['加入成功'])
  await expect(group).toBeHidden()

  await invitations.first().getByText('周六看银河').click()
  await expect(group).toContainText('周六看银河(10)')
})

import { letters, openChat, test } from './chats'
import { expect, toasts } from './phones'

test('a red packet is opened, told of by both, and what is left goes back after a day', async ({
  openPhone,
  server,
}) => {
  // They have one of 6.66 in two shares between them.
  const [giver, claimer] = [await server.signIn('tangtang'), await server.signIn('chenmo')]
  const [hers, his] = [await openPhone('A', 'tangtang'), await openPhone('B', 'chenmo')]
  await openChat(hers, claimer.userinfo)
  await openChat(his, giver.userinfo)
  const { balance } = giver
  const before = await balance()

  await his.page().bringToFront()
  await his.getByRole('button', { name: '排练加油' }).click()
  await expect(his.getByText(`${giver.userinfo.nickname}的红包`)).toBeVisible()
  const open = his.getByRole('button', { name: '開' })
  await open.dblclick()
  await expect(letters(his).last()).toHaveText(`你领取了${giver.userinfo.nickname}的红包`)
  await expect(letters(hers).last()).toHaveText(`${claimer.userinfo.nickname}领取了你的红包`)
  await expect(open).toBeHidden()

  await his.getByRole('button', { name: '排练加油' }).click()
  await open.click()
  await expect(toasts(his)).toContainText(['你已经领取过这个红包了'])
  await his.getByRole('button', { name: '关闭' }).click()

  await hers.page().bringToFront()
  await hers.getByRole('button', { name: '排练加油' }).click()
  await expect(hers.getByText('6.66')).toBeVisible()
  const claims = hers.getByRole('listitem')
  await expect(claims).toHaveCount(1)
  const share = Number(/\d+\.\d\d/.exec(await claims.locator('span').last().innerText())![0])
  await hers.page().goBack()

  await server.desk('clock', { forward: 86_400 })
  await expect(hers.getByRole('button', { name: '排练加油' })).toContainText('已过期')
  expect(await balance()).toBeCloseTo(before + 6.66 - share, 2)
  await his.page().bringToFront()
  await his.getByRole('button', { name: '排练加油' }).click()
  await expect(his.getByText(/红包已于.*过期/)).toBeVisible()
  await expect(open).toBeHidden()
})

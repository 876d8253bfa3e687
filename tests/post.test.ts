import { expect, holdBack, loseAnswer, openPage, press, tapMoving, test, toasts, type Phone } from './phones'
import { publish } from './posts'

const comments = (phone: Phone) => phone.locator('article.row')

/** As a tap on the post in a list would. */
async function openPost(phone: Phone, id: number) {
  await phone.page().evaluate((id) => {
    const name = new URLSearchParams(location.search).get('phone')
    localStorage.setItem(`wenlo/${name}/app/square_article_id`, String(id))
  }, id)
  await openPage(phone, '/pages/square/detail')
  await expect(phone.getByText('周六出发')).toBeVisible()
}

async function write(phone: Phone, text: string) {
  await phone.getByRole('textbox').fill(text)
  await press(phone, '发送')
}

test('a comment is answered by the author of the post, and goes together with the answer', async ({
  openPhone,
  server,
}) => {
  const id = await publish(await server.signIn('azhou'), '周六出发')
  const [his, hers] = [await openPhone('A', 'azhou'), await openPhone('B', 'linxiaoxi')]
  await openPost(hers, id)
  // The comments begin below what she sees.
  await hers.page().setViewportSize({ width: 390, height: 200 })
  await hers.getByRole('button', { name: '有爱评论' }).click()
  await write(hers, '3 < 5 & <b> [微笑]')
  await expect(comments(hers)).toBeInViewport({ ratio: 1 })
  await expect(comments(hers)).toContainText(['3 < 5 & <b> '])
  await expect(comments(hers).getByAltText('[微笑]')).toBeVisible()

  await his.page().bringToFront()
  await openPost(his, id)
  await press(comments(his), '回复')
  await expect(his.getByPlaceholder('回复：林小溪')).toBeVisible()
  await his.getByRole('textbox').fill('一起来')
  // What he has begun to answer her is no comment for all.
  await his.page().goBack()
  await his.getByRole('button', { name: '有爱评论' }).click()
  await expect(his.getByRole('textbox')).toHaveValue('')
  await his.page().goBack()
  await press(comments(his), '回复')
  await press(his, '发送')
  await expect(comments(his).last()).toContainText(/阿舟在作者林小溪一起来/)
  await press(his, '收起评论')
  await expect(comments(his)).toHaveCount(1)
  await press(his, '展开1条回复')
  await expect(comments(his)).toHaveCount(2)

  await hers.page().bringToFront()
  await press(comments(hers), '删除')
  await expect(hers.getByText('删除后子评论将被删除')).toBeVisible()
  await loseAnswer(hers, 'comment/del')
  await press(hers, '确定')
  await expect(toasts(hers)).toContainText(['网络'])
  await press(comments(hers), '删除')
  await press(hers, '确定')
  await expect(hers.getByText('～ 快来评论吧 ～')).toBeVisible()
  await his.page().goBack()
  await openPost(his, id)
  await expect(his.getByText('～ 快来评论吧 ～')).toBeVisible()
})

test('what can not be sent stays in the sheet, and what was sent is there once', async ({
  openPhone,
  server,
}) => {
  const author = await server.signIn('azhou')
  const closed = await publish(author, '周六出发', { is_talk: 0 })
  const open = await publish(author, '周六出发')
  const phone = await openPhone('A', 'linxiaoxi')
  await openPost(phone, closed)
  await phone.getByRole('button', { name: '有爱评论' }).click()
  await write(phone, '带上我')
  await expect(toasts(phone)).toContainText(['作者关闭了评论'])
  await expect(phone.getByRole('textbox')).toHaveValue('带上我')

  await phone.page().goBack()
  await openPost(phone, open)
  await phone.getByRole('button', { name: '有爱评论' }).click()
  await loseAnswer(phone, 'comment/add')
  await write(phone, '带上我')
  await expect(phone.getByText('正在发送...')).toBeHidden()
  await expect(phone.getByRole('textbox')).toHaveValue('带上我')
  await press(phone, '发送', '不用了')
  await expect(phone.getByRole('textbox')).toBeHidden()
  await expect(comments(phone)).toHaveCount(1)

  // In the card of its author, the post that is open already only closes the card.
  await phone.getByRole('button', { name: '查看资料' }).click()
  await phone.getByRole('button', { name: '查看作品' }).first().click()
  await expect(phone.getByRole('button', { name: '主页' })).toBeHidden()
  await expect(comments(phone)).toHaveCount(1)
})

test('gifts for a post float over it until its author has looked at them', async ({ openPhone, server }) => {
  const id = await publish(await server.signIn('azhou'), '周六出发')
  const giver = await server.signIn('linxiaoxi')
  await giver.earn(20)
  const [his, hers] = [await openPhone('A', 'azhou'), await openPhone('B', 'linxiaoxi')]
  await openPost(hers, id)
  // Her comment brings the post anew, after she has opened the sheet.
  const letThrough = await holdBack(hers, 'comment/clist')
  await hers.getByRole('button', { name: /^评论 \d/ }).click()
  await write(hers, '带上我')
  await press(hers, '送礼物')
  await hers.getByRole('button', { name: '玫瑰' }).click()
  await press(hers, '1 >', '编辑数量', '删除', '3', '确认')
  letThrough()
  await expect(comments(hers)).toHaveCount(1)
  await press(hers, '发送')
  await expect(hers.locator('canvas')).toBeVisible()
  await hers.page().goBack()
  await expect(hers.getByLabel(/^礼物 \d/)).toHaveText('1')

  await his.page().bringToFront()
  await openPost(his, id)
  const gift = his.getByRole('button', { name: '林小溪送的玫瑰' })
  await tapMoving(gift)
  await expect(his.locator('canvas')).toBeVisible()
  await expect(gift).toBeHidden()
  await his.page().goBack()
  await openPost(his, id)
  await expect(his.getByLabel(/^礼物 \d/)).toHaveText('1')
  await expect(gift).toBeHidden()
})

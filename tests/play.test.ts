import { expect, holdBack, loseAnswer, openPage, type Phone, press, test, toasts } from './phones'

/** A board on which the third and the fourth star of the first row make a run, and nothing else does. */
const board = ['1121654', '5465465', '6546546', '4654654', '5465465', '6546546', '4654654']

/** Deals that board. What falls after it never makes a run either. */
const deal = (phone: Phone) =>
  phone.getByRole('button', { name: '换一盘' }).evaluate((button, kinds) => {
    let dealt = 0
    Math.random = () => (Number(kinds[dealt++] ?? 2 + (dealt % 2)) - 0.5) / 6
    ;(button as HTMLElement).click()
  }, board.join(''))

test('a player makes a run, buys time with the last coin and is ranked', async ({ openPhone, server }) => {
  const mobile = '13900000017'
  const { userinfo, earn } = await server.signIn(mobile)
  await earn(1)
  const phone = await openPhone('A', mobile)
  const { clock } = phone.page()
  await clock.install()
  await openPage(phone, '/pages/games/xiaoxiaole')
  await deal(phone)
  await press(phone, '开始')
  await phone.getByRole('button', { name: '第1行第3列' }).click()
  await phone.getByRole('button', { name: '第1行第4列' }).click()
  await expect(phone.getByText('分值:3')).toBeVisible()

  await press(phone, '菜单', '增加时间', '增加30秒')
  await expect(phone.getByText('花费: 1 星币')).toBeVisible()
  await press(phone, '增加30秒')
  await expect(toasts(phone)).toContainText(['余额不足，请充值!'])
  await press(phone, '购买')
  await expect(toasts(phone)).toContainText(['购买成功!'])

  await clock.fastForward(61_000)
  await expect(phone.getByText(/计时:[12]\d/)).toBeVisible()
  await clock.fastForward(30_000)
  await expect(phone.getByText('本局得分3')).toBeVisible()
  await expect(phone.getByText('最高:3')).toBeVisible()

  const other = await openPhone('B', 'azhou')
  await openPage(other, '/pages/games/xiaoxiaole')
  await press(other, '关闭', '排行榜')
  await expect(other.getByRole('listitem').first()).toContainText('凯凯写代码')
  await other.getByRole('listitem').last().scrollIntoViewIfNeeded()
  const last = other.getByRole('listitem').filter({ hasText: '21.' })
  await expect(last).toContainText(`${userinfo.nickname.slice(0, 6)}3`)
})

test('time whose purchase got no answer is paid for once', async ({ openPhone, server }) => {
  const { userinfo, call } = await server.signIn('13900000018')
  await server.desk('coins', { waste_id: userinfo.waste_id, amount: 3 })
  const phone = await openPhone('A', '13900000018')
  await openPage(phone, '/pages/games/xiaoxiaole')
  await loseAnswer(phone, 'games/xxlbuytime')
  await press(phone, '增加时间', '增加30秒', '购买')
  await expect(toasts(phone)).toContainText(['网络连接失败'])
  await phone.page().goBack()
  await expect(phone.getByText('计时:60')).toBeVisible()

  await press(phone, '增加时间', '增加30秒')
  await expect(toasts(phone)).toContainText(['请先完成上次的购买'])
  await press(phone, '购买')
  await expect(phone.getByText('计时:90')).toBeVisible()
  expect(await call('ucenter/account', {})).toMatchObject({ account_money: 2 })

  await press(phone, '关闭')
  await phone.page().goBack()
  await expect(phone.getByText('已购买的时间将丢失。')).toBeVisible()
  await press(phone, '取消', '返回', '确定')
  await expect(phone.getByRole('heading', { name: '星星我最多' })).toBeHidden()
})

test('time that the user can’t pay for waits until there are star coins', async ({ openPhone, server }) => {
  const { earn, call } = await server.signIn('13900000019')
  await earn(1)
  const phone = await openPhone('A', '13900000019')
  await openPage(phone, '/pages/games/xiaoxiaole')
  await press(phone, '增加时间', '增加30秒')
  await call('gift/viewuserbrushgifts', { gift_id: 'rose', number: 1, obj_waste_id: 100002 })
  await press(phone, '购买')
  await expect(toasts(phone)).toContainText(['星币不足,前往充值..'])
  await expect(phone.getByRole('button', { name: '购买' })).toBeHidden()

  await earn(2)
  await phone.page().goBack()
  await expect(phone.getByLabel('星币余额')).toHaveText('1')
  await press(phone, '购买')
  await expect(toasts(phone)).toContainText(['购买成功!'])
  await expect(phone.getByText('计时:90')).toBeVisible()
})

test('a random match opens a chat, unless the user has left', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  const page = phone.page()
  await page.clock.install()
  const chat = page.locator('[data-page="pages/chat/chatbox"]')
  const search = async () => {
    await openPage(phone, '/pages/service/matching')
    const answer = page.waitForResponse('**/matching/playmate*')
    await page.clock.fastForward(5000)
    return answer
  }

  const letThrough = await holdBack(phone, 'matching/playmate')
  const asked = page.waitForRequest('**/matching/playmate*')
  const late = search()
  await asked
  await expect(phone.getByText('正在匹配荒岛求生小姐姐!')).toBeVisible()
  await page.goBack()
  await expect(phone.getByText('阿舟在路上')).toBeVisible()
  letThrough()
  await (await late).finished()

  const { data } = await (await search()).json()
  await expect(chat).toHaveCount(1)
  const names = data.data.map(({ nickname }: { nickname: string }) => nickname)
  expect(names).toContain(await phone.getByRole('heading').first().innerText())
})

import { Mark } from '#contract/marks'
import { letters, openChat, pullDown, test, textTo, write } from './chats'
import { expect, fetchAnswer, holdBack, openPage, type Phone, press, setDevice, toasts } from './phones'

/** Two who have never met. */
const [meiMobile, boMobile] = ['13912340001', '13912340002']

const texts = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, place) => `第${first + place}封`)

test('a first letter goes from the friends drawer to a notice, a number and an answer', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(meiMobile), await server.signIn(boMobile)]
  await mei.call('favorite/create', { classify: Mark.follow, target_id: bo.userinfo.waste_id })
  const [his, hers] = [await openPhone('B', boMobile), await openPhone('A', meiMobile)]

  const cid = (await his.page().localStorage.getItem('wenlo/B/push_clientid'))!
  await bo.call('user/savecid', { cid })

  await hers.getByRole('button', { name: '消息' }).click()
  await hers.getByRole('button', { name: '我关注的人' }).click()
  await hers.getByRole('button', { name: bo.userinfo.nickname }).click()
  await hers.getByText('有爱评论～').click()
  await hers.getByRole('textbox').fill('你好')
  await hers.getByRole('button', { name: '表情' }).first().click()
  await hers.getByRole('button', { name: '微笑', exact: true }).click()
  const sounded = his.page().waitForRequest(/prompt-sound/)
  await hers.getByRole('button', { name: '发送' }).first().click()
  await sounded
  await expect(his.getByRole('button', { name: '你好[微笑]' })).toContainText(mei.userinfo.nickname)
  await expect(letters(hers)).toHaveCount(1)
  await expect(hers.getByRole('textbox')).toBeHidden()
  const bubble = (phone: Phone) => letters(phone).locator('p')
  await expect(bubble(hers)).toHaveText('你好')
  await expect(bubble(hers).getByAltText('[微笑]')).toBeVisible()
  await expect(bubble(hers)).toHaveCSS('background-color', 'rgb(0, 128, 255)')

  await his.page().bringToFront()
  await his.getByRole('button', { name: '消息' }).click()
  const tab = his.getByRole('button', { name: '消息' })
  const row = his.getByRole('main').getByRole('button', { name: '你好[微笑]' })
  await expect(tab).toHaveText(/1/)
  await expect(row).toContainText(mei.userinfo.nickname)
  await expect(row.getByRole('time')).toHaveText(/^\d+:\d\d$/)
  await row.click()
  await expect(bubble(his)).toHaveText('你好')
  await expect(bubble(his)).toHaveCSS('background-color', 'rgb(255, 255, 255)')

  await write(his, '你也好')
  await expect(bubble(hers)).toHaveText(['你好', '你也好'])

  await his.getByRole('button', { name: '返回' }).click()
  await expect(his.getByText('你也好')).toBeVisible()
  await expect(tab).not.toHaveText(/\d/)

  await write(hers, '明天见')
  await expect(his.getByRole('main').getByText('明天见')).toBeVisible()
  await expect(tab).toHaveText(/1/)
})

test('pulling brings older letters up to the first, each once, while new ones arrive', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(meiMobile), await server.signIn(boMobile)]
  const send = (memo: string) => bo.call('letter/chatadd', textTo(mei.userinfo.waste_id, memo))
  for (const text of texts(1, 23)) await send(text)

  const phone = await openPhone('A', meiMobile)
  await openChat(phone, bo.userinfo)
  const hint = phone.getByText('下拉加载更多')
  const shown = () => letters(phone).locator('p')
  await expect(shown()).toHaveText(texts(14, 23))
  await expect(hint).toBeVisible()

  await pullDown(phone)
  await expect(shown()).toHaveText(texts(4, 23))
  for (const text of texts(24, 25)) await send(text)
  await expect(shown()).toHaveText(texts(4, 25))

  await pullDown(phone)
  await expect(shown()).toHaveText(texts(1, 25))
  await expect(hint).toBeHidden()
})

test('whoever reads back stays at the letter being read', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn(meiMobile), await server.signIn(boMobile)]
  const send = (memo: string) => bo.call('letter/chatadd', textTo(mei.userinfo.waste_id, memo))
  for (const text of texts(1, 45)) await send(text)
  const phone = await openPhone('A', meiMobile)
  // One page of letters is longer than the screen.
  await phone.page().setViewportSize({ width: 390, height: 600 })
  await openChat(phone, bo.userinfo)
  const shown = letters(phone).locator('p')
  const placeOf = async (text: string) => (await phone.getByText(text, { exact: true }).boundingBox())!.y

  for (const first of [36, 26, 16]) {
    await expect(shown).toHaveText(texts(first, 45))
    const answer = await holdBack(phone, 'letter/chatinfo')
    await phone.getByRole('log').evaluate((area) => area.scrollTo({ top: -area.scrollHeight }))
    const read = `第${first}封`
    await expect(phone.getByText(read, { exact: true })).toBeInViewport()
    const place = await placeOf(read)
    answer()
    await expect(shown).toHaveText(texts(first - 10, 45))
    expect(await placeOf(read)).toBeCloseTo(place, 0)
  }

  const place = await placeOf('第16封')
  await send('第46封')
  await expect(shown).toHaveText(texts(6, 46))
  expect(await placeOf('第16封')).toBeCloseTo(place, 0)
  const unread = () => mei.call('letter/unread', {})
  expect(await unread()).toBe(1)
  await phone.getByRole('button', { name: '1条新消息' }).click()
  await expect(shown.last()).toBeInViewport()
  await expect(phone.getByText('条新消息')).toBeHidden()
  await expect.poll(unread).toBe(0)
  await write(phone, '第47封')
  await expect(shown.last()).toHaveText('第47封')
  await expect(shown.last()).toBeInViewport()
})

test('a letter that waits for its writer to sign in says so, and leads there', async ({
  pair: { mei, hers, his },
  server,
}) => {
  await server.desk('revoke', { waste_id: mei.userinfo.waste_id })
  await write(hers, '在吗')
  await hers.getByRole('button', { name: '未发出' }).click()
  await expect(hers.getByText('登录已失效，重新登录后会自动发送')).toBeVisible()
  await hers.getByRole('button', { name: '去登录' }).click()
  await expect(hers.page().locator('[data-page="pages/login/login"]')).toBeVisible()
  await expect(letters(his)).toHaveCount(0)
})

test('a chat that was covered has all letters, and a greeting waits for its own receiver', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn(meiMobile), await server.signIn(boMobile)]
  const [hers, his] = [await openPhone('A', meiMobile), await openPhone('B', boMobile)]
  const greeting = {
    gift_id: '1',
    gift_name: '玫瑰',
    image: '',
    number: 1,
    obj_waste_id: 100_001,
    obj_nickname: '',
  }
  const storedAt = 'wenlo/A/app/ceremonial_gift'
  await hers.page().localStorage.setItem(storedAt, JSON.stringify(greeting))
  await openChat(hers, bo.userinfo)
  await openChat(his, mei.userinfo)

  await openPage(hers, '/pages/set/rule?code=policy')
  await write(his, '在吗')
  await write(his, '看到请回')
  await hers.page().goBack()
  await expect(letters(hers).locator('p')).toHaveText(['在吗', '看到请回'])
  await write(his, '回来啦')
  await expect(letters(hers).locator('p')).toHaveText(['在吗', '看到请回', '回来啦'])
  expect(await hers.page().localStorage.getItem(storedAt)).toBe(JSON.stringify(greeting))
})

test('a stopped server loses nothing that was typed', async ({ pair: { hers, his }, server }) => {
  await write(hers, '在吗')
  await expect(letters(his)).toContainText(['在吗'])

  await server.stop()
  await write(his, '在的')
  await write(hers, '周末去爬山吗')
  await write(hers, '带上相机')
  await expect(letters(his)).toContainText(['在吗', '在的'])
  await expect(hers.getByRole('button', { name: '未发出' })).toHaveCount(2)

  await server.startAgain()
  await expect(letters(hers)).toHaveCount(4)
  await expect(letters(his)).toHaveCount(4)
  await expect(hers.getByRole('button', { name: '未发出' })).toBeHidden()
  expect(await letters(hers).locator('p').allTextContents()).toEqual(
    await letters(his).locator('p').allTextContents(),
  )
})

test('a phone without a network catches up as soon as there is one', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn(meiMobile), await server.signIn(boMobile)]
  const [hers, his] = [await openPhone('A', meiMobile), await openPhone('B', boMobile)]
  const waits = hers.getByRole('button', { name: '未发出' })
  await openChat(his, mei.userinfo)
  await write(his, '你到了吗')

  await setDevice(hers, { network: false })
  await openChat(hers, bo.userinfo)
  await write(hers, '到了')
  await expect(waits).toBeVisible()
  await setDevice(hers, { network: true })
  await expect(letters(his).locator('p')).toHaveText(['你到了吗', '到了'])
  await expect(letters(hers).locator('p')).toHaveText(['你到了吗', '到了'])

  // A line may outlive its network.
  await hers.page().context().setOffline(true)
  await write(hers, '在门口')
  await expect(waits).toBeVisible()
  await hers.page().context().setOffline(false)
  await expect(letters(his).locator('p')).toHaveText(['你到了吗', '到了', '在门口'])
})

test('a letter without a server leaves from anywhere once there is one', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await openChat(his, mei.userinfo)
  await openPage(hers, '/pages/chat/chat')
  const waiting = hers.getByText(`发给${bo.userinfo.nickname}的消息还没有发出`)
  const arrived = letters(his).locator('p')

  await openChat(hers, bo.userinfo)
  await server.stop()
  await write(hers, '周末去爬山吗')
  await write(hers, '带上相机')
  await hers.page().goBack()
  await expect(waiting).toBeVisible()
  await server.startAgain()
  await expect(arrived).toHaveText(['周末去爬山吗', '带上相机'])
  await expect(waiting).toBeHidden()
  await expect(hers.getByRole('main').getByText('带上相机')).toBeVisible()

  await openChat(hers, bo.userinfo)
  await setDevice(hers, { network: false })
  await write(hers, '我先出门了')
  await expect(hers.getByRole('button', { name: '未发出' })).toBeVisible()
  await hers.page().reload()
  await expect(hers.getByText(mei.userinfo.nickname)).toBeVisible()
  await setDevice(hers, { network: true })
  await expect(arrived).toHaveText(['周末去爬山吗', '带上相机', '我先出门了'])
})

test('a letter that is refused in the end can be taken back', async ({ pair: { hers } }) => {
  await setDevice(hers, { network: false })
  await write(hers, '在吗')
  const unsent = hers.getByRole('button', { name: '未发出' })
  await expect(unsent).toBeVisible()
  await hers
    .page()
    .route('**/api/letter/chatadd', (route) =>
      route.fulfill({ json: { code: 0, msg: '该用户不存在', data: null } }),
    )
  await setDevice(hers, { network: true })
  await expect(letters(hers)).toContainText(['未发出：该用户不存在'])

  await unsent.click()
  await hers.getByRole('button', { name: '取回修改' }).click()
  await expect(hers.getByRole('textbox')).toHaveValue('在吗')
  await expect(letters(hers)).toHaveCount(0)
})

test('a letter that has arrived before it was taken back stands beside no other by chance', async ({
  pair: { mei, hers, bo, his },
}) => {
  const network = (network: boolean) => setDevice(hers, { network })
  await hers.page().route(
    '**/api/letter/chatadd',
    async (route) => {
      await network(false)
      await fetchAnswer(route)
      await route.abort('internetdisconnected')
    },
    { times: 1 },
  )
  await write(hers, '周六见')
  await expect(letters(his)).toHaveText(['周六见'])
  await press(hers, '未发出', '取回修改')
  await hers.getByRole('textbox').fill('周日见')

  await hers.page().reload()
  await expect(hers.getByText(mei.userinfo.nickname)).toBeVisible()
  await network(true)
  await openChat(hers, bo.userinfo)
  await hers.getByText('周日见').click()
  await press(hers, '发送')
  await expect(toasts(hers)).toContainText(['取回的消息已经发出，再发会多一条'])
  await expect(letters(hers)).toHaveText(['周六见'])
  await expect(hers.getByRole('textbox')).toHaveValue('周日见')
  await press(hers, '发送')
  await expect(letters(his)).toHaveText(['周六见', '周日见'])
})

test('two floods of letters end in the same order on both phones', async ({
  pair: { mei, hers, bo, his },
}) => {
  test.slow()

  async function flood({ call }: typeof mei, obj_waste_id: number, name: string) {
    for (let count = 1; count <= 250; count++)
      await call('letter/chatadd', textTo(obj_waste_id, `${name}${count}`))
  }
  await Promise.all([flood(mei, bo.userinfo.waste_id, '溪'), flood(bo, mei.userinfo.waste_id, '舟')])
  // However long a busy machine takes.
  for (const phone of [hers, his]) await expect(letters(phone)).toHaveCount(500, { timeout: 0 })
  const order = await letters(hers).locator('p').allTextContents()
  expect(new Set(order).size).toBe(500)
  expect(await letters(his).locator('p').allTextContents()).toEqual(order)
})

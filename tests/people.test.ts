import { htmlEncodeByRegExp } from '#contract/escaped'
import { Mark } from '#contract/marks'
import { letters, openChat } from './chats'
import {
  expect,
  fetchAnswer,
  loseAnswer,
  openPage,
  press,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'

const azhou = 100_002
const followers = (phone: Phone) => phone.getByRole('definition').nth(2)

test('following somebody counts on both phones and shows what friends may see', async ({ openPhone }) => {
  const own = await openPhone('B', 'azhou')
  const visitor = await openPhone('A', '13912345678')
  for (const phone of [own, visitor]) await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await expect(followers(own)).toHaveText(/\d/)
  const before = Number(await followers(own).textContent())
  await expect(visitor.getByText('第一次看到我主页的朋友')).toBeVisible()
  await expect(visitor.getByText('和老朋友约好')).toBeHidden()

  await visitor.getByRole('button', { name: '私密' }).click()
  await expect(toasts(visitor)).toHaveText(['作者加锁内容,不允许查看!'])

  await visitor.getByRole('button', { name: /^关注 / }).dblclick({ delay: 80 })
  await expect(visitor.getByRole('button', { name: '已关注' })).toBeVisible()
  for (const phone of [own, visitor]) {
    await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
    await expect(followers(phone)).toHaveText(String(before + 1))
  }
  await expect(visitor.getByText('和老朋友约好')).toBeVisible()
  await expect(visitor.getByText('第一次看到我主页的朋友')).toBeHidden()

  await press(own, '私信Ta', '聊Ta')
  await expect(toasts(own)).toHaveText(['不能和自己聊天!'])
})

test("somebody's album shows their pictures, and not the own ones to change", async ({
  openPhone,
  server,
}) => {
  const [{ userinfo, call }, visitor] = [await server.signIn('linxiaoxi'), await openPhone('B', 'azhou')]
  const [first] = await call('ucenter/photos', {})
  await openPage(visitor, `/pages/user/viewuser?uid=${userinfo.waste_id}`)
  await visitor.getByRole('button', { name: '相册' }).click()
  const pictures = visitor.page().getByRole('dialog', { name: '图片' })
  await expect(pictures.locator('img').first()).toHaveAttribute('src', first!.image)
})

test('a greeting is paid once, or nothing is taken', async ({ openPhone, server }) => {
  const { userinfo, balance, earn } = await server.signIn('13912345678')
  await earn(5)
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)

  async function chooseTea() {
    await phone.getByRole('button', { name: '私信Ta' }).click()
    const tea = phone.getByRole('listitem').filter({ has: phone.page().getByAltText('奶茶') })
    await tea.getByRole('button', { name: '增加' }).click()
    await expect(tea).toContainText('6星币')
  }
  await chooseTea()
  await phone.getByRole('button', { name: '聊Ta' }).click()
  await expect(phone.getByText('星币余额不足')).toBeVisible()
  expect(await balance()).toBe(5)

  await earn(15)
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await chooseTea()
  await phone.getByRole('button', { name: '聊Ta' }).dblclick()
  await expect(phone.getByRole('article')).toContainText('奶茶')
  expect(await balance()).toBe(14)

  // There is a chat now, also once it is gone from the list, and for whoever has not written in it.
  await phone.getByRole('button', { name: '返回' }).click()
  await phone.getByRole('button', { name: '私信Ta' }).click()
  await expect(phone.getByRole('article')).toContainText('奶茶')

  const { call: asAzhou } = await server.signIn('azhou')
  const { data: waiting } = await asAzhou('ucenter/viewgift', { pagesize: 100 })
  const fromVisitor = waiting.filter(({ puser }) => puser.waste_id === userinfo.waste_id)
  expect(fromVisitor).toMatchObject([{ number: 2, gift: { title: '奶茶' } }])
})

test('a greeting whose answer got lost begins the chat, though another gift was chosen since', async ({
  openPhone,
  server,
}) => {
  const { balance, earn } = await server.signIn('13912345678')
  await earn(20)
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await phone.getByRole('button', { name: '私信Ta' }).click()
  await loseAnswer(phone, 'ucenter/brushgiftstalk')
  await phone.getByRole('button', { name: '聊Ta' }).click()
  await expect(toasts(phone)).toContainText(['网络'])
  const left = await balance()
  await phone.getByAltText('奶茶').click()
  await press(phone, '聊Ta', '不用了')
  await expect(phone.getByRole('article')).toContainText('小情书')
  expect(await balance()).toBe(left)
})

test('markup of other people shows as the characters that they typed', async ({ openPhone }) => {
  const typed = '<img src=x onerror=alert(1)>'
  const phone = await openPhone('A', 'linxiaoxi')
  phone.page().on('dialog', (dialog) => {
    throw new Error(`It ran: ${dialog.message()}`)
  })
  await phone.page().route('**/api/ucenter/viewother*', async (route) => {
    const response = await fetchAnswer(route)
    const answer = await response.json()
    Object.assign(answer.data.user_info, { nickname: typed, bio: typed })
    const [post] = answer.data.works[0].release.data
    // As the editor writes what is typed.
    const markup = `<p>${typed.replace('<', '&lt;').replace('>', '&gt;')}</p>`
    Object.assign(post, { pic: '[]', describe: htmlEncodeByRegExp(markup) })
    await route.fulfill({ response, json: answer })
  })
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await expect(phone.getByRole('heading', { name: typed })).toBeVisible()
  await expect(phone.getByText(typed)).toHaveCount(3)
  await expect(phone.locator('img[src=x]')).toHaveCount(0)
})

test('a user card that found no network opens at the next tap', async ({ openPhone, server }) => {
  const { userinfo: friend } = await server.signIn('miantuan')
  const phone = await openPhone('A', 'linxiaoxi')
  await openChat(phone, friend)
  const avatar = letters(phone).first().getByRole('button', { name: '的资料' })
  // The browser logs the request that is cut off.
  phone.page().removeAllListeners('console')
  await phone.page().route('**/api/ucenter/userview*', (route) => route.abort())
  await avatar.click()
  await expect(toasts(phone)).toContainText(['网络连接失败'])

  await phone.page().unroute('**/api/ucenter/userview*')
  await avatar.click()
  await expect(phone.getByRole('button', { name: '主页' })).toBeVisible()
})

test('following somebody leaves out nobody who comes later in the list', async ({ openPhone, server }) => {
  const { call } = await server.signIn('13912345678')
  const { data: all } = await call('ucenter/same', { code: 1, pagesize: 100 })
  const phone = await openPhone('A', '13912345678')
  await openPage(phone, '/pages/friend/care-friend')

  for (const row of [0, 1, 2]) {
    await phone
      .getByRole('button', { name: /^关注 / })
      .first()
      .click()
    await expect(phone.getByRole('button', { name: '已关注' })).toHaveCount(row + 1)
  }
  await phone.getByRole('button', { name: '不再显示' }).first().click()
  // Typed, but not searched for.
  await phone.getByRole('searchbox').fill('谁也不叫这个名字')
  await expect(async () => {
    await phone.getByRole('listitem').last().scrollIntoViewIfNeeded()
    await expect(phone.getByText('没有更多数据~')).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(phone.getByRole('listitem').getByRole('heading')).toHaveText(
    all.slice(1).map(({ nickname }) => nickname),
  )
})

test('what was opened without a network fills itself as soon as there is one', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await setDevice(phone, { network: false })
  await phone.page().reload()
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await expect(phone.getByText('加载失败，点击重试')).toBeVisible()
  await openPage(phone, '/pages/friend/care-friend')
  await expect(phone.getByText('加载失败，点击重试')).toBeVisible()

  await setDevice(phone, { network: true })
  await expect(phone.getByRole('listitem').first()).toBeVisible()
  for (const below of ['阿舟在路上', '林小溪']) {
    await phone.page().goBack()
    await expect(phone.getByRole('heading', { name: below })).toBeVisible()
    await expect(followers(phone)).toHaveText(/\d/)
  }
})

test('a follow made on another phone shows', async ({ openPhone, server }) => {
  const phone = await openPhone('A', '13912345678')
  const { call } = await server.signIn('13912345678')
  await call('favorite/create', { classify: Mark.follow, type: 4, target_id: String(azhou) })
  await openPage(phone, `/pages/user/viewuser?uid=${azhou}`)
  await expect(phone.getByRole('button', { name: '已关注' })).toBeVisible()
})

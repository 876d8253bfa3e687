import { expect, holdBack, openPage, press, setDevice, test, toasts, type Phone } from './phones'

const RACKET = '/pages/product/product?goods_sign=badminton-racket-1'

const otherApp = (phone: Phone, name: string) => phone.page().getByRole('dialog', { name })

/** What the phone tells the shop server of goods that its user has gone to buy. */
function choicesOf(phone: Phone) {
  const choices: unknown[] = []
  phone.page().on('request', (request) => {
    if (/vendor\/leave|savegoods|jttleave/.test(request.url())) choices.push(request.postDataJSON())
  })
  return choices
}

/** Finds a goods of Taobao and of JD, which have the same number. */
const numberOf = async (phone: Phone) =>
  phone.page().evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('wenlo/A/app/userInfo')!) as { token: string }
    const headers = { token, 'content-type': 'application/json' }
    const body = JSON.stringify({ keyword: '羽毛球拍', platform: 'jtt' })
    const answer = await fetch('/shop/api/jtt/jttsearch', { method: 'POST', headers, body })
    return ((await answer.json()) as { data: { skuId: number }[] }).data[0]!.skuId
  })

test('a goods tells what it costs and brings back, and leads into its shop', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const choices = choicesOf(phone)
  await openPage(phone, '/pages/login/home')
  await press(phone, '拼多多', 'Korvany')
  await phone.getByRole('searchbox').fill('羽毛球拍 标准款')
  await press(phone, '搜索')
  await phone.getByRole('button', { name: '野点羽毛球拍' }).click()
  for (const text of ['¥99.00', '¥129.00', '79.00', '6.32元'])
    await expect(phone.getByText(text, { exact: true })).toBeVisible()

  await phone.getByRole('button', { name: '领券可省20元' }).click()
  const shop = otherApp(phone, '拼多多')
  const page = shop.locator('iframe').contentFrame()
  await page.getByRole('button', { name: '下单 ¥79.00' }).click()
  await expect(page.getByText('下单成功')).toBeVisible()
  expect(choices).toEqual([
    expect.objectContaining({ goods_sign: 'badminton-racket-1', min_group_price: 99, platform: 'pdd' }),
  ])
  await press(shop, '返回Wenlo交友')
  await expect(shop).toBeHidden()
})

test('without the app of a shop the browser is offered, but not at Pinduoduo', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const choices = choicesOf(phone)
  await setDevice(phone, { apps: [] })
  await openPage(phone, RACKET)
  await press(phone, '领券购买')
  await expect(phone.getByText('跳转失败,请联系管理员！')).toBeVisible()
  await press(phone, '确定')

  const number = await numberOf(phone)
  await openPage(phone, `/pages/tb/tb_detail?id=${number}`)
  await press(phone, '领券购买')
  await expect(phone.getByText('本机未检测到淘宝客户端，是否打开浏览器访问页面？')).toBeVisible()
  await press(phone, '取消')
  expect(choices).toEqual([])

  await openPage(phone, `/pages/jtt/jt_search_detail?skuIds=${number}`)
  await press(phone, '立即购买')
  await expect(phone.getByText('本机未检测到京东客户端，是否打开浏览器访问页面？')).toBeVisible()
  await press(phone, '确定')
  await expect(otherApp(phone, '浏览器')).toBeVisible()
  expect(choices).toEqual([expect.objectContaining({ goods_id: number, platform: 'jtt' })])
})

test('whoever buys before the link has come waits for it', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const choices = choicesOf(phone)
  const letThrough = await holdBack(phone, 'vendor/generate')
  await openPage(phone, RACKET)
  await press(phone, '领券购买')
  await expect(phone.getByText('正在加载')).toBeVisible()
  expect(choices).toEqual([])
  letThrough()
  await expect(otherApp(phone, '拼多多')).toBeVisible()
  expect(choices).toHaveLength(1)
})

test('whoever comes by the code of a friend buys through an own link', async ({ openPhone, server }) => {
  const { openid } = (await server.signIn('linxiaoxi')).userinfo
  const linkOn = async (phone: Phone, address: string) => {
    await openPage(phone, address)
    await press(phone, '领券购买')
    const link = await phone.locator('iframe').getAttribute('src')
    await press(phone, '返回Wenlo交友')
    return link
  }
  const owner = await openPhone('A', 'linxiaoxi')
  const number = await numberOf(owner)
  const friend = await openPhone('B', 'azhou')
  for (const page of ['/pages/tb/tb_detail', '/pages/jtt/jt_detail']) {
    const own = await linkOn(friend, `${page}?keyword=${number}`)
    expect(await linkOn(friend, `${page}?keyword=${number}&openid=${openid}`)).toBe(own)
    expect(await linkOn(owner, `${page}?keyword=${number}`)).not.toBe(own)
  }
})

test('a goods that is gone says so', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/product/product?goods_sign=toy-train-2')
  await expect(toasts(phone)).toHaveText(['数据异常'])
  await expect(phone.getByRole('button', { name: '领券购买' })).toBeHidden()
})

test('a goods of JD shows without its further pictures', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const number = await numberOf(phone)
  const json = { code: 0, msg: '图片走丢了', data: null }
  await phone.page().route('**/jttdetail', (route) => route.fulfill({ json }))
  await openPage(phone, `/pages/jtt/jt_detail?skuIds=${number}`)
  await expect(phone.getByRole('heading', { name: '野点羽毛球拍', level: 2 })).toBeVisible()
  await expect(toasts(phone)).toContainText(['图片走丢了'])
})

test('a goods is asked for again after the server has failed', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  // The browser tells of it, too.
  phone.page().removeAllListeners('console')
  await phone.page().route('**/vendor/details', (route) => route.fulfill({ status: 500 }), { times: 1 })
  await openPage(phone, RACKET)
  await press(phone, '确定', '加载失败，点击重试')
  await expect(phone.getByText('¥99.00')).toBeVisible()
})

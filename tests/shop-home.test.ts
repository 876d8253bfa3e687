import { expect, openPage, press, test, toasts } from './phones'

const catalogues = [
  { name: '京东商城', chip: '京东', entry: '京东自营' },
  { name: '拼多多', chip: '拼多多', entry: '百亿补贴' },
  { name: '淘宝商城', chip: '淘宝', entry: '9.9包邮' },
]

test('opens each catalogue, a list of its home, and comes back', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/login/home')
  for (const { name, chip, entry } of catalogues) {
    await press(phone, name)
    await expect(phone.getByText(chip, { exact: true })).toBeVisible()
    await expect(phone.getByText(/1 \/ [35]/)).toBeVisible()
    await expect(phone.getByRole('listitem')).toHaveCount(20)

    await press(phone, entry)
    await expect(phone.getByRole('heading', { name: entry })).toBeVisible()
    await expect(phone.getByText(/已售|\/月/).first()).toBeVisible()
    await phone.page().goBack()
    await expect(phone.getByText(chip, { exact: true })).toBeVisible()
    await phone.page().goBack()
  }
})

test('offers more goods as the user comes near, and similar ones by a long press', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  const sales: string[] = []
  phone
    .page()
    .on('request', (request) => void (request.url().includes('subsidygoods') && sales.push(request.url())))
  await openPage(phone, '/pages/jtt/jt_index')
  const goods = phone.getByRole('listitem')
  await expect(goods).toHaveCount(20)
  expect(sales).toEqual([])

  await goods.first().getByRole('button').click({ delay: 400 })
  await press(phone, '更省钱')
  await expect(toasts(phone)).toContainText(['功能暂未启用!'])
  await press(phone, '找相似')
  await expect(phone.getByText(/已售/).first()).toBeVisible()
  await phone.page().goBack()
  await expect(phone.getByText('实时热销')).toBeAttached()
  await expect(phone.getByText('找相似')).toHaveCount(0)

  await expect(async () => {
    await phone.page().mouse.wheel(0, 3000)
    await expect(phone.getByText('没有更多数据~')).toBeInViewport({ timeout: 200 })
  }).toPass()
  await expect(goods).toHaveCount(80)
  expect(sales).toHaveLength(1)
})

test('leads whoever is signed out to the login page, and asks the shops for nothing', async ({ phone }) => {
  const calls: string[] = []
  phone
    .page()
    .on('request', (request) => void (request.url().includes('/shop/api/') && calls.push(request.url())))
  await openPage(phone, '/pages/login/home')
  await press(phone, '淘宝商城')
  await expect(phone.page().locator('[data-page="pages/tb/tb_index"]')).toBeAttached()
  await expect(phone.getByText('年轻人盛行的交友方式')).toBeVisible()
  expect(calls).toEqual([])
})

test('shows the rest of a home when a part of it fails', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  const refusal = { json: { code: 0, msg: '货架正在整理', data: null } }
  await phone.page().route('**/dataoke/tbgoodslist', (route) => route.fulfill(refusal), { times: 1 })
  await phone
    .page()
    .route('**/dataoke/tbbanner', (route) => route.fulfill({ json: { code: 1, msg: '', data: [] } }))
  await openPage(phone, '/pages/tb/tb_index')
  await expect(toasts(phone)).toContainText(['货架正在整理'])
  await expect(phone.getByText('1 / 0')).toBeVisible()
  await expect(phone.getByRole('button', { name: '女装' })).toBeVisible()
  await press(phone, '加载失败，点击重试')
  await expect(phone.getByText('加载失败，点击重试')).toHaveCount(0)
  await expect(phone.getByRole('listitem').first()).toBeVisible()
})

import type { ShopCalls } from '#contract/calls'
import { expect, holdBack, openPage, type Phone, test, toasts } from './phones'

const box = (phone: Phone) => phone.getByRole('searchbox')
const button = (phone: Phone, name: string) => phone.getByRole('button', { name, exact: true })
const goods = (phone: Phone, title: string) =>
  phone.getByRole('button', { name: title }).filter({ hasText: '￥' })
const old = (phone: Phone) => phone.locator('section', { hasText: '历史搜索' })

async function search(phone: Phone, text: string) {
  await box(phone).fill(text)
  await button(phone, '搜索').click()
}

/** The bodies of all that the phone asks a call of the shop server from now on. */
function sentTo(phone: Phone, path: keyof ShopCalls) {
  const sent: unknown[] = []
  phone.page().on('request', (request) => {
    if (request.url().endsWith(`/${path}`)) sent.push(request.postDataJSON())
  })
  return sent
}

test('a copied word waits to be searched, and every shop knows what was searched', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const sent = sentTo(phone, 'dataoke/tbrubbishsearch')
  await phone.page().evaluate(() => navigator.clipboard.writeText('行李箱'))
  await openPage(phone, '/pages/tb/tb_search')
  await expect(box(phone)).toHaveValue('行李箱')
  await expect(button(phone, '连衣裙')).toBeVisible()
  await expect(old(phone)).toBeHidden()
  expect(sent).toEqual([])
  await button(phone, '搜索').click()
  await expect(goods(phone, '行李箱').first()).toBeVisible()
  expect(sent).toEqual([{ keyWords: '行李箱', pageSize: '50', platform: 'tb' }])

  await openPage(phone, '/pages/search/search')
  await old(phone).getByRole('button', { name: '行李箱' }).click()
  await goods(phone, '行李箱').first().click()
  await expect(button(phone, '领券购买')).toBeVisible()
  await phone.page().goBack()
  await search(phone, '没有人卖的东西')
  await expect(toasts(phone)).toContainText(['没有找到任何商品!'])
  await expect(button(phone, '键盘')).toBeVisible()

  await openPage(phone, '/pages/jtt/jt_search')
  await expect(old(phone)).toContainText(/没有人卖的东西\s*行李箱/)
  await button(phone, '清除历史搜索').click()
  await button(phone, '确定').click()
  await expect(old(phone)).toBeHidden()
  await button(phone, '口红').click()
  await expect(goods(phone, '口红').first()).toBeVisible()

  await openPage(phone, '/pages/tb/tb_search')
  await expect(old(phone).getByRole('button')).toHaveText(['', '口红'])
})

test('JD finds the goods behind its own links, and refuses those of other shops', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/jtt/jt_search')
  const answer = phone.page().waitForResponse('**/jtt/jttsearch')
  await button(phone, '口红').click()
  const [first] = ((await (await answer).json()) as { data: { skuId: number; skuName: string }[] }).data
  const { skuId, skuName } = first!

  const sent = sentTo(phone, 'jtt/jttsearch')
  await search(phone, `https://shop.example/${skuId}.html`)
  await expect(toasts(phone)).toContainText(['该链接不是京东商品'])
  await expect(goods(phone, '口红').nth(1)).toBeVisible()
  expect(sent).toEqual([])

  await search(phone, `https://item.jd.com/${skuId}.html?from=friend`)
  await expect(goods(phone, '')).toHaveCount(1)
  await goods(phone, skuName).click()
  await expect(phone.getByRole('heading', { name: skuName, level: 2 })).toBeVisible()
  await expect(button(phone, '立即购买')).toBeVisible()
})

test('a late answer leaves what was searched since', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/tb/tb_search')
  const letThrough = await holdBack(phone, 'dataoke/tbrubbishsearch', 1)
  const late = phone.page().waitForResponse((answer) => !!answer.request().postData()?.includes('口红'))
  await button(phone, '口红').click()
  await search(phone, '耳机')
  await expect(goods(phone, '耳机').first()).toBeVisible()
  letThrough()
  await (await late).finished()
  // What the phone does next comes after the answer.
  await button(phone, '分类').click()
  await phone.page().goBack()
  await expect(goods(phone, '耳机').first()).toBeVisible()
})

test('categories lead to their goods', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, '/pages/tb/tb_categroy')
  await button(phone, '鞋包').click()
  await button(phone, '箱包').click()
  await expect(phone.page().locator('[data-page="pages/tb/tb_catlist"]')).toContainText('箱包')
  await expect(goods(phone, '').first()).toBeVisible()
  await phone.page().goBack()
  await expect(button(phone, '鞋包')).toHaveAttribute('aria-pressed', 'true')
  await expect(button(phone, '箱包')).toBeVisible()

  await openPage(phone, '/pages/category/category')
  await expect(button(phone, '女装')).toHaveAttribute('aria-pressed', 'true')
  await expect(button(phone, '裙装')).toBeVisible()
  await button(phone, '男装').click()
  await button(phone, '裤装').click()
  await expect(goods(phone, '').first()).toBeVisible()
  await phone.page().goBack()
  await expect(button(phone, '裙装')).toBeVisible()

  // What Pinduoduo refuses comes as text, too.
  const refused = JSON.stringify({ error_response: { sub_msg: '类目维护中' } })
  await phone
    .page()
    .route('**/vendor/getCats', (route) => route.fulfill({ json: { code: 1, msg: '', data: refused } }))
  await button(phone, '男装').click()
  await expect(toasts(phone)).toContainText(['类目维护中'])
})

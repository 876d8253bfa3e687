import type { TbGoods } from '#contract/shop/taobao'
import { countOf } from '@/features/shop/prices'
import { expect, openPage, press, test, toasts, type Phone } from './phones'

const rising = (numbers: number[]) => numbers.toSorted((one, other) => one - other)
const falling = (numbers: number[]) => rising(numbers).reverse()

/** What stands on the goods of a list, as numbers, once they are in this order. */
async function read(phone: Phone, texts: RegExp, order: typeof rising) {
  let numbers: number[] = []
  await expect(async () => {
    numbers = (await phone.getByText(texts).allTextContents()).map((text) =>
      countOf(text.replace(/^\D+/, '')),
    )
    expect(numbers).toEqual(order(numbers))
  }).toPass()
  return numbers
}

async function rollToEnd(phone: Phone) {
  await expect(async () => {
    await phone.page().mouse.wheel(0, 5000)
    await expect(phone.getByText('没有更多数据~')).toBeInViewport({ timeout: 200 })
  }).toPass()
}

test('sorts goods by sales and by commission, as the arrows say', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/tb/tb_height?activity_name=高佣精选&methods=tbheight')
  const sold = /\/月$/
  const tab = (name: RegExp) => phone.getByRole('button', { name })

  await expect(phone.getByRole('img', { name: '序' })).toHaveCount(0)
  await tab(/销量/).click()
  await expect(tab(/销量\s*降序/)).toBeVisible()
  await expect(phone.getByText(sold)).toHaveCount(20)
  const most = await read(phone, sold, falling)

  await tab(/销量/).click()
  await expect(tab(/销量\s*升序/)).toBeVisible()
  const least = await read(phone, sold, rising)
  expect(most[0]).toBeGreaterThan(least.at(-1)!)

  const answer = phone.page().waitForResponse(/tbheight/)
  await tab(/佣金/).click()
  await expect(tab(/佣金\s*降序/)).toBeVisible()
  const { data } = (await (await answer).json()) as { data: TbGoods[] }
  const rates = data.map(({ commissionRate }) => commissionRate)
  expect(rates).toEqual(falling(rates))
  await expect(phone.getByText(data[0]!.title)).toBeVisible()

  await rollToEnd(phone)
  await expect(phone.getByText(sold)).toHaveCount(80)
  await tab(/销量/).click()
  await expect(phone.getByText(sold).first()).toBeInViewport()
  await expect(phone.getByText(sold)).toHaveCount(20)
})

test('narrows goods to a category, and sorts them on the phone', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/product/list?opt_id=3&opt_name=鞋包')
  const shoes = phone.getByRole('button', { name: /[鞋靴].*￥/ })
  await expect(shoes.first()).toBeVisible()
  await phone.getByRole('button', { name: '分类' }).click()
  await phone.getByRole('button', { name: '箱包' }).click()
  await phone.getByRole('button', { name: '价格' }).click()
  await expect(phone.getByRole('img', { name: '升序' })).toBeVisible()
  const price = /^￥[\d.]+$/
  await expect(phone.getByText(price).first()).toBeVisible()
  await read(phone, price, rising)
  await expect(shoes).toHaveCount(0)
})

test('a tab whose goods could not be had brings them by another tap', async ({ openPhone }) => {
  const phone = await openPhone('A', 'azhou')
  await openPage(phone, '/pages/product/list?opt_id=3&opt_name=鞋包')
  const sold = /^已售 /
  await expect(phone.getByText(sold).first()).toBeVisible()
  const json = { code: 0, msg: '商品走丢了', data: null }
  await phone.page().route('**/vendor/mixin', (route) => route.fulfill({ json }), { times: 1 })
  await press(phone, '销量优先')
  await expect(toasts(phone)).toContainText(['正在加载', '商品走丢了'])
  await press(phone, '销量优先')
  await read(phone, sold, falling)
})

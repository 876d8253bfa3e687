import { existsSync } from 'node:fs'
import { expect, it } from 'vitest'
import type { JttGoods } from '#contract/shop/jd'
import { failureOf } from '#contract/shop/outside'
import type { TbGoods } from '#contract/shop/taobao'
import { shops } from '../../shop/catalogue'
import { hotWords } from '../../shop/showcase'
import { createWorld } from '../../world'

function createBuyer() {
  const world = createWorld()
  return world.shopAs(world.person())
}
type Buyer = ReturnType<typeof createBuyer>

type TbList = 'dataoke/tbdu' | 'dataoke/tbdi' | 'dataoke/tbzhe' | 'dataoke/tbheight' | 'dataoke/tbbuy'
const tbList =
  (path: TbList, fields = {}) =>
  async ({ call }: Buyer, pageId: number) =>
    (await call(path, { ...fields, pageId, pageSize: 20 })).data!.map(({ id }) => id)
const jdList =
  (eliteId: string) =>
  async ({ call }: Buyer, pageIndex: number) =>
    (await call('jtt/jttgoodslist', { eliteId, pageIndex })).data!.map(({ goods_id }) => goods_id)
const pddList =
  (activity_tags: string) =>
  async ({ call }: Buyer, page: number) =>
    (await call('vendor/mixin', { activity_tags, page, with_coupon: 'true' })).data!.map(
      ({ goods_sign }) => goods_sign,
    )

it.each([
  ['tbdu', tbList('dataoke/tbdu')],
  ['tbdi', tbList('dataoke/tbdi', { sort: 5 })],
  ['tbzhe', tbList('dataoke/tbzhe')],
  ['tbheight', tbList('dataoke/tbheight', { sort: 1 })],
  ['tbbuy', tbList('dataoke/tbbuy', { sort: 6 })],
  ['sift', jdList('sift')],
  ['bugGoods', jdList('bugGoods')],
  ['one activity', pddList('[7]')],
  ['three activities', pddList('[24,10564,20]')],
])('fills four pages of 20 in %s, each goods once', async (_, load) => {
  const buyer = createBuyer()
  const pages = await Promise.all([1, 2, 3, 4].map((page) => load(buyer, page)))
  expect(new Set(pages.flat()).size).toBe(80)
  expect(await load(buyer, 1000)).toEqual([])
})

it.each([
  ['dataoke/tbheight', 2, 1, ({ monthSales }: TbGoods) => monthSales],
  ['dataoke/tbheight', 4, 3, ({ commissionRate }: TbGoods) => commissionRate],
  ['dataoke/tbbuy', 5, 6, ({ returnCashAmount }: TbGoods) => returnCashAmount],
  ['dataoke/tbzhe', 5, 6, ({ actualPrice }: TbGoods) => actualPrice],
] as const)('sorts %s up by %i and down by %i', async (path, up, down, valueOf) => {
  const { call } = createBuyer()
  const valuesBy = async (sort: number) =>
    (await call(path, { sort, pageSize: 50 })).data!.map((goods) => valueOf(goods))
  const [rising, falling] = [await valuesBy(up), await valuesBy(down)]
  expect(rising).toEqual(rising.toSorted((one, other) => one - other))
  expect(falling).toEqual(falling.toSorted((one, other) => other - one))
  expect(falling[0]).toBeGreaterThan(rising[0]!)
})

it('knows each JD goods by its number in both records', async () => {
  const { call } = createBuyer()
  const { data } = await call('jtt/jttgoodslist', { pageSize: 100 })
  for (const { goods_id, goods_name } of data as JttGoods[]) {
    const keyword = String(goods_id)
    expect((await call('jtt/jttgoodslist', { keyword })).data).toMatchObject([{ goods_id, goods_name }])
    expect((await call('jtt/jttsearch', { keyword, pageSize: '1' })).data).toMatchObject([
      { skuId: goods_id, skuName: goods_name },
    ])
  }
  expect((await call('jtt/jttgoodslist', { keyword: '' })).data).toEqual([])
})

it('finds goods at Taobao that are like another one', async () => {
  const { call } = createBuyer()
  const [one] = (await call('dataoke/tbgoodslist', {})).data!
  const { data: alike } = await call('dataoke/tbgoodslist', { like: one!.id })
  expect(alike![0]!.tbcid).toBe(one!.tbcid)
  expect(alike!.map(({ id }) => id)).not.toContain(one!.id)
})

it('finds goods at Pinduoduo that are like another one, however far down the shop somebody was', async () => {
  const { call } = createBuyer()
  const fewest = shops.pdd.all
    .filter(({ isGone }) => !isGone)
    .toSorted((one, other) => shops.pdd.like(one).length - shops.pdd.like(other).length)[0]!
  const wanted = { goods_sign_list: [fewest.sign], channel_type: '3', limit: '20', offset: 80 }
  const { data } = await call('vendor/index', wanted)
  expect(data!.goods_basic_detail_response.list).not.toEqual([])
})

it('finds something for every word that it suggests', async () => {
  const fixed = ['键盘', '鼠标', '显示器', '电脑主机', '蓝牙音箱', '笔记本电脑', '鼠标垫', 'USB', 'USB3.0']
  const { call } = createBuyer()
  for (const keyword of [...hotWords, ...fixed])
    expect((await call('vendor/search', { keyword })).data, keyword).not.toEqual([])
})

it('tells in the words of the outside service why a call has failed', async () => {
  const { call } = createBuyer()
  const unreadable = await call('vendor/mixin', { activity_tags: '[7' })
  const gone = await call('vendor/details', { goods_sign: 'toy-train-2' })
  expect([unreadable, gone].map(({ code }) => code)).toEqual([0, 0])
  expect(gone.data).toEqual({ error_response: { sub_msg: '商品已下架' } })
  expect(failureOf(gone)).toBe('商品已下架')
})

it('gives every goods of a shop keys of its own, and media that are there', () => {
  for (const { all } of Object.values(shops)) {
    for (const key of ['sign', 'sku', 'title'] as const)
      expect(new Set(all.map((goods) => goods[key])).size).toBe(all.length)
    const media = new Set(all.flatMap(({ pictures, video }) => [...pictures, video]).filter(Boolean))
    const missing = [...media].filter((file) => !existsSync(new URL(`../../assets/${file}`, import.meta.url)))
    expect(missing).toEqual([])
  }
})

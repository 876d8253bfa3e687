import { expect, it } from 'vitest'
import type { User } from '../../tables/users'
import { createWorld } from '../../world'

const GOODS = 'badminton-racket-1'

function createShoppers() {
  const world = createWorld()
  const [mei, lei] = [world.person({ nickname: '小美' }), world.person({ nickname: '大雷' })]

  /** The user's own link to a goods of 99 yuan, with a coupon of 20 and a fifth of the price as commission. */
  async function linkOf(user: User, more = {}) {
    const custom_parameters = { uid: user.id, time: 0, platform: 'app', openid: user.openid, page_sign: '' }
    const fields = { goods_sign_list: [GOODS], custom_parameters, ...more }
    const { data, msg } = await world.shopAs(user).call('vendor/generate', fields)
    return data?.goods_promotion_url_generate_response?.goods_promotion_url_list[0]!.url ?? msg
  }
  /** Opens a link in a browser and taps its button, twice in a row. */
  async function order(link: string) {
    const page = await (await world.app.request(link)).text()
    const order_sn = /value="(\d+)"/.exec(page)![1]!
    for (const _ of [1, 2])
      await world.app.request(link, { method: 'POST', body: new URLSearchParams({ order_sn }) })
  }
  const records = async (user: User) => (await world.shopAs(user).call('account/orderrecord', {})).data!
  const decide = async (accept: boolean, reason = '') => {
    const [decision] = (await world.desk.call('decisions', {})).data!
    await world.desk.call('decisions', { id: decision!.id, accept, reason })
    return decision!
  }
  const handInCode = (user: User, paycode = 'http://localhost/oss/picture/code.jpg') =>
    world.shopAs(user).call('user/registerchannel', { wechat: 'xiaomei', yphone: '13912345678', paycode })
  return { world, mei, lei, linkOf, order, records, decide, handInCode }
}

/** Somebody with 37.92 yuan of settled rebates, and a code by which they can be paid. */
async function createEarner() {
  const shoppers = createShoppers()
  const { world, mei, linkOf, order, decide, records, handInCode } = shoppers
  await handInCode(mei)
  const link = await linkOf(mei)
  for (let i = 0; i < 6; i++) {
    await order(link)
    await decide(true)
    await decide(true)
  }
  const phone = world.as(mei)
  const apply = (money: string, more = {}) =>
    phone.call('account/applymoney', { money, uid: mei.id, ...more })
  const standing = async () => {
    const { balance, tx } = await records(mei)
    return [balance, tx]
  }
  const payouts = async (status: number) =>
    (await world.shopAs(mei).call('account/applylist', { uid: mei.id, status })).data!
  return { ...shoppers, apply, standing, payouts }
}

it('pays the owner of a link for what anybody buys through it, once for each tap', async () => {
  const { world, mei, lei, linkOf, order, records, decide } = createShoppers()
  const losses = async () => (await world.as(mei).call('zuser/losses', {})).data
  const link = await linkOf(mei)
  expect(await linkOf(mei)).toBe(link)
  expect(await linkOf(lei)).not.toBe(link)

  await order(link)
  expect(await records(lei)).toMatchObject({ pdd_order: [], balance: 0 })
  expect((await records(mei)).pdd_order).toMatchObject([
    { order_amount: 7900, promotion_amount: 1580, order_status: 1, price_compare_status: 0 },
  ])
  await decide(true)
  expect(await records(mei)).toMatchObject({ pdd_order: [{ order_status: 3 }], balance: 0 })
  expect(await losses()).toEqual(['未到账的购物返佣￥6.32'])
  await decide(true)
  expect(await records(mei)).toMatchObject({ pdd_order: [{ order_status: 5 }], balance: 6.32, tx: 0 })
  expect(await losses()).toEqual(['返佣￥6.32'])
})

it('pays nothing for an order that fails, and tells why', async () => {
  const { mei, linkOf, order, records, decide } = createShoppers()
  await order(await linkOf(mei))
  await decide(true)
  await decide(false, '买家退货')
  expect(await records(mei)).toMatchObject({
    pdd_order: [{ order_status: 4, fail_reason: '买家退货' }],
    balance: 0,
  })
})

it('leads whoever reads the code of a goods outside the app to that goods', async () => {
  const { app } = createWorld()
  const code = await app.request(`/shop/pages/product/product?goods_sign=${GOODS}`)
  expect(await (await app.request(code.headers.get('location')!)).text()).toContain('野点羽毛球拍')
})

it('gives nobody a link in the name of somebody else', async () => {
  const { mei, lei, linkOf } = createShoppers()
  const custom_parameters = { uid: mei.id, time: 0, platform: 'app', openid: mei.openid, page_sign: '' }
  expect(await linkOf(lei, { custom_parameters })).toBe('登录信息已变化，请重新登录')
})

it('pays out between 20 yuan and the balance, also when asked twice at once', async () => {
  const { apply, standing, payouts } = await createEarner()
  expect(await standing()).toEqual([37.92, 0])
  for (const money of ['19.99', '020', '20.123', '2e1', '-20'])
    expect(await apply(money), money).toMatchObject({ code: 0, msg: '金额不符合规则，请重新填写！' })
  expect(await apply('37.93')).toMatchObject({ code: 0, msg: '返佣余额不足' })

  const both = await Promise.all([apply('20.'), apply('20')])
  expect(both.map(({ code }) => code).sort()).toEqual([0, 1])
  expect(await standing()).toEqual([17.92, 20])
  expect(await payouts(1)).toMatchObject([{ money: 20, status: 1 }])
})

it('asks for a payout once when the answer was lost', async () => {
  const { apply, standing } = await createEarner()
  for (const _ of [1, 2]) expect(await apply('20', { purchase_id: 'a' })).toMatchObject({ code: 1 })
  expect(await standing()).toEqual([17.92, 20])
})

it.each([
  [true, 4, [17.92, 20]],
  [false, 3, [37.92, 0]],
])('shows the payment code to the operator, who pays or not: %s', async (accept, status, left) => {
  const { apply, standing, payouts, decide } = await createEarner()
  await apply('20')
  expect(await decide(accept)).toMatchObject({
    lines: ['申请￥20.00', '微信号：xiaomei', '手机号：13912345678'],
    pictures: ['/oss/picture/code.jpg'],
  })
  expect(await standing()).toEqual(left)
  expect([await payouts(1), await payouts(status)]).toMatchObject([[], [{ money: 20, status }]])
})

it('pays nothing while there is no payment code to pay to', async () => {
  const { world, mei, apply, standing, handInCode } = await createEarner()
  await handInCode(mei, '')
  expect(await apply('20')).toMatchObject({ code: 0, msg: '请先上传微信收款码，返佣会付到那里' })
  expect(await apply('40')).toMatchObject({ code: 0, msg: '返佣余额不足' })
  expect(await standing()).toEqual([37.92, 0])

  await handInCode(mei)
  await apply('20')
  await handInCode(mei, '')
  const { id } = (await world.desk.call('decisions', {})).data![0]!
  expect(await world.desk.call('decisions', { id, accept: true })).toMatchObject({ code: 0 })
  expect(await world.desk.call('decisions', { id, accept: false })).toMatchObject({ code: 1, data: [] })
  expect(await standing()).toEqual([37.92, 0])
})

it('takes money out of no other purse', async () => {
  const { world, lei, handInCode } = await createEarner()
  await handInCode(lei)
  await world.desk.call('coins', { waste_id: lei.waste_id, amount: 100 })
  const answer = await world.as(lei).call('account/applymoney', { money: '20', uid: lei.id })
  expect(answer).toMatchObject({ code: 0, msg: '返佣余额不足' })
})

import { expect, it } from 'vitest'
import { transact } from '../database'
import { closeAccount } from '../rules/account/closing'
import { createWorld } from '../world'

const recharge = { title: '用户充值!', memo: '用户充值!', classify: 0, pay_type: 1 }

async function createPayer() {
  const world = createWorld()
  const mei = world.person({ nickname: '小美' })
  const phone = world.as(mei)
  const order = async (money: number | string, more = {}) =>
    phone.call('account/order', { ...recharge, money, ...more })
  const balance = async (caller = phone) => (await caller.call('ucenter/account', {})).data!.account_money
  return { world, phone, order, balance }
}

it('books the coins once, however often the payment app says that it was paid', async () => {
  const { world, phone, order, balance } = await createPayer()
  const { data: trade } = await order('15')
  const { data: signed } = await phone.call('alipay/alipay', { out_trade_no: trade! })
  expect(await world.payment.call('look', { order: signed! })).toMatchObject({ data: { money: 15 } })
  expect(await balance()).toBe(0)

  const pay = () => world.payment.call('pay', { order: signed! })
  expect((await Promise.all([pay(), pay()])).map(({ code }) => code)).toEqual([1, 1])
  expect(await balance()).toBe(15)
})

it('books what WeChat was paid to the friend it was for', async () => {
  const { world, phone, order, balance } = await createPayer()
  const friend = world.person()
  const { data: trade } = await order(20, { pay_type: 2, ta: friend.waste_id })
  const { data: prepaid } = await phone.call('account/wxapppay', { trade_no: trade! })
  await world.payment.call('pay', { order: prepaid!.prepayid })
  expect([await balance(), await balance(world.as(friend))]).toEqual([0, 20])
  const { data } = await world.as(friend).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toBe('小美给你充值了20星币。')
})

it('takes no money for an account that has been closed meanwhile', async () => {
  const { world, phone, order } = await createPayer()
  const friend = world.person()
  const { data: trade } = await order(20, { ta: friend.waste_id })
  const { data: signed } = await phone.call('alipay/alipay', { out_trade_no: trade! })
  transact(world.db, (work) => closeAccount(work, friend))
  expect(await world.payment.call('pay', { order: signed! })).toMatchObject({ code: 0 })
})

it('takes only what the app server has signed, and signs only own orders', async () => {
  const { world, phone, order, balance } = await createPayer()
  const { data: cheap } = await order(10)
  const { data: dear } = await order(500)
  const { data: signed } = await phone.call('alipay/alipay', { out_trade_no: cheap! })
  for (const forged of [signed!.replace(cheap!, dear!), `out_trade_no=${dear}&sign=`, dear!, ''])
    expect((await world.payment.call('pay', { order: forged })).code).toBe(0)
  expect(await balance()).toBe(0)

  const stranger = world.as(world.person())
  expect((await stranger.call('alipay/alipay', { out_trade_no: cheap! })).code).toBe(0)
})

it.each([
  [9.99, '充值金额最低10元!'],
  [0, '充值金额最低10元!'],
  [10.005, '充值金额最多两位小数！'],
  [1e9, '单笔最多充值999999元'],
])('takes no order of %s yuan', async (money, msg) => {
  const { order } = await createPayer()
  expect(await order(money)).toMatchObject({ code: 0, msg })
})

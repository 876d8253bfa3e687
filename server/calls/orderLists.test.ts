import { expect, it } from 'vitest'
import { transact, type Work } from '../database'
import { book, giveBack, hold, settle } from '../rules/money/ledger'
import { confirmPayment } from '../rules/money/payments'
import { orderPayment } from '../rules/money/recharges'
import type { User } from '../tables/users'
import { createWorld } from '../world'

/** Two people with star coins, and a way to read the order lists of each. */
function createTraders() {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  const work = <Result>(task: (work: Work) => Result) => {
    world.wait(1)
    return transact(world.db, task)
  }
  work((work) => {
    for (const to of [mei, bo]) book(work, { to, cents: 100_00, reason: 'desk', memo: '平台赠送' })
  })

  /** Lines such as "平台赠送 100 1": title, money and state. */
  async function list(user: User, code: 1 | 3 | 4 | 5, in_out: 0 | 1, order_state?: '' | 0 | 1) {
    const { data } = await world.as(user).call('order/orderlist', { code, in_out, order_state })
    return data!.data.map((row) => 'title' in row && `${row.title} ${row.money} ${row.state}`)
  }
  return { world, mei, bo, work, list }
}

it('lists recharges for the one who pays and the one who gets the coins, paid or not', async () => {
  const { mei, bo, work, list } = createTraders()
  const order = { title: '用户充值!', memo: '用户充值!', pay_type: 1, goods: 'coins' } as const
  const own = work((work) => orderPayment(work, mei, { ...order, cents: 50_00 }))
  const present = work((work) => orderPayment(work, mei, { ...order, cents: 20_00, receiver: bo }))
  work((work) => orderPayment(work, mei, { ...order, cents: 10_00 }))
  for (const trade_no of [own, present]) work((work) => confirmPayment(work, trade_no))

  expect(await list(mei, 1, 0)).toEqual([
    '用户充值! 10 0',
    '用户充值! 20 1',
    '用户充值! 50 1',
    '平台赠送 100 1',
  ])
  expect(await list(mei, 1, 0, 0)).toEqual(['用户充值! 10 0'])
  expect(await list(bo, 1, 0, 1)).toEqual(['用户充值! 20 1', '平台赠送 100 1'])
})

it('lists withdrawals once, whatever the operator decides', async () => {
  const { world, work, list } = createTraders()
  const mei = world.person({ mobile: '13912345678', real_authentication: 2 })
  work((work) => book(work, { to: mei, cents: 100_00, reason: 'desk', memo: '平台赠送' }))
  const phone = world.as(mei)
  await phone.call('withdrawal/addbankcard', {
    cardnumber: '6222021234567890',
    uname: '小美',
    bankinfo: '杭州',
  })
  const { data: accounts } = await phone.call('withdrawal/paywithdrawal', {})
  for (const money of [10, 20, 30]) {
    world.wait(1)
    await phone.call('withdrawal/dowithdraw', { oid: accounts!.data[0]!.id, money })
  }
  const { data: decisions } = await world.desk.call('decisions', {})
  for (const [place, accept] of [true, false].entries())
    await world.desk.call('decisions', { id: decisions![place]!.id, accept })

  expect(await list(mei, 1, 1)).toEqual([
    '提现到银行卡 30 0',
    '提现到银行卡（未通过，已退回） 20 2',
    '提现到银行卡 10 1',
  ])
  expect(await list(mei, 1, 1, 0)).toEqual(['提现到银行卡 30 0'])
  expect(await list(mei, 1, 0)).toEqual(['平台赠送 100 1'])
})

it('lists held money as not paid yet for whom it is meant', async () => {
  const { mei, bo, work, list } = createTraders()
  const order = { reason: 'mentor_order', from: mei, other: bo, memo: '导师服务' } as const
  for (const [subject, cents] of [
    ['a', 30_00],
    ['b', 20_00],
    ['c', 10_00],
  ] as const)
    work((work) => hold(work, { ...order, subject, cents }))
  work((work) => hold(work, { ...order, reason: 'red_packet', subject: 1, cents: 5_00 }))
  work((work) => settle(work, { reason: 'mentor_order', subject: 'a' }, { to: bo, memo: '服务收入' }))
  work((work) => giveBack(work, { reason: 'mentor_order', subject: 'b' }, '已退回'))

  expect(await list(bo, 5, 0)).toEqual(['服务收入 30 1', '导师服务 10 0'])
  expect(await list(bo, 5, 0, 0)).toEqual(['导师服务 10 0'])
  expect(await list(mei, 5, 1)).toEqual(['导师服务 10 1', '导师服务 20 1', '导师服务 30 1'])
  expect(await list(mei, 5, 0)).toEqual(['已退回 20 1'])
  // What is in a red packet shows once it is opened.
  expect(await list(bo, 3, 0)).toEqual([])
})

it('shows 21 calls on two pages, by the balance before and after', async () => {
  const { world, mei, work } = createTraders()
  for (let minute = 1; minute <= 21; minute++)
    work((work) => book(work, { from: mei, cents: 1_10, reason: 'call', memo: `第${minute}分钟` }))
  const call = (page: number) =>
    world.as(mei).call('order/orderlist', { code: 2, in_out: 1, page, pagesize: 20 })
  const [first, second] = [(await call(1)).data!, (await call(2)).data!]
  expect([first.total, first.data.length]).toEqual([21, 20])
  expect(second.data).toMatchObject([{ memo: '第1分钟', before: 100, after: 98.9 }])
})

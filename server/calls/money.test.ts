import { expect, it } from 'vitest'
import { transact } from '../database'
import { userById } from '../rules/account/accounts'
import { book } from '../rules/money/ledger'
import { encipher } from '../rules/account/passwords'
import { identities } from '../tables/identities'
import { createWorld } from '../world'

/** Somebody with 100 star coins who may withdraw to a bank card. */
async function createEarner(given: { mobile?: string | null; real_authentication?: number } = {}) {
  const world = createWorld()
  const mei = world.person({ mobile: '13912345678', real_authentication: 2, ...given })
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const phone = world.as(mei)
  await phone.call('withdrawal/addbankcard', {
    cardnumber: '6222 0212 3456 7890',
    uname: '林小溪',
    bankinfo: '杭州西湖支行',
  })
  const proven = { card_name: encipher('王小美'), card_number: '', front_card: '', back_card: '' }
  world.db
    .insert(identities)
    .values({ ...proven, user_id: mei.id })
    .run()
  const accounts = async () => (await phone.call('withdrawal/paywithdrawal', {})).data!.data
  const [card] = await accounts()
  const withdraw = (money: number | string, more = {}) =>
    phone.call('withdrawal/dowithdraw', { oid: card!.id, money, ...more })
  const standing = async () => {
    const { account_money, tx_money_count } = (await phone.call('ucenter/account', {})).data!
    return [account_money, tx_money_count]
  }
  const decide = async (accept: boolean) => {
    const [decision] = (await world.desk.call('decisions', {})).data!
    await world.desk.call('decisions', { id: decision!.id, accept, reason: '账户姓名不一致' })
    return decision!.lines
  }
  return { world, mei, phone, accounts, card: card!, withdraw, standing, decide }
}

it.each([
  [true, 50, '扣除手续费后￥48.50'],
  [false, 100, '账户姓名不一致'],
])('keeps what is withdrawn until the operator decides: %s', async (accept, left, told) => {
  const { world, phone, withdraw, standing, decide } = await createEarner()
  await phone.call('user/savecid', { cid: 'phone' })
  expect(await withdraw('50')).toMatchObject({ code: 1 })
  expect(await standing()).toEqual([50, 9])

  expect(await decide(accept)).toEqual([
    '提现到银行卡：￥48.50（申请￥50.00，手续费￥1.50）',
    '实名：王小美',
    '收款人：林小溪',
    '银行卡号：6222021234567890',
    '开户行：杭州西湖支行',
  ])
  expect(await standing()).toEqual([left, 9])
  const { data } = await phone.call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toContain(told)
  expect(world.pushes('phone')).toMatchObject([{ title: '提现', content: data!.data[0]!.memo }])
})

it('withdraws once when the answer was lost, and never more than there is', async () => {
  const { withdraw, standing } = await createEarner()
  for (const _ of [1, 2]) expect(await withdraw(60, { purchase_id: 'a' })).toMatchObject({ code: 1 })
  expect(await standing()).toEqual([40, 9])
  const both = await Promise.all([withdraw(30), withdraw(30)])
  expect(both.map(({ code }) => code).sort()).toEqual([1, 2])
  expect(await standing()).toEqual([10, 8])
})

it('pays out ten times a day', async () => {
  const { world, withdraw, standing } = await createEarner()
  for (let i = 0; i < 10; i++) {
    await withdraw(10)
    await world.desk.call('decisions', {
      id: (await world.desk.call('decisions', {})).data![0]!.id,
      accept: false,
    })
  }
  expect(await withdraw(10)).toMatchObject({ code: 0, msg: '今日提现次数已用完!' })
  // It is noon.
  world.wait(12 * 3600)
  expect(await standing()).toEqual([100, 10])
})

it.each([
  ['9.99', '提现金额最低10元!'],
  ['200.01', '单笔提现金额最高200元!'],
  ['10.123', '输入的金额不正确!'],
])('pays out no %s yuan', async (money, msg) => {
  const { withdraw, standing } = await createEarner()
  expect(await withdraw(money)).toMatchObject({ code: 0, msg })
  expect(await standing()).toEqual([100, 10])
})

it.each([
  [{ mobile: null }, '用户还未绑定手机号!'],
  [{ real_authentication: 1 }, '用户还未实名认证!'],
])('pays nothing to somebody unproven: %o', async (given, msg) => {
  const { withdraw } = await createEarner(given)
  expect(await withdraw(10)).toMatchObject({ code: 0, msg })
})

it('pays to own accounts only', async () => {
  const { world, card, withdraw } = await createEarner()
  const thief = world.person({ mobile: '13912345679', real_authentication: 2 })
  await world.desk.call('coins', { waste_id: thief.waste_id, amount: 100 })
  for (const oid of [card.id, 0])
    expect(await world.as(thief).call('withdrawal/dowithdraw', { oid, money: 10 })).toMatchObject({
      code: 0,
      msg: '请选择收款账户！',
    })
  expect(await withdraw(10, { oid: card.id })).toMatchObject({ code: 1 })
})

it('closes no account while a withdrawal is decided, and says before what is lost', async () => {
  const { phone, withdraw, decide } = await createEarner()
  await withdraw(50)
  const refusal = { code: 0, msg: '你有提现正在审核，请等审核结束后再注销账号' }
  expect(await phone.call('zuser/losses', {})).toMatchObject(refusal)
  expect(await phone.call('zuser/logoff', {})).toMatchObject(refusal)
  await decide(false)

  expect(await phone.call('zuser/losses', {})).toMatchObject({ data: ['100星币'] })
  expect(await phone.call('zuser/logoff', {})).toMatchObject({ code: 1 })
})

it('adds each account once, and prefers the newest', async () => {
  const { world, phone, accounts, card } = await createEarner()
  const authorise = async () => {
    const fields = { account: '小溪', appId: '', scheme: '', scope: '', state: '' }
    const { data } = await world.services.call('alipay', fields)
    return data!.auth_code
  }
  world.wait(1)
  const code = await authorise()
  expect(await phone.call('alipay/aliopenid', { code })).toMatchObject({ code: 1 })
  expect(await phone.call('alipay/aliopenid', { code })).toMatchObject({ code: 0 })
  await phone.call('alipay/aliopenid', { code: await authorise() })
  expect(await accounts()).toMatchObject([
    { type: 1, is_default: 1, wechat_name: '小溪', card_number: '' },
    { ...card, is_default: 0, card_number: '6222021234567890' },
  ])
})

it('lists the WeChat account that somebody signs in with, and pays to it', async () => {
  const { world, accounts: others } = await createEarner()
  const enter = async () => {
    const { data } = await world.services.call('wechat', { account: '山月' })
    return (await world.stranger.call('user/appwxlogin', { code: data!.code })).data!
  }
  const { id } = await enter()
  await enter()
  const phone = world.as(userById(world.db, id))
  const { data } = (await phone.call('withdrawal/paywithdrawal', {})).data!
  expect(data).toMatchObject([{ type: 2, is_default: 1, wechat_name: '山月', card_number: '' }])
  expect(data[0]!.wechat_avatar).toMatch(/^http.+\.jpg$/)
  expect(await others()).toHaveLength(1)
})

it.each([
  [{ cardnumber: '6222' }, '请输入正确的银行卡号！'],
  [{ uname: ' ' }, '请输入收款人!'],
  [{ bankinfo: '行'.repeat(51) }, '开户行信息最多50个字！'],
])('adds no card with %o', async (wrong, msg) => {
  const { phone, accounts } = await createEarner()
  const form = { cardnumber: '6222021234567891', uname: '林小溪', bankinfo: '杭州西湖支行', ...wrong }
  expect(await phone.call('withdrawal/addbankcard', form)).toMatchObject({ code: 0, msg })
  expect(await accounts()).toHaveLength(1)
})

it('tells the history of one balance, the newest first', async () => {
  const { world, mei, phone } = await createEarner()
  const stars = { currency: 'account_common_virtual_price', memo: '' } as const
  transact(world.db, (work) => {
    book(work, { ...stars, to: mei, cents: 1550, reason: 'sign_in' })
    book(work, { ...stars, from: mei, cents: 1000, reason: 'star_shop' })
  })
  const history = await phone.call('bundle/revenuedetails', { fields: 'account_common_virtual_price' })
  expect(history.data!.data).toMatchObject([
    { event: 70, before: 15.5, after: 5.5 },
    { event: 50, before: 0, after: 15.5 },
  ])
  expect(await phone.call('bundle/revenuedetails', { fields: 'id' as 'account_money' })).toMatchObject({
    code: 0,
  })
})

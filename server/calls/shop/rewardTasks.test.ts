import { expect, it } from 'vitest'
import { transact } from '../../database'
import { block } from '../../rules/people/blocks'
import type { User } from '../../tables/users'
import { createWorld } from '../../world'

const picture = 'http://localhost/oss/picture/step.jpg'
const form = {
  title: '关注店铺',
  type_id: '1',
  task_remark: '打开店铺，点关注',
  task_pics: [picture],
  checkout_remark: '截图里能看到“已关注”',
  checkout_pics: [picture],
  number: 3,
  price: 0.8,
  date_type: 0,
  message: '你的昵称',
  task_link: 'shop.example/a',
  percent_type: 1,
  device_type: ['1', '2'] as ('1' | '2')[],
}

/** 小美 has paid for a task with three places. */
async function createTask(more = {}) {
  const world = createWorld()
  const mei = world.person()
  const publisher = world.shopAs(mei)

  async function topUp(trade_no: string, pay_money: number) {
    const order = await publisher.call('payed/payorder', { trade_no, pay_money })
    if (!order.data) return order.msg
    const signed = (await world.as(mei).call('alipay/alipay', { out_trade_no: order.data })).data
    return signed ? (await world.payment.call('pay', { order: signed })).msg : '已支付'
  }
  const publish = (given = {}) => publisher.call('mzktask/addtask', { ...form, ...more, ...given })
  const coins = async (user: User) => (await world.shopAs(user).call('mzktask/getuser', {})).data
  /** What can be paid out. */
  const earned = async (user: User) =>
    (await world.shopAs(user).call('account/orderrecord', {})).data!.balance
  const take = async (user: User) => (await world.shopAs(user).call('mzktask/apply', { id: 1 })).msg
  const prove = async (user: User, form_remark = '小雷') =>
    (
      await world.shopAs(user).call('mzktask/taskadd', {
        form_remark,
        form_pics: [picture],
        task_id: 1,
      })
    ).msg
  const look = async (user: User) =>
    (await world.shopAs(user).call('mzktask/taskdetail', { id: 1 })).data!.data
  const decisions = async () => (await world.desk.call('decisions', {})).data!
  const decide = async (accept: boolean) =>
    world.desk.call('decisions', { id: (await decisions())[0]!.id, accept })
  await topUp('202605011200007', 2.4)
  return { world, mei, topUp, publish, coins, earned, take, prove, look, decisions, decide }
}

it('offers a task once star coins have paid for all places', async () => {
  const { world, mei, topUp, publish, coins } = await createTask()
  expect(await publish({ number: 4 })).toMatchObject({
    code: 2,
    msg: '账户余额不足￥3.20，任务没有发布，请先充值！',
  })
  for (const _ of [1, 2]) expect(await publish({ purchase_id: 'a' })).toMatchObject({ code: 1 })
  expect(await coins(mei)).toBe(0)
  const { data } = await world.shopAs(mei).call('mzktask/mzklist', { page: 1, row: 30 })
  expect(data!.data).toEqual([{ id: 1, title: '关注店铺', take_ttl_str: '30分钟', rmb: 0.8 }])

  // The same order number is paid once.
  expect(await topUp('202605011200007', 2.4)).toBe('已支付')
  expect(await coins(mei)).toBe(0)
})

it('gives the last place to one of two who want it at once', async () => {
  const { world, publish, take, look } = await createTask()
  await publish()
  const takers = Array.from({ length: 4 }, () => world.person())
  const answers = await Promise.all(takers.map(take))
  expect(answers.filter((msg) => msg === '任务已被领取完了')).toHaveLength(1)
  expect(await look(takers[0]!)).toMatchObject({ sub_times: 0, yes: 1, enabled: 1 })
  expect(await take(takers[0]!)).toBe('你已经参与过这个任务了')
})

it('pays for an accepted proof once', async () => {
  const { world, publish, earned, take, prove, look, decide } = await createTask()
  await publish()
  const lei = world.person()
  expect(await prove(lei)).toBe('请先领取任务')
  await take(lei)
  expect(await look(lei)).toMatchObject({
    info_text: '打开店铺，点关注\n任务链接：https://shop.example/a',
    valid_text: '截图里能看到“已关注”\n需要留言：你的昵称',
    valid_examples: [picture],
  })
  expect(await prove(lei)).toBe('提交成功，请等待审核')
  expect(await prove(lei)).toBe('已经提交过了，请等待审核')
  await decide(true)
  expect(await earned(lei)).toBe(0.8)
  expect(await prove(lei)).toBe('这个任务已经审核通过了')
  // Its time for a decision runs out now.
  world.wait(3600)
  expect(await earned(lei)).toBe(0.8)
})

it('accepts a proof that nobody has examined in time, and frees a place without one', async () => {
  const { world, mei, publish, earned, take, prove, look, decisions } = await createTask()
  await publish()
  const [lei, idle] = [world.person({ nickname: '小雷' }), world.person()]
  for (const taker of [lei, idle]) await take(taker)
  await prove(lei, '我是小雷')
  const { data: notices } = await world.as(mei).call('notice/mynotice', {})
  expect(notices!.data[0]!.memo).toBe('小雷提交了任务“关注店铺”的完成证明：我是小雷')
  world.wait(1799)
  expect([await earned(lei), (await look(lei)).sub_times]).toEqual([0, 1])
  world.wait(1)
  expect([await earned(lei), await earned(idle), (await look(lei)).sub_times]).toEqual([0.8, 0, 2])
  expect(await decisions()).toEqual([])
})

it('brings nobody the words of somebody whom they have blocked', async () => {
  const { world, mei, publish, take, prove } = await createTask()
  await publish()
  const lei = world.person({ nickname: '小雷' })
  await take(lei)
  transact(world.db, (work) => block(work, mei, lei))
  await prove(lei, '你等着')
  const { data } = await world.as(mei).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toBe('小雷提交了任务“关注店铺”的完成证明。')
})

it('ends a task after 30 days and pays back its free places, and one that becomes free later', async () => {
  const { world, mei, publish, coins, earned, take, prove, look, decide } = await createTask()
  await publish({ date_type: 7 })
  const [lei, late] = [world.person(), world.person()]
  world.wait(29 * 86_400)
  for (const taker of [lei, late]) await take(taker)
  expect(await coins(mei)).toBe(0)
  world.wait(86_400)
  expect([await coins(mei), (await look(mei)).sub_times]).toEqual([0.8, 0])
  const { data } = await world.as(mei).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toContain('0.8星币已退回')

  // Whoever has a place can still earn its money.
  for (const taker of [lei, late]) await prove(taker)
  await decide(true)
  await decide(false)
  world.wait(1)
  expect([await earned(lei), await earned(late), await coins(mei)]).toEqual([0.8, 0, 1.6])
  expect((await look(mei)).sub_times).toBe(0)
})

it('gives the place of a refused proof to somebody else, or back to whoever mends it first', async () => {
  const { world, mei, publish, coins, earned, take, prove, look, decide } = await createTask()
  await publish()
  const lei = world.person()
  await take(lei)
  await prove(lei)
  await decide(false)
  expect([await earned(lei), (await look(lei)).sub_times]).toEqual([0, 3])
  const { data } = await world.shopAs(lei).call('mzktask/applylist', { status: 3, page: 1, row: 20 })
  expect(data!.data).toMatchObject([{ t_id: 1, tags: '关注互动 · 安卓 · 苹果' }])

  expect(await prove(lei, '小雷，这次看得清')).toBe('提交成功，请等待审核')
  expect((await look(lei)).sub_times).toBe(2)
  await decide(false)
  for (let i = 0; i < 3; i++) await take(world.person())
  expect(await prove(lei)).toBe('任务已被领取完了')
  world.wait(1800)
  await prove(lei)
  await decide(true)
  expect(await earned(lei)).toBe(0.8)
  world.wait(30 * 86_400)
  expect(await coins(mei)).toBe(1.6)
})

it('lists a task as often as somebody has done it', async () => {
  const { world, publish, take, prove, decide } = await createTask()
  await publish({ percent_type: 3 })
  const lei = world.person()
  for (const _ of [1, 2]) {
    await take(lei)
    await prove(lei)
    await decide(true)
  }
  const { data } = await world.shopAs(lei).call('mzktask/applylist', { status: 2, page: 1, row: 20 })
  expect(data!.data).toMatchObject([
    { id: 2, t_id: 1 },
    { id: 1, t_id: 1 },
  ])
})

it('takes a proof for each day on which somebody has taken a daily task', async () => {
  const { world, publish, take, prove } = await createTask()
  await publish({ percent_type: 2, date_type: 7 })
  const lei = world.person()
  await take(lei)
  world.wait(86_400)
  await take(lei)
  const answers = [await prove(lei), await prove(lei), await prove(lei)]
  expect(answers).toEqual(['提交成功，请等待审核', '提交成功，请等待审核', '已经提交过了，请等待审核'])
})

it('counts what a task holds among what is lost with its account', async () => {
  const { world, mei, topUp, publish } = await createTask()
  await publish()
  await topUp('202605011200018', 1)
  expect((await world.as(mei).call('zuser/losses', {})).data).toEqual(['3.4星币'])
})

it('gives somebody else the places of whoever closes the account', async () => {
  const { world, publish, take, prove, look, decisions } = await createTask()
  await publish()
  const [lei, idle, other] = [world.person(), world.person(), world.person()]
  for (const taker of [lei, idle]) await take(taker)
  await prove(lei)
  expect((await world.as(lei).call('zuser/losses', {})).data).toEqual(['未到账的任务奖励￥0.80'])
  for (const taker of [lei, idle]) await world.as(taker).call('zuser/logoff', {})
  expect([(await look(other)).sub_times, await decisions()]).toEqual([3, []])
})

it('no longer lists the tasks of a closed account', async () => {
  const { world, mei, publish } = await createTask()
  await publish()
  await world.as(mei).call('zuser/logoff', {})
  const { data } = await world.shopAs(world.person()).call('mzktask/mzklist', { page: 1 })
  expect(data!.data).toEqual([])
})

it.each([0, 0.001, 100_000])('orders no top-up of %s yuan', async (money) => {
  const { mei, topUp, coins } = await createTask()
  expect(await topUp('202605011200018', money)).toMatch(/金额|最高/)
  expect(await coins(mei)).toBe(2.4)
})

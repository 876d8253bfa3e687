import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import { beforeEach, expect, it, test } from 'vitest'
import type { Sent } from '#contract/call'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { NoticeKind } from '#contract/notice'
import { type taskMarketCalls, TaskOrderState, TaskState } from '#contract/taskMarket'
import { now } from '../clock'
import { transact } from '../database'
import { bucket, unnamed } from '../media/folders'
import { closeAccount } from '../rules/account/closing'
import { balanceOf, book } from '../rules/money/ledger'
import { block } from '../rules/people/blocks'
import { holds } from '../tables/ledger'
import { task_orders } from '../tables/taskMarket'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const proof = htmlEncodeByRegExp('<p>做完了，请查收</p>')
const form: Sent<(typeof taskMarketCalls)['task/addtask']> = {
  task_title: '周末调查',
  task_number: '5',
  task_unit_money: '10',
  category_id: 8,
  category_memo: '',
  use_devices: 0,
  people_type: 0,
  settlement_time: 0,
  task_direction: proof,
}

let world: ReturnType<typeof createWorld>
let mei: User
let lin: User
beforeEach(() => {
  world = createWorld()
  ;[mei, lin] = [world.person(), world.person({ task_ratio: 1.2 })]
  transact(world.db, (work) => book(work, { to: mei, cents: 10_000, reason: 'desk', memo: '' }))
})

const balance = (user: User) => balanceOf(world.db, user) / 100
const listed = async (user: User) => (await world.as(user).call('task/tasklist', {})).data!.data

/** Lets 小美 publish a task, which an operator accepts, and answers its code. */
async function publish(changed: Partial<typeof form> = {}) {
  await world.as(mei).call('task/addtask', { ...form, ...changed })
  const [asked] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: asked!.id, accept: true })
  return (await world.as(mei).call('task/mytasklist', { in_out: 1 })).data!.data.at(0) as {
    task_code: string
  }
}

/** Lets somebody take a task, and answers the number of the order. */
async function take(user: User, { task_code }: { task_code: string }) {
  const { code, msg } = await world.as(user).call('task/claimtasks', { task_code })
  if (code !== 1) return msg
  const { data } = await world.as(user).call('task/mytasklist', { in_out: 0 })
  return (data!.data.at(0) as { order_sn: string }).order_sn
}

it('holds the money of a task until it is paid, and returns that of one which is refused', async () => {
  expect((await world.as(lin).call('task/addtask', form)).code).toBe(2)
  const symbols = { ...form, task_title: '调查😀' }
  expect((await world.as(mei).call('task/addtask', symbols)).msg).toBe('任务标题中包含特殊字符!')
  const forGood = { ...form, settlement_time: Number.MAX_SAFE_INTEGER }
  expect((await world.as(mei).call('task/addtask', forGood)).msg).toBe('任务结算时间最晚为一年后')
  await world.as(mei).call('task/addtask', { ...form, purchase_id: 'a' })
  await world.as(mei).call('task/addtask', { ...form, purchase_id: 'a' })
  expect([balance(mei), await listed(lin)]).toEqual([50, []])
  const [asked] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: asked!.id, accept: false })
  expect([balance(mei), await listed(lin)]).toEqual([100, []])
})

it('can be taken though its time of settlement has passed before an operator has looked at it', async () => {
  const settlement_time = now() + 3600
  await world.as(mei).call('task/addtask', { ...form, settlement_time })
  world.wait(7200)
  const [asked] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: asked!.id, accept: true })
  world.wait(86_400)
  const [task] = await listed(lin)
  expect(task!.settlement_time).toBeGreaterThan(settlement_time + 86_400)
  expect((await world.as(lin).call('task/claimtasks', task!)).code).toBe(1)
})

it('pays for a proof once, by the ratio of its taker, and leaves no other way to it', async () => {
  const task = await publish()
  const order_sn = await take(lin, task)
  expect(await take(lin, task)).toBe('你已经领取过该任务')
  expect(await take(mei, task)).toBe('不能领取自己发布的任务')
  expect((await listed(lin))[0]).toMatchObject({ grant_number: 1, grant_waste_ids: `[${lin.waste_id}]` })
  expect((await listed(mei))[0]!.grant_waste_ids).toBe('')

  const [publisher, taker] = [world.as(mei), world.as(lin)]
  expect((await publisher.call('task/sureorder', { order_sn })).code).toBe(0)
  expect((await publisher.call('task/applycomplete', { order_sn, illustrate: proof })).code).toBe(0)
  await taker.call('task/applycomplete', { order_sn, illustrate: proof })
  await publisher.call('task/refuse', { order_sn, reasons: htmlEncodeByRegExp('<p>图片不清楚</p>') })
  expect((await taker.call('task/taskproof', { order_sn, type: 'reason' })).data).toContain('图片不清楚')
  await taker.call('task/applycomplete', { order_sn, illustrate: proof })
  expect((await taker.call('task/sureorder', { order_sn })).code).toBe(0)
  const codes = await Promise.all([1, 2].map(() => publisher.call('task/sureorder', { order_sn })))
  expect(codes.map(({ code }) => code).toSorted()).toEqual([0, 1])
  expect([balance(lin), balance(mei)]).toEqual([12, 50])
  const told = async (phone: typeof taker) =>
    (await phone.call('notice/mynotice', {})).data!.data.map(({ classify }) => classify)
  expect(await told(taker)).toEqual([NoticeKind.taskDone, NoticeKind.taskRefused, NoticeKind.system])
  expect((await told(publisher)).slice(0, 2)).toEqual([NoticeKind.taskProof, NoticeKind.taskProof])
  expect((await taker.call('task/myranking', {})).data).toEqual({
    rank: 1,
    day_commission: 12,
    task_complete_number: 1,
  })
})

it('has places for so many, whom it pays by their own ratios', async () => {
  const [bo, late] = [world.person({ task_ratio: 0.8 }), world.person()]
  const task = await publish({ task_number: '2' })
  const orders = [await take(lin, task), await take(bo, task)]
  expect(await take(late, task)).toBe('任务已被领完')
  for (const [i, user] of [lin, bo].entries())
    await world.as(user).call('task/applycomplete', { order_sn: orders[i]!, illustrate: proof })
  for (const order_sn of orders) await world.as(mei).call('task/sureorder', { order_sn })
  world.wait(400 * 86_400)
  expect([lin, bo, mei].map(balance)).toEqual([12, 8, 80])
})

it('looks at three proofs of an order, and at none from whom its publisher has barred', async () => {
  const task = await publish()
  const [bo, chen] = [world.person(), world.person()]
  const [hers, his, theirs] = [await take(lin, task), await take(bo, task), await take(chen, task)]
  const prove = async (user: User, order_sn: string) =>
    (await world.as(user).call('task/applycomplete', { order_sn, illustrate: proof })).msg
  const refuse = (order_sn: string) => world.as(mei).call('task/refuse', { order_sn, reasons: proof })
  for (let i = 0; i < 3; i++) {
    await prove(lin, hers)
    expect((await refuse(hers)).code).toBe(1)
  }
  expect(await prove(lin, hers)).toBe('提交次数已用完')

  await prove(bo, his)
  await world.as(mei).call('task/black', { order_sn: his })
  await refuse(his)
  expect(await prove(bo, his)).toContain('已被发布者拉黑')
  // Nobody else is.
  await prove(chen, theirs)
  expect((await world.as(mei).call('task/sureorder', { order_sn: theirs })).code).toBe(1)
})

it('pays all who are at work when its publisher closes the account, and lets nobody else begin', async () => {
  const task = await publish()
  const [bo, idle, leaving, late] = Array.from({ length: 4 }, () => world.person())
  const [hers, his] = [await take(lin, task), await take(bo!, task)]
  for (const user of [idle!, leaving!]) await take(user, task)
  await world.as(lin).call('task/applycomplete', { order_sn: hers, illustrate: proof })
  expect((await world.as(lin).call('zuser/losses', {})).data).toEqual(['未到账的任务收入12星币'])
  for (const user of [mei, leaving!]) transact(world.db, (work) => closeAccount(work, user))
  expect([balance(lin), balance(bo!)]).toEqual([12, 0])
  expect(await take(late!, task)).toBe('任务已被领完')
  await world.as(bo!).call('task/applycomplete', { order_sn: his, illustrate: proof })
  expect(balance(bo!)).toBe(10)

  world.wait(30 * 86_400)
  expect(world.db.select({ left: holds.left }).from(holds).all()).toEqual([{ left: 0 }])
  expect(await take(late!, task)).toBe('任务不存在或已结束')
})

test.each<[string, (order_sn: string) => Promise<unknown>]>([
  [
    'has closed the account',
    (order_sn) => {
      transact(world.db, (work) => closeAccount(work, lin))
      return world.as(mei).call('task/sureorder', { order_sn })
    },
  ],
  [
    'is refused three times',
    async (order_sn) => {
      for (let tries = 0; tries < 3; tries++) {
        await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
        await world.as(mei).call('task/refuse', { order_sn, reasons: proof })
      }
    },
  ],
  [
    'is barred and refused',
    async (order_sn) => {
      await world.as(mei).call('task/black', { order_sn })
      await world.as(mei).call('task/refuse', { order_sn, reasons: proof })
    },
  ],
])('gives somebody else the place of a taker who %s', async (_, give) => {
  const task = await publish({ task_number: '1' })
  const order_sn = await take(lin, task)
  await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
  const bo = world.person()
  expect(await take(bo, task)).toBe('任务已被领完')
  await give(order_sn)
  const his = await take(bo, task)
  await world.as(bo).call('task/applycomplete', { order_sn: his, illustrate: proof })
  await world.as(mei).call('task/sureorder', { order_sn: his })
  expect([balance(mei), balance(lin), balance(bo)]).toEqual([90, 0, 10])
  expect((await world.as(mei).call('task/gettask', task)).data!.state).toBe(TaskState.settled)
})

it('returns the money of a proof whose taker closes the account after the settlement', async () => {
  const task = await publish()
  const order_sn = await take(lin, task)
  await take(world.person(), task)
  await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
  world.wait(30 * 86_400)
  expect(balance(mei)).toBe(90)
  transact(world.db, (work) => closeAccount(work, lin))
  expect(balance(mei)).toBe(100)
})

it('gives one place for a tap whose answer was lost', async () => {
  const wanted = { ...(await publish()), purchase_id: 'a' }
  const answers = [1, 2].map(() => world.as(lin).call('task/claimtasks', wanted))
  expect((await Promise.all(answers)).map(({ code }) => code)).toEqual([1, 1])
  expect((await listed(mei))[0]!.grant_number).toBe(1)
})

it('lets nobody who is barred take a task or prove one', async () => {
  const order_sn = await take(lin, await publish())
  await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
  await world.as(mei).call('task/black', { order_sn })
  const next = await publish({ task_number: '1' })
  expect(await take(lin, next)).toBe('您不能领取该任务!')
  expect((await listed(lin))[0]!.creator.task_blacklist).toBe(`[${lin.waste_id}]`)
})

it('brings nobody to work for somebody who has blocked them', async () => {
  const task = await publish()
  transact(world.db, (work) => block(work, mei, lin))
  expect(await take(lin, task)).toBe('您不能领取该任务!')
})

it('can be taken again after three refusals, if many times is allowed', async () => {
  const task = await publish({ people_type: 1 })
  const order_sn = await take(lin, task)
  for (let tries = 0; tries < 3; tries++) {
    expect((await world.as(lin).call('task/claimtasks', task)).msg).toBe('你已经领取过该任务')
    await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
    await world.as(mei).call('task/refuse', { order_sn, reasons: proof })
  }
  expect((await listed(lin))[0]!.grant_waste_ids).toBe('')
  expect((await world.as(lin).call('task/claimtasks', task)).code).toBe(1)
})

test.each([
  ['once', 0, [false, false]],
  ['again when the first is done', 1, [true, true]],
  ['once a day', 2, [false, true]],
] as const)('a task can be taken %s', async (_, people_type, [sameDay, nextDay]) => {
  const task = await publish({ people_type })
  const order_sn = await take(lin, task)
  await world.as(lin).call('task/applycomplete', { order_sn, illustrate: proof })
  await world.as(mei).call('task/sureorder', { order_sn })
  expect((await world.as(lin).call('task/claimtasks', task)).code === 1).toBe(sameDay)
  world.db.delete(task_orders).where(eq(task_orders.sort_num, 2)).run()
  world.wait(86_400)
  expect((await world.as(lin).call('task/claimtasks', task)).code === 1).toBe(nextDay)
})

it('returns what nobody can earn any more when it settles, and approves what is not examined', async () => {
  const now = (await world.desk.call('clock', {})).data!
  const task = await publish({ settlement_time: now + 86_400 })
  const [first, second, third] = [lin, world.person(), world.person()]
  const proven = [await take(first, task), await take(second, task)]
  await take(third, task)
  for (const [i, user] of [first, second].entries())
    await world.as(user).call('task/applycomplete', { order_sn: proven[i]!, illustrate: proof })
  world.wait(86_400)
  expect(balance(mei)).toBe(80)
  await world.as(mei).call('task/refuse', { order_sn: proven[0]!, reasons: proof })
  expect(balance(mei)).toBe(90)
  world.wait(3 * 86_400)
  expect([balance(second), balance(mei)]).toEqual([10, 90])
})

const told = async (user: User) => (await world.as(user).call('notice/mynotice', {})).data!.data[0]!.memo

it('tells whoever is still at work on a task when it settles', async () => {
  await take(lin, await publish())
  world.wait(30 * 86_400)
  expect(await told(lin)).toBe('你领取的任务“周末调查”已结算，不能再提交。')
  const { data } = await world.as(lin).call('task/mytasklist', { in_out: 0 })
  expect(data!.data).toMatchObject([{ state: TaskOrderState.refused, apply_number: 0 }])
})

it('returns the money of a task that no operator has looked at for a week', async () => {
  await world.as(mei).call('task/addtask', form)
  world.wait(7 * 86_400 - 1)
  expect(balance(mei)).toBe(50)
  world.wait(1)
  expect(balance(mei)).toBe(100)
  expect(await told(mei)).toBe('你的任务“周末调查”未通过审核，金额已退回。原因：7天内没有人审核。')
  expect((await world.desk.call('decisions', {})).data).toEqual([])
})

it('keeps pictures of the own bucket in a text, and nothing that could run or spy', async () => {
  const html = `<p onclick="x()">看图<img src="http://localhost/oss/pictures/camp.jpg" alt="图像" onerror="x()">
    <img src="https://spy.example/a.jpg"><script>x()</script></p>`
  const { task_code } = await publish({ task_direction: htmlEncodeByRegExp(html) })
  const { data } = await world.as(lin).call('task/gettask', { task_code })
  expect(data!.task_direction).toContain(htmlEncodeByRegExp('<img src="/oss/pictures/camp.jpg" alt="图像">'))
  expect(data!.task_direction).not.toMatch(/onclick|onerror|script|spy/)
})

it('brings back a picture on its way out that a text names, and takes no text whose picture is gone', async () => {
  const place = `picture/${randomUUID()}.jpg`
  for (const folder of [bucket, unnamed]) mkdirSync(join(folder, 'picture'), { recursive: true })
  writeFileSync(join(unnamed, place), '')
  const task_direction = htmlEncodeByRegExp(`看图<img src="http://localhost/oss/${place}">`)
  await publish({ task_direction })
  expect(existsSync(join(bucket, place))).toBe(true)

  rmSync(join(bucket, place))
  const { msg } = await world.as(mei).call('task/addtask', { ...form, task_direction })
  expect(msg).toContain('已过期')
})

it('leaves the picture of a refused text to the draft that still names it', async () => {
  const place = `picture/${randomUUID()}.jpg`
  mkdirSync(join(bucket, 'picture'), { recursive: true })
  writeFileSync(join(bucket, place), '')
  const isLeftToRecords = () => statSync(join(bucket, place)).mtimeMs === 0
  const task_direction = htmlEncodeByRegExp(`看图<img src="http://localhost/oss/${place}">`)
  const refused = await world
    .as(mei)
    .call('task/addtask', { ...form, task_direction, task_unit_money: '999' })
  expect([refused.code, isLeftToRecords()]).toEqual([2, false])
  await publish({ task_direction })
  expect(isLeftToRecords()).toBe(true)
})

import { eq } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { Mark } from '#contract/marks'
import { VIDEO_STARS } from '#contract/stars'
import { transact } from '../database'
import { finishTask } from '../rules/stars/dailyTasks'
import { seedGifts } from '../seed/gifts'
import { articles } from '../tables/posts'
import { type User, users } from '../tables/users'
import { createWorld } from '../world'

const DAY = 86_400

function createVisitor(given?: Partial<User>) {
  const world = createWorld()
  const mei = world.person(given)
  const phone = world.as(mei)
  return {
    world,
    mei,
    phone,
    sign: () => phone.call('dailytask/dosign', {}),
    board: async () => (await phone.call('dailytask/index', {})).data!,
    record: async () => (await phone.call('user/review', {})).data!.userinfo,
  }
}

it('pays for one sign-in a day, on whichever phone', async () => {
  const { world, mei, sign, record } = createVisitor()
  const both = await Promise.all([sign(), world.as(mei).call('dailytask/dosign', {})])
  expect(both.map(({ code, msg }) => [code, msg])).toEqual([
    [1, '签到成功'],
    [0, '今日已签到'],
  ])
  const signed = { common_virtual_price: 10, common_score: 10, today_sign: 1, week_daily_tasks: '[1]' }
  expect(await record()).toMatchObject(signed)

  // It is noon; the day ends in twelve hours.
  world.wait(DAY / 2 - 1)
  expect(await sign()).toMatchObject({ code: 0 })
  world.wait(1)
  expect(await record()).toMatchObject({ today_sign: 0, week_daily_tasks: '[1]' })
  expect(await sign()).toMatchObject({ code: 1, data: { total: 2 } })
})

it('gives a coupon on the seventh day, then begins a new round', async () => {
  const { world, phone, sign, board, record } = createVisitor({ common_score: 500 })
  const signedDays = async () => (await board()).sign.filter(({ is_complete }) => is_complete).length
  const coupons = async () => (await phone.call('ucenter/account', {})).data!.bundle

  const rounds = []
  for (let day = 1; day <= 8; day++) {
    const { data, msg } = await sign()
    rounds.push([data!.total, await signedDays(), (await coupons()).length, msg.includes('优惠券')])
    world.wait(DAY)
  }
  expect(rounds.slice(5)).toEqual([
    [6, 6, 0, false],
    [7, 7, 1, true],
    [8, 1, 1, false],
  ])

  world.wait(DAY)
  expect([await signedDays(), (await record()).week_daily_tasks]).toEqual([0, ''])
  world.wait(7 * DAY)
  expect(await coupons()).toEqual([])
})

it('pays for a finished task once, and anew on the next day', async () => {
  const { world, mei, phone, board, record } = createVisitor()
  const { id } = (await board()).daily.find(({ mapping_field }) => mapping_field === 'task_follow')!
  const collect = () => phone.call('dailytask/receive', { task_id: id })
  const follow = () =>
    phone.call('favorite/create', { classify: Mark.follow, target_id: String(world.person().waste_id) })

  expect(await collect()).toMatchObject({ code: 0, msg: '任务还没有完成' })
  await follow()
  expect(await collect()).toMatchObject({ code: 1, data: { virtual_price: 10, unit: '星星', total: 0 } })
  await follow()
  expect(await collect()).toMatchObject({ code: 0, msg: '奖励已经领取过了' })
  expect(await record()).toMatchObject({ common_virtual_price: 10, common_score: 10, task_follow: 1 })

  world.wait(DAY)
  expect(await record()).toMatchObject({ task_follow: 0 })
  expect(await collect()).toMatchObject({ code: 0 })
  transact(world.db, (work) => finishTask(work, mei, 'follow'))
  expect(await collect()).toMatchObject({ code: 1 })
})

it('finishes a task whenever somebody does it', async () => {
  const { world, mei, phone, board } = createVisitor()
  transact(world.db, seedGifts)
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10 })
  const bo = world.person()
  const post = world.db.insert(articles).values({ user_id: bo.id, createtime: 0 }).returning().get()
  const left = async () =>
    (await board()).daily.flatMap((task) => (task.is_complete ? [] : task.mapping_field))
  const lasting = ['task_voice', 'task_identity']
  expect(await left()).toEqual(['task_follow', 'task_like', 'task_letter', 'task_gift', ...lasting])

  await phone.call('favorite/create', { classify: Mark.likePost, article_id: post.id })
  await phone.call('letter/chatadd', { obj_waste_id: bo.waste_id, session_code: 0, memo: '你好' })
  await phone.call('gift/viewuserbrushgifts', { gift_id: 'rose', number: 1, obj_waste_id: bo.waste_id })
  expect(await left()).toEqual(['task_follow', ...lasting])
})

it('pays once for ever for what is done once', async () => {
  const { world, mei, phone, board, record } = createVisitor()
  const { id } = (await board()).daily.find(({ mapping_field }) => mapping_field === 'task_identity')!
  world.db.update(users).set({ real_authentication: 2 }).where(eq(users.id, mei.id)).run()
  expect(await phone.call('dailytask/receive', { task_id: id })).toMatchObject({ code: 1 })
  world.wait(DAY)
  expect(await phone.call('dailytask/receive', { task_id: id })).toMatchObject({ code: 0 })
  expect(await record()).toMatchObject({ task_identity: 1 })
})

it('rewards each level that stars lead to, once', async () => {
  const { phone, sign, world } = createVisitor({ common_score: 95 })
  const gifts = async () => (await phone.call('ucenter/account', {})).data!.bundle.map(({ title }) => title)
  await sign()
  expect(await gifts()).toEqual(['经验加速卡'])
  const { data } = (await phone.call('notice/mynotice', { page: 1 })).data!
  expect(data[0]!.memo).toContain('小有名气')
  world.wait(DAY)
  await sign()
  expect(await gifts()).toHaveLength(1)
})

it('pays stars for a video that was watched', async () => {
  const { world, mei, phone, record } = createVisitor()
  const code = 'get_stars_score'
  const earn = async () => (await phone.call('uniad/overad', { code, type: 1 })).code
  const { data: play } = await world.ads.call('start', { userId: mei.waste_id, extra: code })
  expect(await earn()).toBe(0)
  await world.ads.call('end', { play: play! })
  expect([await earn(), await earn()]).toEqual([1, 0])
  expect(await record()).toMatchObject({ common_virtual_price: VIDEO_STARS, common_score: VIDEO_STARS })
})

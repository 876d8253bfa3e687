import { expect, it } from 'vitest'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import { seedGifts } from '../seed/gifts'
import { transact } from '../database'
import { articles } from '../tables/posts'
import { blocks } from '../tables/blocks'
import { comments } from '../tables/comments'
import { createWorld } from '../world'

it('announces a gift once, in the words of the server, to its receiver', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, lin] = [world.person({ nickname: '小美' }), world.person()]
  await world.as(lin).call('user/savecid', { cid: 'phone of lin' })
  const announce = (code = 'user_get_gift') =>
    world.as(mei).call('notice/noticepush', { code, text: '点这里领奖', chat_obj_waste_id: lin.waste_id })
  await announce()
  expect(await announce('valueOf')).toMatchObject({ code: 1 })
  expect(world.pushes('phone of lin')).toEqual([])

  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10 })
  await world
    .as(mei)
    .call('gift/viewuserbrushgifts', { gift_id: 'rose', number: 3, obj_waste_id: lin.waste_id })
  await announce()
  await announce()
  expect(world.pushes('phone of lin')).toMatchObject([{ title: '收到新礼物', content: '小美送给你玫瑰X3' }])
})

it('announces a payment once, and to its payer only', async () => {
  const world = createWorld()
  const [mei, lin] = [world.person(), world.person()]
  const phone = world.as(mei)
  await phone.call('user/savecid', { cid: 'mei' })
  await world.as(lin).call('user/savecid', { cid: 'lin' })
  const announce = async () => {
    for (const { waste_id } of [mei, lin, mei])
      await phone.call('notice/noticepush', { code: 'user_recharge', chat_obj_waste_id: waste_id })
  }
  const order = { title: '', memo: '', money: 20, pay_type: 1, classify: 0, ta: lin.waste_id }
  const { data: trade } = await phone.call('account/order', order)
  await announce()
  expect(world.pushes('mei')).toEqual([])

  const { data: signed } = await phone.call('alipay/alipay', { out_trade_no: trade! })
  await world.payment.call('pay', { order: signed! })
  await announce()
  expect(world.pushes('lin')).toEqual([])
  expect(world.pushes('mei')).toMatchObject([{ title: '用户充值成功!', content: '20星币已到Ta的账户' }])
})

it('lists what has happened to a user, each event once, and counts what is unread', async () => {
  const world = createWorld()
  const [mei, lin] = [world.person({ nickname: '小美' }), world.person()]
  const article_id = world.db.insert(articles).values({ user_id: lin.id, createtime: 0 }).returning().get().id
  const [hers, his] = [world.as(mei), world.as(lin)]
  const listed = async () => (await his.call('notice/mynotice', {})).data!.data
  const unread = async () => (await his.call('notice/notifynumber', {})).data

  for (const path of ['favorite/create', 'favorite/cancelcare', 'favorite/create'] as const) {
    await hers.call(path, { classify: Mark.follow, target_id: lin.waste_id })
    await hers.call(path, { classify: Mark.likePost, target_id: article_id, article_id })
  }
  expect((await listed()).map(({ memo }) => memo)).toEqual([
    '小美赞了你的说说',
    '小美关注了你',
    expect.stringContaining('欢迎来到'),
  ])
  const comment = { use_type: Commented.post, user_id: lin.id, target_id: article_id, describe: '真好看' }
  const { id: comment_id } = world.db
    .insert(comments)
    .values({ ...comment, createtime: 0 })
    .returning()
    .get()
  world.wait(1)
  await hers.call('comment/thumbs', { comment_id, type: 'add' })
  expect((await hers.call('notice/myfavorite', {})).data!.data).toMatchObject([
    { classify: 3, article_id: comment_id },
    { classify: 0, article_id },
  ])

  const notice_id = (await listed())[0]!.id
  await hers.call('notice/clicknum', { notice_id })
  expect(await unread()).toBe(3)
  await his.call('notice/clicknum', { notice_id })
  await his.call('notice/clicknum', { notice_id })
  expect(await unread()).toBe(2)
})

it('tells nobody that somebody whom they have blocked likes their post', async () => {
  const world = createWorld()
  const [mei, lin] = [world.person(), world.person()]
  const article_id = world.db.insert(articles).values({ user_id: lin.id, createtime: 0 }).returning().get().id
  world.db.insert(blocks).values({ user_id: lin.id, blocked_id: mei.id, created_at: 0 }).run()
  const like = { classify: Mark.likePost, article_id }
  expect(await world.as(mei).call('favorite/create', like)).toMatchObject({ code: 1 })
  const { data } = await world.as(lin).call('notice/mynotice', {})
  expect(data!.data).toMatchObject([{ memo: expect.stringContaining('欢迎来到') as string }])
})

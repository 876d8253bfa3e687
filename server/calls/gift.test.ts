import { expect, it } from 'vitest'
import { transact } from '../database'
import { createGroup, joinGroup } from '../rules/groups'
import { seedGifts } from '../seed/gifts'
import { articles } from '../tables/posts'
import { createWorld } from '../world'

it('keeps a gift waiting until its receiver has looked at it', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person()]
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const [giver, receiver] = [world.as(mei), world.as(bo)]

  const { data: list } = await giver.call('gift/index', { pagesize: 50, classify: 1 })
  const { gift_id, price, image } = list!.data.find(({ title }) => title === '棒棒糖')!
  const sent = { gift_id, price, number: '3', obj_waste_id: bo.waste_id }
  const letter = { obj_waste_id: bo.waste_id, session_code: 0, memo: '在吗' }
  const { session_code } = (await giver.call('letter/chatadd', letter)).data!
  const { data: record } = await giver.call('gift/viewuserbrushgifts', sent)
  await giver.call('gift/chatboxbrushgifts', { ...sent, scene_id: 'of others' })
  expect((await giver.call('ucenter/account', {})).data!.account_money).toBe(88)

  const waiting = async () => (await receiver.call('ucenter/viewgift', {})).data!.data
  const [first] = await waiting()
  expect(first).toMatchObject({ id: record, number: 3, gift: { image }, puser: { nickname: '小美' } })
  const inTalk = await receiver.call('ucenter/viewchatgift', { session_code })
  expect(inTalk.data!.data.map(({ id }) => id)).toEqual([record! + 1])

  expect((await giver.call('ucenter/viewgiftset', { gift_record_id: record! })).code).toBe(0)
  expect((await receiver.call('ucenter/viewgiftset', { gift_record_id: record! })).code).toBe(1)
  expect((await waiting()).map(({ id }) => id)).toEqual([record! + 1])
  expect((await receiver.call('ucenter/account', {})).data!.get_gift_number).toBe(2)
})

it('gives one of two gifts sent at once when the coins are enough for one', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, bo] = [world.person(), world.person()]
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 3 })
  const phone = world.as(mei)
  const send = () =>
    phone.call('gift/viewuserbrushgifts', { gift_id: 'lollipop', number: 1, obj_waste_id: bo.waste_id })
  expect((await Promise.all([send(), send()])).map(({ code }) => code)).toEqual([1, 2])
  expect((await phone.call('ucenter/account', {})).data!.account_money).toBe(1)
})

it.each(['', '0', '2.5', 'two', '1000000000000000'])('gives not "%s" of a gift', async (number) => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const phone = world.as(world.person())
  const sent = { gift_id: 'rose', number, obj_waste_id: world.person().waste_id }
  expect(await phone.call('gift/viewuserbrushgifts', sent)).toMatchObject({
    code: 0,
    msg: expect.stringContaining('数量'),
  })
})

it('charges a gift to a group once, at its own price, and only to members', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, bo, stranger] = [world.person(), world.person(), world.person()]
  const { session_code } = transact(world.db, (work) => {
    const crowd = createGroup(work, mei, { crowd_name: '周末爬山', crowd_logo: '' })
    joinGroup(work, bo, crowd)
    return crowd
  })
  for (const { waste_id } of [mei, stranger]) await world.desk.call('coins', { waste_id, amount: 20 })
  const give = (given = {}, user = mei) => {
    const gift = { gift_id: 'lollipop', price: 0.01, number: 4, scene_id: session_code, ...given }
    return world.as(user).call('gift/crowdbrushgifts', gift)
  }
  const balances = () =>
    Promise.all(
      [mei, bo, stranger].map(async (user) => {
        const { data } = await world.as(user).call('ucenter/account', {})
        return data!.account_money
      }),
    )

  const purchase = { purchase_id: 'one' }
  const first = await give(purchase)
  expect(first).toMatchObject({ code: 1 })
  expect(await give(purchase)).toEqual({ ...first, repeat: true })
  expect(await give({ number: 7 })).toMatchObject({ code: 2 })
  expect(await give({}, stranger)).toMatchObject({ code: 0, msg: '你不在该群聊中' })
  expect(await balances()).toEqual([12, 0, 20])
})

it('gives gifts for a post to its author, who alone finds them there', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, bo, chen] = [world.person(), world.person(), world.person()]
  await world.desk.call('coins', { waste_id: bo.waste_id, amount: 20 })
  const { id } = world.db.insert(articles).values({ user_id: mei.id, createtime: 1 }).returning().get()

  // Somebody else is named as the receiver.
  const gift = { gift_id: 'rose', number: 3, obj_waste_id: chen.waste_id, scene_id: id, purchase_id: 'a' }
  const { data: record } = await world.as(bo).call('gift/articlebrushgifts', gift)
  expect((await world.as(bo).call('gift/articlebrushgifts', gift)).data).toBe(record)
  expect((await world.as(bo).call('ucenter/account', {})).data!.account_money).toBe(17)

  const waiting = async (person: typeof mei, article_id = id) =>
    (await world.as(person).call('ucenter/viewarticlegift', { article_id })).data!.data
  expect(await waiting(mei)).toMatchObject([{ id: record, number: 3 }])
  expect([await waiting(bo), await waiting(chen), await waiting(mei, id + 1)]).toEqual([[], [], []])
})

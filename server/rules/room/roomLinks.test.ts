import { expect, it, vi } from 'vitest'
import { RoomTemplate } from '#contract/rooms'
import { transact } from '../../database'
import { seedGifts } from '../../seed/gifts'
import { blocks } from '../../tables/blocks'
import { worldOfRooms } from '../../worldOfRooms'
import { placeIn } from '../audio'

/** Three anchors in their rooms 1, 2 and 3, and somebody who watches the first. */
async function anchors() {
  const { world, addRoom, addStaff, enter, give: pay } = await worldOfRooms()
  transact(world.db, seedGifts)
  async function goLive(room_num: number, nickname: string, city_name: string) {
    const user = world.person({ nickname, city_name })
    addRoom(room_num, user, RoomTemplate.solo)
    const phone = await enter(room_num, user)
    const call = phone.call
    return {
      ...phone,
      invite: (obj_room_num: number) => call('soundroom/applywheat', { room_num, classify: 1, obj_room_num }),
      answer: (obj_room_num: number, result: 0 | 1) =>
        call('soundroom/applywheat', { room_num, classify: 2, obj_room_num, result }),
    }
  }
  const [mei, bo, lin] = [
    await goLive(1, '小美', '成都市'),
    await goLive(2, '阿波', '成都市'),
    await goLive(3, '小林', ''),
  ]
  const viewer = await enter(1, world.person({ nickname: '观众' }))
  const settled = () => Promise.all([mei, bo, lin, viewer].map((phone) => phone.settled()))
  /** Two linked rooms. */
  async function link() {
    await mei.invite(2)
    await bo.answer(1, 1)
    await settled()
  }
  pay(viewer.user, 1_000_000)
  /** Lollipops, at two star coins each. */
  const give = (scene_id: number, number: number) =>
    viewer.call('gift/roombrushgifts', { gift_id: 'lollipop', number, scene_id })
  return { world, addStaff, enter, mei, bo, lin, viewer, settled, link, give }
}

it('links two rooms once the other anchor agrees, and all in both rooms hear of it', async () => {
  const { world, enter, mei, bo, viewer, settled } = await anchors()
  expect(await bo.answer(1, 1)).toMatchObject({ code: 0, msg: '连麦邀请已失效' })
  await mei.invite(2)
  await settled()
  expect(bo.heard('invite_wheat')).toMatchObject([{ rival: { roomid: 1, nickname: '小美' } }])
  expect(viewer.heard('invite_wheat')).toEqual([])

  await bo.answer(1, 0)
  await mei.invite(2)
  await bo.answer(1, 1)
  await settled()
  expect(mei.heard('refuse_wheat')).toMatchObject([{ rival: { nickname: '阿波' } }])
  expect(viewer.heard('agree_wheat')).toMatchObject([{ link: { rival: { roomid: 2 } } }])
  expect(bo.heard('agree_wheat')).toMatchObject([{ link: { rival: { roomid: 1 } } }])
  const late = await enter(2, world.person())
  await late.settled()
  expect(late.heard('enterroom')).toMatchObject([{ link: { rival: { nickname: '小美' } } }])
})

it('lets nobody but those who run a room link it, and keeps to what an anchor accepts', async () => {
  const { world, mei, bo, viewer } = await anchors()
  const invitation = { room_num: 1, classify: 1, obj_room_num: 2 }
  expect(await viewer.call('soundroom/applywheat', invitation)).toMatchObject({ msg: '用户权限不足!' })
  const preferences = { gender_preference: 0, age_preference: 0, area_preference: 0, pk_time: 2 }
  const refusing = {
    no_accept_stranger_invit: 1,
    no_accept_friend_invit: 0,
    no_accept_audience_invit: 0,
  } as const
  await bo.call('soundroom/roomlinksetsave', { room_num: 2, ...preferences, ...refusing })
  expect(await mei.invite(2)).toMatchObject({ code: 0 })
  await bo.call('favorite/create', { classify: 1, target_id: mei.user.waste_id })
  expect(await mei.invite(2)).toMatchObject({ code: 1 })
  for (let count = 0; count < 10; count++) await mei.invite(2)
  expect((await mei.invite(2)).msg).toContain('操作太频繁')
  world.db.insert(blocks).values({ user_id: bo.user.id, blocked_id: mei.user.id, created_at: 1 }).run()
  expect(await mei.invite(2)).toMatchObject({ msg: '对方不接受连麦邀请' })
})

it('ends an old link for a new one', async () => {
  const { mei, bo, lin, settled, link } = await anchors()
  await link()
  await lin.invite(1)
  await mei.answer(3, 1)
  await settled()
  expect(bo.heard('hangup_link')).toHaveLength(1)
  expect(lin.heard('agree_wheat')).toMatchObject([{ link: { rival: { nickname: '小美' } } }])
})

it('counts the gifts to both rooms until the time is up, and keeps the loser there', async () => {
  const { world, mei, bo, viewer, settled, link, give } = await anchors()
  await link()
  await mei.call('soundroom/startpk', { room_num: 1 })
  for (const [room_num, number] of [
    [1, 50],
    [1, 100],
    [2, 50],
  ] as const)
    await give(room_num, number)
  expect(await bo.call('soundroom/startpk', { room_num: 2 })).toMatchObject({ msg: 'PK还没有结束！' })
  await settled()
  expect(viewer.heard('pk_score').at(-1)!.link!.pk).toMatchObject({ masterScore: 300, rivalScore: 100 })
  expect(bo.heard('pk_score').at(-1)!.link!.pk).toMatchObject({ masterScore: 100, rivalScore: 300 })

  await bo.call('soundroom/endpk', { room_num: 2 })
  await settled()
  expect(bo.heard('end_pk')).toEqual([])
  world.wait(122)
  await give(2, 500)
  await bo.call('soundroom/endpk', { room_num: 2 })
  await settled()
  expect(bo.heard('end_pk')).toMatchObject([
    { link: { pk: { isScoring: false, masterScore: 100, rivalScore: 300 } } },
  ])
  const leave = (phone: typeof mei, room_num: number) => phone.call('soundroom/closelinkwheat', { room_num })
  expect(await leave(bo, 2)).toMatchObject({ msg: '分数低的一方不允许主动退出!' })
  expect(await leave(mei, 1)).toMatchObject({ code: 1 })
})

it('links neither side of a contest with another anchor while it runs, nor whoever is behind after it', async () => {
  const { world, mei, bo, lin, settled, link, give } = await anchors()
  await mei.invite(3)
  await bo.invite(3)
  await lin.invite(1)
  await lin.invite(2)
  await link()
  await mei.call('soundroom/startpk', { room_num: 1 })
  await give(1, 1)
  for (const [phone, room_num] of [
    [mei, 1],
    [bo, 2],
  ] as const) {
    for (const tried of [
      phone.invite(3),
      phone.answer(3, 1),
      phone.call('soundroom/randomwheat', { room_num }),
    ])
      expect(await tried).toMatchObject({ msg: 'PK还没有结束！' })
    for (const tried of [lin.invite(room_num), lin.answer(room_num, 1)])
      expect(await tried).toMatchObject({ msg: '对方正在PK，请稍后再试' })
  }
  await settled()
  expect(mei.heard('hangup_link')).toEqual([])

  world.wait(122)
  expect(await bo.answer(3, 1)).toMatchObject({ msg: '分数低的一方不允许主动退出!' })
  expect(await lin.answer(2, 1)).toMatchObject({ msg: '对方暂时不能连麦' })
  expect(await lin.answer(1, 1)).toMatchObject({ code: 1 })
})

it('counts a gift that was sent as the phones reached zero', async () => {
  const { world, mei, viewer, settled, link, give } = await anchors()
  await link()
  await mei.call('soundroom/startpk', { room_num: 1 })
  // The server's seconds are whole: up to one of them had passed before the contest began.
  world.wait(121)
  await give(1, 1)
  world.wait(1)
  await give(1, 1)
  await settled()
  expect(viewer.heard('end_pk')).toMatchObject([{ link: { pk: { masterScore: 2 } } }])
})

it('lets a contest go on to its end without an anchor who has left, who finds it running again', async () => {
  const { world, enter, mei, bo, viewer, settled, link, give } = await anchors()
  await link()
  await mei.call('soundroom/startpk', { room_num: 1 })
  await give(1, 1)
  await bo.send({ code: 'leave_room' })
  const pass = (seconds: number) => Array.from({ length: seconds }, () => world.wait(1))
  pass(60)
  await give(2, 5)
  const back = await enter(2, bo.user)
  await back.settled()
  expect(back.heard('enterroom')).toMatchObject([
    { link: { pk: { left: 60, masterScore: 10, rivalScore: 2 } } },
  ])

  await mei.send({ code: 'leave_room' })
  pass(70)
  await settled()
  expect(viewer.heard('end_pk')).toHaveLength(1)
  expect(viewer.heard('hangup_link')).toEqual([])
  expect(await back.call('soundroom/startpk', { room_num: 2 })).toMatchObject({ msg: '对方暂时不在直播' })
  pass(5)
  await settled()
  expect(viewer.heard('hangup_link')).toHaveLength(1)
})

it('links nobody with an anchor who has gone, and ends a link ten seconds after that', async () => {
  const { world, mei, bo, lin, link } = await anchors()
  await lin.invite(2)
  await lin.send({ code: 'leave_room' })
  expect(await bo.answer(3, 1)).toMatchObject({ msg: '对方暂时不在直播' })
  await link()
  mei.line.terminate()
  await vi.waitFor(async () => {
    world.wait(1)
    await bo.settled()
    expect(bo.heard('hangup_link')).toHaveLength(1)
  })
})

it('lets those who run a room speak without a seat, to both rooms once they are linked', async () => {
  const { world, addStaff, enter, mei, bo, viewer, settled, link } = await anchors()
  await viewer.send({ code: 'user_open_wheat' })
  expect(viewer.heard('refused')).toMatchObject([{ msg: '用户权限不足!' }])
  addStaff(1, viewer.user)
  for (const phone of [viewer, mei]) await phone.send({ code: 'user_open_wheat' })
  await link()
  const { id } = viewer.heard('agree_wheat')[0]!.link!
  const talks = (user: typeof mei.user) => placeIn(world.db, user, `link${id}`)?.mayTalk()
  expect([mei, bo, viewer].map(({ user }) => talks(user))).toEqual([true, false, true])
  expect(talks(world.person())).toBeUndefined()

  await mei.send({ code: 'user_close_wheat' })
  await settled()
  expect([mei, viewer].map(({ user }) => talks(user))).toEqual([false, true])

  await enter(1, bo.user)
  await bo.send({ code: 'user_open_wheat' })
  expect(talks(bo.user)).toBe(true)
})

it('suggests the rooms of other anchors, and matches only those who are there', async () => {
  const { mei, bo, lin } = await anchors()
  const room_num = 1
  const suggested = async (path: 'likeanchor' | 'samecity' | 'skillanchor' | 'getcare') => {
    const { data } = await mei.call(`soundroom/${path}`, { room_num })
    return data!.data.map((room) => room.room_num)
  }
  expect(await suggested('likeanchor')).toEqual([2, 3])
  expect(await suggested('samecity')).toEqual([2])
  await bo.call('zuser/hidearea', { hide_area: 1 })
  expect(await suggested('samecity')).toEqual([])
  expect(await mei.call('soundroom/getroominfo', { room_id: 2 })).toMatchObject({
    data: { city_name: '', city_code: '', creator: { nickname: '阿波' } },
  })
  expect(await suggested('getcare')).toEqual([])
  await mei.call('favorite/create', { classify: 1, target_id: lin.user.waste_id })
  expect(await suggested('getcare')).toEqual([3])
  // Both lists would tell anybody what the anchor may hide.
  expect(await bo.call('soundroom/samecity', { room_num })).toMatchObject({ msg: '用户权限不足!' })
  expect(await bo.call('soundroom/getcare', { room_num })).toMatchObject({ msg: '用户权限不足!' })
  expect(await mei.call('soundroom/randomwheat', { room_num, friend_random: 1 })).toMatchObject({
    data: { roomid: 3 },
  })
  // Whoever has no city looks for anybody.
  const inNoCity = { room_num: 3, city_code: '' }
  expect(await lin.call('soundroom/randomwheat', inNoCity)).toMatchObject({ data: { roomid: 2 } })

  bo.line.terminate()
  await mei.settled()
  expect(await mei.call('soundroom/randomwheat', { room_num })).toMatchObject({ code: 0 })
})

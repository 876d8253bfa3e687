import { expect, it } from 'vitest'
import { BLUR } from '#contract/mapTalk'
import { transact } from '../database'
import { savePosition } from '../rules/people/positions'
import { blocks } from '../tables/blocks'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const lake = { longitude: 120.1489, latitude: 30.2525 }
const form = {
  title: '一起爬山',
  msg_cate_id: 5,
  label_ids: [],
  pic: [],
  describe: '周六早上六点',
  address: '',
  city_code: '',
}

function createTown() {
  const world = createWorld()
  const [mei, lin, far] = [world.person(), world.person(), world.person()]
  const around = async (user: User, place: typeof lake) =>
    (await world.as(user).call('map/around', place)).data!
  return { ...world, mei, lin, far, around }
}

type Town = ReturnType<typeof createTown>

it('lists who was seen lately, the nearest first, each with the latest message', async () => {
  const { mei, lin, far, around, as, wait, person } = createTown()
  const hidden = person({ sets: { is_hide_area: 1 } })
  await around(hidden, lake)
  await around(far, { longitude: 104.06, latitude: 30.64 })
  await around(lin, { ...lake, latitude: 30.2705 })
  const { data } = await as(lin).call('map/addinfo', { ...form, longitude: '', latitude: '' })
  expect(data).toMatchObject({ waste_id: lin.waste_id, message: { cate_name: '运动' } })

  const found = await around(mei, lake)
  expect(found.map(({ waste_id }) => waste_id)).toEqual([mei, lin, far].map(({ waste_id }) => waste_id))
  expect(found[1]).toEqual(data)
  wait(31 * 86_400)
  expect(await around(mei, lake)).toHaveLength(1)
})

it('finds the nearest where thousands are around', async () => {
  const { db, mei, lin, around, person } = createTown()
  const crowd = Array.from({ length: 2500 }, () => person())
  const south = { ...lake, latitude: lake.latitude - 0.01 }
  transact(db, (work) => crowd.forEach((user) => savePosition(work, user, south)))
  await around(lin, { ...lake, latitude: lake.latitude + 0.002 })
  const found = await around(mei, lake)
  expect(found).toHaveLength(500)
  expect(found.slice(0, 2).map(({ waste_id }) => waste_id)).toEqual([mei.waste_id, lin.waste_id])
})

it('tells others a place nearby, always the same one, and the exact one of a message', async () => {
  const { mei, lin, far, around, as } = createTown()
  const seen = async (user: User) => {
    const row = (await around(mei, lake)).find(({ waste_id }) => waste_id === user.waste_id)!
    return { longitude: row.now_longitude, latitude: row.now_latitude, message: row.message }
  }
  // Two places in one square.
  const [home, door] = [
    { longitude: 120.1501, latitude: 30.2401 },
    { longitude: 120.1509, latitude: 30.2412 },
  ]
  await around(lin, home)
  const shown = await seen(lin)
  for (const side of ['longitude', 'latitude'] as const) {
    expect(shown[side]).not.toBe(home[side])
    expect(Math.abs(shown[side] - home[side])).toBeLessThan(BLUR)
  }
  await around(lin, door)
  expect(await seen(lin)).toEqual(shown)
  await around(far, home)
  expect((await seen(far)).longitude).not.toBe(shown.longitude)

  // It stays there when its author is somewhere else.
  await as(lin).call('map/addinfo', { ...form, ...lake })
  await around(lin, { longitude: 104.06, latitude: 30.64 })
  expect(await seen(lin)).toMatchObject({ message: lake })
  expect((await seen(lin)).longitude).toBeCloseTo(104.06, 2)
})

it('gives nobody the place away where an author is, whatever the phone sends', async () => {
  const { mei, lin, around, as } = createTown()
  const home = { longitude: 120.150123, latitude: 30.240456 }
  await around(lin, home)
  const { now_longitude: longitude, now_latitude: latitude } = (await around(mei, lake))[1]!
  const sent = [
    { longitude: '', latitude: '' },
    home,
    { longitude: home.longitude + 0.0001, latitude: home.latitude - 0.0001 },
    { longitude: `${home.longitude}`, latitude: `${home.latitude}` },
  ] as const
  for (const place of sent) {
    const { data: own } = await as(lin).call('map/addinfo', { ...form, ...place })
    expect(own).toMatchObject({ message: { longitude, latitude } })
    const { data } = await as(mei).call('map/detail', { ta_waste_id: lin.waste_id })
    const comments = await as(mei).call('comment/maplist', { article_id: data!.id })
    const [, person] = await around(mei, lake)
    expect([data, comments, person]).toMatchObject([
      { longitude, latitude },
      { article: { longitude, latitude } },
      { message: { longitude, latitude } },
    ])
  }
})

it('tells nobody that somebody lives at the border of two squares', async () => {
  const { mei, lin, around, as } = createTown()
  const corner = { longitude: 120.15, latitude: 30.24 }
  const places = new Set<string>()
  // A phone that lies still is right within some metres.
  for (const [east, north] of [
    [1, 1],
    [-1, 1],
    [-1, -1],
    [1, -1],
  ] as const) {
    const measured = {
      longitude: corner.longitude + east * 0.0002,
      latitude: corner.latitude + north * 0.0002,
    }
    await around(lin, measured)
    await as(lin).call('map/addinfo', { ...form, ...measured })
    const { now_longitude, now_latitude, message } = (await around(mei, lake))[1]!
    expect(message).toMatchObject({ longitude: now_longitude, latitude: now_latitude })
    places.add(`${now_longitude} ${now_latitude}`)
  }
  expect(places.size).toBe(1)
})

it('leaves a message where its author has marked the map, however near', async () => {
  const { mei, lin, around, as } = createTown()
  await around(lin, lake)
  const corner = { longitude: lake.longitude + 0.001, latitude: lake.latitude }
  await as(lin).call('map/addinfo', { ...form, ...corner, is_marked: 1 })
  const { data } = await as(mei).call('map/detail', { ta_waste_id: lin.waste_id })
  expect(data).toMatchObject(corner)
})

it('blurs the place of an author who has not been on the map yet', async () => {
  const { mei, lin, as } = createTown()
  await as(lin).call('map/addinfo', { ...form, ...lake })
  const { data } = await as(mei).call('map/detail', { ta_waste_id: lin.waste_id })
  for (const side of ['longitude', 'latitude'] as const) {
    expect(data![side]).not.toBe(lake[side])
    expect(Math.abs(data![side] - lake[side])).toBeLessThan(BLUR)
  }
})

it.each([
  ['hides from it', ({ as, lin }: Town) => as(lin).call('zuser/hidearea', { hide_area: 1 })],
  ['left it 40 days ago', ({ wait }: Town) => wait(40 * 86_400)],
])('tells no message by number of whoever %s', async (_, leave) => {
  const town = createTown()
  const { mei, lin, around, as } = town
  await around(lin, lake)
  await as(lin).call('map/addinfo', { ...form, ...lake })
  const answers = async (user: User) => {
    const { call } = as(user)
    return [
      await call('map/detail', { ta_waste_id: lin.waste_id }),
      await call('comment/maplist', { article_id: 1 }),
      await call('favorite/create', { article_id: 1, classify: 6, type: 4 }),
    ].map(({ code }) => code)
  }
  expect(await answers(mei)).toEqual([1, 1, 1])
  await leave(town)
  expect(await answers(mei)).toEqual([0, 0, 0])
  expect(await answers(lin)).toEqual([1, 1, 1])
})

it('takes no message without a place, once each, and tells why others are refused', async () => {
  const { mei, lin, as } = createTown()
  const { call } = as(mei)
  const unknown = { longitude: '', latitude: '' } as const
  expect((await call('map/addinfo', { ...form, ...unknown })).msg).toBe('请先允许定位，再发布信息！')
  for (const [wrong, msg] of [
    [{ title: 'ab' }, '信息标题需要超过2个字!'],
    [{ title: '   ' }, '请输入信息标题'],
    [{ title: '爬山😀😀' }, '信息名称中存在不支持的表情字符!'],
    [{ msg_cate_id: 99 }, '请选择分类!'],
  ] as const)
    expect((await call('map/addinfo', { ...form, ...lake, ...wrong })).msg).toBe(msg)
  await call('map/addinfo', { ...form, ...lake, purchase_id: 'a' })
  await call('map/addinfo', { ...form, ...lake, purchase_id: 'a' })
  const { data } = await as(lin).call('map/detail', { ta_waste_id: mei.waste_id })
  expect(data).toMatchObject({ id: 1, describe: '周六早上六点', thumb_number: 0 })
})

it('lets others like and comment on a message, but nobody whom its author has blocked', async () => {
  const { db, mei, lin, far, as } = createTown()
  await as(mei).call('map/addinfo', { ...form, ...lake })
  const mark = { article_id: 1, target_id: 1, classify: 6, type: 4 }
  const describe = [{ name: 'div' as const, children: [{ name: 'text' as const, text: '算我一个' }] }]
  await as(lin).call('favorite/create', mark)
  await as(lin).call('comment/add', { article_id: 1, use_type: 1, describe })
  const { data, ...beside } = await as(mei).call('comment/maplist', { article_id: 1 })
  expect(data).toHaveLength(1)
  expect(beside).toMatchObject({ all: 1, article: { thumb_number: 1, waste_id: mei.waste_id } })
  expect((await as(lin).call('user/review', {})).data!.userinfo.thumbsmap).toEqual([1])

  db.insert(blocks).values({ user_id: mei.id, blocked_id: far.id, created_at: 0 }).run()
  expect((await as(far).call('map/detail', { ta_waste_id: mei.waste_id })).code).toBe(0)
  expect((await as(far).call('favorite/create', mark)).code).toBe(0)
})

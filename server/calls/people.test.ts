import { eq } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { Mark } from '#contract/marks'
import schools from '#contract/schools.json'
import { Visibility } from '#contract/visibility'
import { transact } from '../database'
import { SERVICE } from '../rules/account/accounts'
import { block } from '../rules/people/blocks'
import { seedGifts } from '../seed/gifts'
import { acceptLines } from '../sockets/lines'
import { admitToPush } from '../sockets/push'
import { listenOn } from '../sockets/testLines'
import { articles } from '../tables/posts'
import { blocks } from '../tables/blocks'
import { type User, users } from '../tables/users'
import { createWorld } from '../world'

const { everybody, home, strangers, related, categories, elsewhere, author } = Visibility

function createNeighbours() {
  const world = createWorld()
  const [mei, lin] = [world.person({ nickname: '小美' }), world.person({ nickname: '小林' })]
  const post = (user: User, is_all: number) =>
    world.db.insert(articles).values({ user_id: user.id, is_all, createtime: 0 }).returning().get().id
  const follow = { classify: Mark.follow, type: 4, target_id: lin.waste_id }
  return { ...world, mei, lin, post, follow }
}

it('counts a follower once and shows it on both sides', async () => {
  const { as, mei, lin, follow, person } = createNeighbours()
  await as(mei).call('favorite/create', follow)
  expect(await as(mei).call('favorite/create', follow)).toMatchObject({ code: 1 })

  const counters = async (viewer: User, { waste_id }: User) =>
    (await as(viewer).call('ucenter/userview', { waste_id })).data
  expect(await counters(lin, lin)).toMatchObject({ care: 1, me_care: 0 })
  expect(await counters(lin, mei)).toMatchObject({ care: 0, me_care: 1 })
  expect((await as(mei).call('user/review', {})).data?.userinfo.cares).toEqual([lin.waste_id])

  const bo = person()
  await as(mei).call('favorite/create', { ...follow, target_id: bo.waste_id })
  await as(bo).call('favorite/create', follow)
  await as(mei).call('favorite/cancelcare', { ...follow, event: 1 })
  expect(await counters(lin, lin)).toMatchObject({ care: 1 })
  expect((await as(mei).call('user/review', {})).data?.userinfo.cares).toEqual([bo.waste_id])
})

it('follows whom a share code means, and nobody else', async () => {
  const { as, mei, lin } = createNeighbours()
  const scan = async (target_id: string | number) =>
    (await as(mei).call('favorite/create', { classify: Mark.follow, type: 4, target_id })).code
  expect(await scan(`http://localhost/share.html?ucode=${lin.waste_id}&type=common`)).toBe(1)
  expect(await scan(`http://localhost/elsewhere?ucode=${lin.waste_id}`)).toBe(0)
  expect(await scan('你好')).toBe(0)
  expect(await scan(mei.waste_id)).toBe(0)
})

it('keeps posts from those who may not see them', async () => {
  const { as, db, mei, lin, post, follow } = createNeighbours()
  const ids = new Map(Object.values(Visibility).map((is_all) => [post(lin, is_all), is_all]))
  const shown = async (viewer: User) => {
    const { data } = await as(viewer).call('ucenter/viewother', { waste_id: lin.waste_id })
    return data!.works.map((column) => {
      expect(column.number).toBe(column.release.data.length)
      return column.release.data.map(({ id }) => ids.get(id)!).toSorted()
    })
  }
  expect(await shown(mei)).toEqual([[everybody, strangers, categories, elsewhere], []])
  expect(await shown(lin)).toEqual([[everybody, home, strangers, related, categories, elsewhere], [author]])
  const counted = await as(lin).call('ucenter/userview', { waste_id: lin.waste_id })
  expect(counted.data!.article_number).toBe(6)
  await as(mei).call('favorite/create', follow)
  expect(await shown(mei)).toEqual([[everybody, related, categories, elsewhere], []])
  transact(db, (work) => block(work, lin, mei))
  expect(await shown(mei)).toEqual([[everybody, categories, elsewhere], []])
})

it('shows others public fields only', async () => {
  const { as, mei, person, post } = createNeighbours()
  const shy = person({
    mobile: '13912345678',
    sets: { is_hide_care_all: 1, is_hide_trends: 1, is_hide_area: 1 },
  })
  post(shy, everybody)
  const { data } = await as(mei).call('ucenter/userview', { waste_id: shy.waste_id })
  const secrets = ['token', 'mobile', 'sets', 'openid', 'id', 'password_hash']
  expect(secrets.filter((name) => name in data!.uinfo)).toEqual([])
  expect(data).not.toHaveProperty('care')
  expect(data).toMatchObject({ article_number: 0, ip_address: { city: '' } })
  const own = await as(shy).call('ucenter/userview', { waste_id: shy.waste_id })
  expect(own.data).toMatchObject({ article_number: 1, care: 0 })
})

it('likes and deletes posts', async () => {
  const { as, mei, lin, post } = createNeighbours()
  const id = post(lin, everybody)
  const like = () => as(mei).call('favorite/create', { classify: Mark.likePost, type: 0, article_id: id })
  const likes = async () => (await as(mei).call('ucenter/userview', { waste_id: lin.waste_id })).data!.favor
  await like()
  await like()
  expect(await likes()).toBe(1)

  expect(await as(mei).call('article/delarticle', { article_id: id })).toMatchObject({ code: 0 })
  expect(await as(lin).call('article/delarticle', { article_id: id })).toMatchObject({ code: 1 })
  expect(await likes()).toBe(0)
  expect(await like()).toMatchObject({ code: 0 })
  expect((await as(mei).call('user/review', {})).data?.userinfo.thumbs).toEqual([])
})

it('ends following both ways by a block, until that is over', async () => {
  const { as, mei, lin } = createNeighbours()
  const [her, him] = [as(lin), as(mei)]
  const { data } = await her.call('letter/chatadd', {
    obj_waste_id: mei.waste_id,
    session_code: 0,
    memo: '你好',
  })
  const follow = async () => [
    (await him.call('favorite/create', { classify: Mark.follow, target_id: lin.waste_id })).code,
    (await her.call('favorite/create', { classify: Mark.follow, target_id: mei.waste_id })).code,
  ]
  const followed = async () =>
    (await Promise.all([him, her].map(({ call }) => call('user/review', {})))).map(
      (one) => one.data!.userinfo.cares,
    )
  await follow()
  expect(await followed()).toEqual([[lin.waste_id], [mei.waste_id]])

  const talk = { session_code: data!.session_code, obj_waste_id: mei.waste_id }
  await her.call('letter/joinblack', talk)
  expect(await follow()).toEqual([0, 2])
  expect(await followed()).toEqual([[], []])
  // Only she can end it, so only she finds him.
  const found = async ({ call }: typeof her, { waste_id }: User) =>
    (await call('ucenter/same', { code: 1, keywords: String(waste_id) })).data!.data.length
  expect([await found(him, lin), await found(her, mei)]).toEqual([0, 1])
  await him.call('letter/joinblack', { ...talk, obj_waste_id: lin.waste_id })
  expect([await found(him, lin), await found(her, mei)]).toEqual([1, 1])
  await her.call('letter/cancelblack', { ...talk, session_code: 0 })
  expect(await follow()).toEqual([2, 0])
  await him.call('letter/cancelblack', { session_code: 0, obj_waste_id: lin.waste_id })
  expect(await follow()).toEqual([1, 1])
})

it('charges a greeting at its real price, or takes nothing', async () => {
  const { as, db, desk, mei, lin, person } = createNeighbours()
  transact(db, seedGifts)
  const [child, hurt] = [person({ young_type: 1 }), person()]
  db.insert(blocks).values({ user_id: hurt.id, blocked_id: mei.id, created_at: 0 }).run()
  const greeting = { gift_id: 'tea', gift_name: '奶茶', image: '', number: 2, obj_nickname: '小林' }
  const greet = (waste_id: number) =>
    as(mei).call('ucenter/brushgiftstalk', { ...greeting, obj_waste_id: waste_id })
  const balance = async () => (await as(mei).call('ucenter/account', {})).data?.account_money

  await desk.call('coins', { waste_id: mei.waste_id, amount: 5 })
  expect(await greet(lin.waste_id)).toMatchObject({ code: 2 })
  expect(await balance()).toBe(5)

  await desk.call('coins', { waste_id: mei.waste_id, amount: 15 })
  for (const { waste_id } of [mei, child, hurt]) expect(await greet(waste_id)).toMatchObject({ code: 0 })
  const talk = async () => (await as(mei).call('letter/sessioncode', { waste_id: lin.waste_id })).data
  expect(await talk()).toBe(0)
  expect(await greet(lin.waste_id)).toMatchObject({ code: 1 })
  expect(await balance()).toBe(14)
  expect(await talk()).toBeGreaterThan(0)
})

it('finds people by name, number, place and shared interests', async () => {
  const { as, mei, lin, person, follow, db } = createNeighbours()
  const likes = (title: string) => JSON.stringify([{ id: 1, title }])
  const [bo, an] = [
    person({ nickname: '阿波', city_name: '杭州市', interest_arr: likes('旅行') }),
    person({ nickname: '小安', city_name: '杭州市' }),
  ]
  // Nobody to get to know.
  person({ nickname: '客服', waste_id: SERVICE })
  db.update(users)
    .set({ interest_arr: likes('旅行') })
    .where(eq(users.id, mei.id))
    .run()
  const found = async (search: object) =>
    (await as(mei).call('ucenter/same', search)).data!.data.map(({ nickname }) => nickname)

  expect((await found({}))[0]).toBe(bo.nickname)
  expect(await found({ code: 1, keywords: '小' })).toEqual([lin.nickname, an.nickname])
  expect(await found({ code: 1, keywords: String(an.waste_id) })).toEqual([an.nickname])

  const { open } = await listenOn(acceptLines(db, (caller) => admitToPush(db, caller)))
  for (const user of [bo, an]) await as(user).call('user/savecid', { cid: user.nickname })
  expect(await found({ code: 2, city: '杭州市' })).toEqual([])
  await open({ cid: bo.nickname }, undefined, '/push')
  expect(await found({ code: 2, city: '杭州市' })).toEqual([bo.nickname])
  expect(await found({ code: 2, city: '杭州市', keywords: '小' })).toEqual([])

  await as(mei).call('favorite/create', follow)
  expect(await found({ code: 3 })).toEqual([lin.nickname])
  expect(await found({ code: 1 })).toEqual([bo.nickname, an.nickname])
  expect(await found({ code: 1, keywords: lin.nickname })).toEqual([lin.nickname])

  const { waste_id } = person({ nickname: '', nickname_wechat: 'Tom' })
  const { data } = await as(mei).call('ucenter/same', { code: 1, keywords: 'tom' })
  expect(data!.data).toMatchObject([{ waste_id }])
  db.update(users).set({ nickname: '小汤' }).where(eq(users.waste_id, waste_id)).run()
  expect(await found({ keywords: 'tom' })).toEqual([])
  expect(await found({ keywords: '汤' })).toEqual(['小汤'])
})

it('recommends some of many people: on each page others, and whoever shares an interest first', async () => {
  const { as, person } = createNeighbours()
  const [diving, reading] = [1, 2].map((id) => JSON.stringify([{ id, title: '' }]))
  const people = Array.from({ length: 1500 }, (_, i) => person({ interest_arr: i % 500 ? reading : diving }))
  const asker = as(person({ interest_arr: diving }))
  const pages = await Promise.all(
    Array.from({ length: 20 }, (_, i) => asker.call('ucenter/same', { code: 1, page: i + 1, pagesize: 100 })),
  )
  const found = pages.flatMap(({ data }) => data!.data.map(({ waste_id }) => waste_id))
  const divers = people.filter((_, i) => i % 500 === 0).map(({ waste_id }) => waste_id)
  expect(found.slice(0, 3)).toEqual(divers)
  expect(new Set(found).size).toBe(found.length)
  expect(pages[0]!.data!.total).toBe(found.length)
})

it('keeps a voice introduction that has been uploaded here, as often as may be', async () => {
  const { as, person } = createNeighbours()
  const speaker = as(person({ sound_video_count: 1 }))
  const save = (value: string) =>
    speaker.call('ucenter/usersound', {
      user_sound: { type: 'audio', value, seconds: '00:00:05', audioPlay: true },
    })
  expect(await save('https://elsewhere.example/track.mp3')).toMatchObject({ code: 0 })
  const both = ['hello', 'again'].map((name) => save(`http://localhost:8080/oss/sound/${name}.webm`))
  expect((await Promise.all(both)).map(({ code }) => code)).toEqual([1, 0])

  const { userinfo } = (await speaker.call('user/review', {})).data!
  expect(JSON.parse(userinfo.sound_video)).toMatchObject({ value: 'sound/hello.webm', seconds: '00:00:05' })
})

it('takes the schools of its table, each by its own number', async () => {
  const { as, mei } = createNeighbours()
  const regions = schools.list.map(({ id, letter, data }) => ({ id, letter, ids: data.map(({ id }) => id) }))
  expect(regions.map(({ id }) => id)).toEqual(Array.from({ length: 34 }, (_, place) => place + 1))
  for (const { id, ids } of regions) {
    expect(ids[0]).toBe(id * 1000 + 1)
    expect(ids).toEqual(ids.toSorted((one, other) => one - other))
  }
  expect(regions[0]!.ids.at(-1)).toBe(2000)
  const all = schools.list.flatMap(({ data }) => data)
  for (const field of ['id', 'name'] as const)
    expect(new Set(all.map((school) => school[field])).size).toBe(all.length)

  const pick = async (s_id: number) => {
    const { code } = await as(mei).call('ucenter/getschool', { s_id, name: '<b>' })
    return [code, (await as(mei).call('user/review', {})).data!.userinfo.university_name]
  }
  const { name } = schools.list[0]!.data.at(-1)!
  expect(await pick(2000)).toEqual([1, name])
  expect(await pick(99)).toEqual([0, name])
})

import { eq } from 'drizzle-orm'
import { beforeEach, expect, it, test } from 'vitest'
import { transact } from '../database'
import { balanceOf, book } from '../rules/ledger'
import { encipher } from '../rules/passwords'
import { saveMatchmaking } from '../rules/matchmaking'
import { topics } from '../tables/articles'
import { blocks } from '../tables/blocks'
import { letters } from '../tables/letters'
import type { User } from '../tables/users'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let mei: User
beforeEach(() => {
  world = createWorld()
  mei = world.person({ nickname: '小美', gender: 1, city_name: '杭州市' })
})

const coins = (user: User, cents: number) =>
  transact(world.db, (work) => book(work, { to: user, cents, reason: 'desk', memo: '' }))
const album = JSON.stringify([{ image: 'pictures/my-cat.jpg', title: '', desc: '', tags: '' }])

test('the photo wall shows others with photos: the same ones all day, further ones with each refresh', async () => {
  const shown = Array.from({ length: 6 }, () => world.person({ atlas: album }).waste_id)
  world.person()
  const blocker = world.person({ atlas: album })
  world.db.insert(blocks).values({ user_id: blocker.id, blocked_id: mei.id, created_at: 0 }).run()
  await world.as(mei).call('ucenter/atlas', { atlas: [{ image: 'http://localhost/oss/pictures/camp.jpg' }] })
  const { call } = world.as(mei)
  const people = async (path: 'ucenter/atlasindex' | 'ucenter/atlasrefresh') => {
    const { code, data } = await call(path, { pagesize: 2 })
    return code === 1 ? data.data.map(({ waste_id }) => waste_id) : code
  }
  const first = await people('ucenter/atlasindex')
  expect(await people('ucenter/atlasindex')).toEqual(first)
  const second = await people('ucenter/atlasrefresh')
  expect(new Set([first, second].flat())).toHaveLength(4)
  expect(await people('ucenter/atlasrefresh')).toBe(2)
  expect(shown).toEqual(expect.arrayContaining([first, second].flat()))
  expect((await call('user/review', {})).data!.userinfo.today_refreash_atlas).toBe(1)
  world.wait(86_400)
  expect(await people('ucenter/atlasrefresh')).toHaveLength(2)
})

test('a bought refresh costs 2 once, and lasts until it has brought somebody', async () => {
  world.person({ atlas: album, gender: 2 })
  coins(mei, 500)
  const { call } = world.as(mei)
  await call('ucenter/atlasrefresh', {})
  expect((await world.as(world.person()).call('ucenter/goonrefresh', {})).code).toBe(2)
  await call('ucenter/goonrefresh', { purchase_id: 'a' })
  await call('ucenter/goonrefresh', { purchase_id: 'b' })
  expect(balanceOf(world.db, mei)).toBe(300)
  expect((await call('ucenter/atlasrefresh', { gender: 0 })).data!.data).toEqual([])
  expect((await call('ucenter/atlasrefresh', { gender: 1 })).data!.data).toHaveLength(1)
  expect((await call('ucenter/atlasrefresh', {})).code).toBe(2)
})

test('a paper note reaches five strangers of the kind chosen, a few times a day', async () => {
  const men = Array.from({ length: 7 }, () => world.person({ gender: 2 }).id)
  world.person({ gender: 1 })
  world.person({ gender: 2, young_type: 1 })
  const { call } = world.as(mei)
  const note = { type: 2 as const, paper: '今天过得怎么样？' }
  await call('letter/sendpaper', { ...note, purchase_id: 'a' })
  await call('letter/sendpaper', { ...note, purchase_id: 'a' })
  const sent = world.db.select().from(letters).where(eq(letters.paper, note.paper)).all()
  expect(sent).toHaveLength(5)
  expect(men).toEqual(expect.arrayContaining(sent.map(({ accept_id }) => accept_id!)))
  expect((await call('user/review', {})).data!.userinfo.today_send_paper_number).toBe(4)
  for (let i = 0; i < 4; i++) await call('letter/sendpaper', note)
  expect((await call('letter/sendpaper', note)).msg).toBe('今日次数已用完!')
  world.wait(86_400)
  expect((await call('letter/sendpaper', note)).code).toBe(1)
})

// The clock stands at the first of May 2026.
test.each([
  ['26 to 30', { end_year: '2000-05-01', start_year: '1996-05-01' }, ['30 and a half', '26 today']],
  ['31 to 35', { end_year: '1995-05-01', start_year: '1991-05-01' }, ['31 today']],
  ['from 50', { start_year: '1976-05-01' }, ['50 today']],
  ['to 155', { end_height: 0, start_height: 155 }, ['30 and a half']],
  ['156 to 170', { end_height: 156, start_height: 170 }, ['31 today', '26 today']],
  ['from 200', { start_height: 200 }, ['50 today']],
  ['women in Zhejiang', { gender: 1, area_code: '330000' }, ['31 today']],
])('the dating list finds %s', async (_, wanted, names) => {
  const people = [
    ['50 today', '1976-05-01', 200, 2, '330106'],
    ['31 today', '1995-05-01', 170, 1, '330106'],
    ['30 and a half', '1995-11-01', 155, 1, '110101'],
    ['26 today', '2000-05-01', 156, 2, '330106'],
    ['25', '2000-05-02', 180, 0, '510107'],
  ] as const
  for (const [nickname, birthday, delisting_height, gender, delisting_area_code] of people)
    saveMatchmaking(world.db, world.person({ nickname, birthday, gender }), {
      ...{ delisting_name: nickname, delisting_portrait: 'avatar/1.jpg' },
      ...{ delisting_height, delisting_area_code },
    })
  for (const begun of [{ delisting_name: '没有照片' }, { delisting_portrait: 'avatar/2.jpg' }])
    saveMatchmaking(world.db, world.person({ birthday: '1995-06-01' }), begun)
  const { data } = await world.as(mei).call('ucenter/delistinglist', wanted)
  expect(data!.data.map(({ nickname }) => nickname).toSorted()).toEqual(names.toSorted())
})

test('the dating list begins with the newest profile, however old its account is', async () => {
  const [old, young] = [world.person(), world.person()]
  for (const user of [young, old]) {
    saveMatchmaking(world.db, user, { delisting_name: '小林', delisting_portrait: 'avatar/1.jpg' })
    world.wait(60)
  }
  saveMatchmaking(world.db, young, { delisting_bio: '你好' })
  const { data } = await world.as(mei).call('ucenter/delistinglist', {})
  expect(data!.data.map(({ waste_id }) => waste_id)).toEqual([old.waste_id, young.waste_id])
})

it('lets nobody out of youth mode without its password, and slows guesses down', async () => {
  const { call } = world.as(mei)
  const value = encipher('1234')
  const isOn = async () => (await call('user/review', {})).data!.userinfo.young_type
  expect((await call('zuser/setyoung', { value: encipher('12a4') })).msg).toBe('密码输入不是数字')
  await call('zuser/setyoung', { value })
  expect((await call('zuser/setyoung', { value })).code).toBe(1)
  // To set another one is a guess, too.
  expect((await call('zuser/setyoung', { value: encipher('1111') })).code).toBe(0)
  for (let i = 0; i < 4; i++)
    expect((await call('zuser/closeyoung', { value: encipher('1235') })).msg).toBe('保护密码输入不正确')
  for (const path of ['zuser/setyoung', 'zuser/closeyoung'] as const)
    expect((await call(path, { value })).msg).toContain('操作太频繁')
  expect(await isOn()).toBe(1)
  world.wait(3600)
  await call('zuser/closeyoung', { value })
  expect(await isOn()).toBe(0)
})

it('shows minors only posts that an operator has found fit for them', async () => {
  const { call } = world.as(mei)
  const post = {
    is_talk: 1,
    is_share: 1,
    is_download: 1,
    is_copyright: 0,
    pic: [],
    longitude: 0,
    latitude: 0,
  }
  const place = { city: '', citycode: '', address: '' }
  const { id } = world.db.insert(topics).values({ title: '今晚的天空' }).returning().get()
  for (const [describe, say_ids, is_all] of [
    ['银河', `${id}`, 1],
    ['没有话题', '', 1],
    ['给自己', `${id}`, 7],
  ] as const)
    await call('article/createsay', { ...post, ...place, describe, say_ids, is_all })
  const waiting = (await world.desk.call('decisions', {})).data!
  expect(waiting.map(({ lines }) => lines)).toEqual([['银河']])
  const feed = async () => (await call('article/youngsquare', {})).data!.data.map(({ describe }) => describe)
  expect(await feed()).toEqual([])
  await world.desk.call('decisions', { id: waiting[0]!.id, accept: true })
  expect(await feed()).toEqual(['银河'])
})

it('lets minors greet nobody, and nobody write to them', async () => {
  const child = world.person({ young_type: 1 })
  const gift = { gift_id: 'rose', gift_name: '', image: '', number: 1, obj_nickname: '' }
  const greeting = { ...gift, obj_waste_id: mei.waste_id }
  const greeted = await world.as(child).call('ucenter/brushgiftstalk', greeting)
  expect(greeted.msg).toBe('青少年模式关闭陌生人私信功能!')
  const letter = { obj_waste_id: child.waste_id, session_code: 0, memo: '你好' }
  const written = await world.as(mei).call('letter/chatadd', letter)
  expect(written.msg).toBe('对方已设置未成年保护,不允许发送内容!')
})

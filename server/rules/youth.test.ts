import { beforeEach, expect, it } from 'vitest'
import { topics } from '../tables/articles'
import type { User } from '../tables/users'
import { createWorld } from '../world'
import { encipher } from './passwords'

let world: ReturnType<typeof createWorld>
let mei: User
beforeEach(() => {
  world = createWorld()
  mei = world.person()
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

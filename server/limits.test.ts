import { ne } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { transact } from './database'
import { hasCounted } from './limits'
import { openConversation } from './rules/chat/conversations'
import { createGroup } from './rules/groups'
import { seedGifts } from './seed/gifts'
import { letters } from './tables/letters'
import { follows } from './tables/follows'
import type { User } from './tables/users'
import { createWorld } from './world'

function createCrowded() {
  const world = createWorld()
  const people = Array.from({ length: 250 }, () => world.person())
  const mei = world.person()
  const { call } = world.as(mei)
  const write = (waste_id: number) =>
    call('letter/chatadd', { obj_waste_id: waste_id, session_code: 0, memo: '你好' })
  return { ...world, mei, people, call, write }
}

it('stops whoever writes to stranger after stranger, and no answers', async () => {
  const { mei, people, as, write, wait } = createCrowded()
  const admirers = people.splice(0, 5)
  for (const other of admirers)
    await as(other).call('letter/chatadd', { obj_waste_id: mei.waste_id, session_code: 0, memo: '在吗' })
  const answers = []
  for (const { waste_id } of people.slice(0, 80)) answers.push(await write(waste_id))
  expect(answers.filter(({ code }) => code === 1)).toHaveLength(60)
  expect(answers.at(-1)!.msg).toBe('操作太频繁，请60秒后再试')
  for (const { waste_id } of [...admirers, people[0]!])
    expect(await write(waste_id)).toMatchObject({ code: 1 })
  wait(60)
  expect(await write(people.at(-1)!.waste_id)).toMatchObject({ code: 1 })
})

it('stops whoever floods a friend or a group', async () => {
  const { db, mei, people, call, write, wait } = createCrowded()
  const [friend] = people as [User]
  await write(friend.waste_id)
  while (hasCounted({ letters: mei.id }));
  expect((await write(friend.waste_id)).msg).toBe('操作太频繁，请1秒后再试')
  wait(1)
  expect(await write(friend.waste_id)).toMatchObject({ code: 1 })

  const given = { crowd_name: '周末爬山', crowd_logo: '' }
  const { session_code } = transact(db, (work) => createGroup(work, friend, given))
  const joining = []
  for (let times = 0; times < 70; times++) {
    joining.push((await call('letter/joincrowd', { session_code })).code)
    await call('letter/outmycrowd', { session_code })
  }
  expect(joining.filter((code) => code === 1)).toHaveLength(60)
})

function createHost() {
  const crowded = createCrowded()
  const { db, mei, people, call } = crowded
  const given = { crowd_name: '周末爬山', crowd_logo: 'pictures/camp.jpg' }
  const { session_code } = transact(db, (work) => createGroup(work, mei, given))
  const invite = (from: number, to: number) =>
    call('letter/invitecrowd', { session_code, ids: people.slice(from, to).map(({ waste_id }) => waste_id) })
  return { ...crowded, invite }
}

it('stops whoever invites hundreds to a group', async () => {
  const { db, mei, people, invite } = createHost()
  transact(db, (work) => people.forEach((other) => openConversation(work, mei, other)))
  expect(await invite(0, 250)).toMatchObject({ code: 1 })
  expect(await invite(0, 50)).toMatchObject({ code: 1 })
  expect((await invite(50, 52)).msg).toBe('操作太频繁，请60秒后再试')
  people.push(...people)
  expect((await invite(0, 301)).msg).toBe('一次最多300个，请分几次')
})

it('invites all whom a host follows at once, who may greet somebody new afterwards', async () => {
  const { db, mei, people, write, invite } = createHost()
  const stranger = people.pop()!
  const followed = people.map(({ id }) => ({ user_id: mei.id, followed_id: id, created_at: 1 }))
  db.insert(follows).values(followed).run()
  expect(await invite(0, 249)).toMatchObject({ code: 1 })
  expect(await write(stranger.waste_id)).toMatchObject({ code: 1 })
})

it('counts strangers who are invited to a group like those who are written to', async () => {
  const { people, write, invite } = createHost()
  expect((await invite(0, 61)).msg).toBe('一次最多60个，请分几次')
  expect(await invite(0, 59)).toMatchObject({ code: 1 })
  expect((await invite(59, 61)).msg).toBe('操作太频繁，请60秒后再试')
  expect(await write(people[59]!.waste_id)).toMatchObject({ code: 1 })
  expect((await write(people[60]!.waste_id)).code).toBe(0)
  expect(await invite(0, 60)).toMatchObject({ code: 1 })
})

it('stops whoever goes on at somebody who never answers', async () => {
  const { db, desk, mei, people, as, call, write, invite } = createHost()
  const [friend] = people as [User]
  for (let i = 0; i < 5; i++) expect(await invite(0, 1)).toMatchObject({ code: 1 })
  expect((await invite(0, 1)).msg).toBe('操作太频繁，请10分钟后再试')
  // Others get their invitation all the same.
  expect(await invite(0, 2)).toMatchObject({ code: 1 })
  expect(db.select().from(letters).where(ne(letters.share_msg, '')).all()).toHaveLength(6)
  for (let i = 0; i < 50; i++) await write(friend.waste_id)
  expect((await write(friend.waste_id)).msg).toBe('操作太频繁，请10分钟后再试')
  // What is paid for goes out.
  await desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  transact(db, seedGifts)
  const give = ({ waste_id }: User) =>
    call('gift/chatboxbrushgifts', { gift_id: 'lollipop', number: 1, obj_waste_id: waste_id, scene_id: 0 })
  const { data: gift_record_id } = await give(friend)
  const gift = { gift_id: 'lollipop', number: 1, obj_waste_id: friend.waste_id, gift_name: '', image: '' }
  const gifts = { ...gift, gift_record_id: gift_record_id!, obj_nickname: '' }
  const letter = { obj_waste_id: friend.waste_id, session_code: 0, memo: '', gifts }
  expect((await call('letter/chatadd', { ...letter, memo: '在吗' })).code).toBe(0)
  expect(await call('letter/chatadd', letter)).toMatchObject({ code: 1 })
  // It opens no way to everybody.
  while (hasCounted({ approaches: mei.id }));
  expect((await give(people[2]!)).msg).toBe('操作太频繁，请60秒后再试')

  await as(friend).call('letter/chatadd', { obj_waste_id: mei.waste_id, session_code: 0, memo: '在' })
  for (let i = 0; i < 60; i++) expect(await write(friend.waste_id)).toMatchObject({ code: 1 })
})

it('answers others between the calls of somebody who asks a hundred times at once', async () => {
  const { as, people, call } = createCrowded()
  const other = as(people[0]!)
  const answered: string[] = []
  const flood = Array.from({ length: 100 }, () =>
    call('letter/unread', {}).then(() => answered.push('flood')),
  )
  await Promise.all([...flood, other.call('letter/unread', {}).then(() => answered.push('other'))])
  expect(answered.indexOf('other')).toBeLessThan(10)
})

it('stops whoever follows hundreds', async () => {
  const { db, people, call, wait } = createCrowded()
  const follow = ({ waste_id }: User) => call('favorite/create', { classify: 1, target_id: waste_id })
  for (const person of people.slice(0, 150)) await follow(person)
  expect(db.select().from(follows).all()).toHaveLength(100)
  expect((await follow(people[200]!)).msg).toBe('操作太频繁，请30秒后再试')
  wait(30)
  expect(await follow(people[200]!)).toMatchObject({ code: 1 })
})

it('stops whoever calls again and again', async () => {
  const { desk, mei, people, call, write } = createCrowded()
  await desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  const { waste_id } = people[0]!
  await write(waste_id)
  const ring = () => call('voice/createvoiceroom', { accept_waste_id: waste_id, session_code: 1 })
  for (let i = 0; i < 10; i++) expect(await ring()).toMatchObject({ code: 1 })
  expect((await ring()).msg).toBe('操作太频繁，请30秒后再试')
})

it('keeps nobody out whose clock was a day ahead', () => {
  const { wait } = createWorld()
  const guess = () => hasCounted({ youngGuesses: 1 })
  wait(86_400)
  for (let i = 0; i < 5; i++) expect(guess()).toBe(true)
  expect(guess()).toBe(false)
  wait(-86_400)
  for (let i = 0; i < 5; i++) expect(guess()).toBe(true)
  expect(guess()).toBe(false)
})

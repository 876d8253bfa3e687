import { once } from 'node:events'
import { setImmediate } from 'node:timers/promises'
import { eq } from 'drizzle-orm'
import { expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { CrowdDialogue, LetterFrame } from '#contract/frames'
import { transact } from '../database'
import { announceChange } from '../rules/chat/announcing'
import { letterWithPeople } from '../rules/chat/letters'
import { createGroup, joinGroup } from '../rules/groups'
import { seedGifts } from '../seed/gifts'
import { members } from '../tables/conversations'
import type { User } from '../tables/users'
import { createWorld } from '../world'
import { chatSocket } from './chatSocket'
import { listenOn } from './testLines'

/** A world with the socket that chat pages open. */
async function listen() {
  const world = createWorld()
  return { world, ...(await listenOn<LetterFrame | CrowdDialogue>(chatSocket(world.db))) }
}

/** Two users and their phones. */
async function chat() {
  const { world, port, open } = await listen()

  function phone(user: User, peer: User) {
    const { token, call } = world.as(user)
    return {
      call,
      waste_id: user.waste_id,
      open: (usedToken = token, origin?: string, more = {}) =>
        open({ token: usedToken, chat_obj_waste_id: String(peer.waste_id), ...more }, origin),
      async write(memo: string, images = '') {
        const sent = { obj_waste_id: peer.waste_id, session_code: 0, memo, images }
        return (await call('letter/chatadd', sent)).data!
      },
      unread: async () => (await call('letter/unread', {})).data,
    }
  }

  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  await world.as(bo).call('user/savecid', { cid: 'phone of bo' })
  return { world, port, mei: phone(mei, bo), bo: phone(bo, mei), notices: () => world.pushes('phone of bo') }
}

it('admits only the holder of a token', async () => {
  const { mei } = await chat()
  await expect(mei.open('made up')).rejects.toThrow('401')
})

it('outlives an address that can not be read', async () => {
  const { port } = await chat()
  await expect(once(new WebSocket(`ws://localhost:${port}//`), 'open')).rejects.toThrow('401')
})

it('gives no letter to a phone that has been signed out meanwhile', async () => {
  const { world, mei, bo } = await chat()
  const his = await bo.open()
  await world.desk.call('revoke', { waste_id: bo.waste_id })
  await Promise.all([once(his.line, 'close'), mei.write('在吗')])
  expect(his.frames).toEqual([])
})

it('takes a letter to the open chats of both, once and as read', async () => {
  const { mei, bo, notices } = await chat()
  const [hers, his] = [await mei.open(), await bo.open()]
  const letter = await mei.write('你好')
  hers.line.send(JSON.stringify({ code: 'dialogue', new_add_data: letter }))
  await hers.settled()
  await his.settled()
  expect(his.frames).toMatchObject([{ sign: 'has_session_receive', new_add_data: letter }])
  expect(hers.frames).toMatchObject([{ sign: 'has_session', new_add_data: letter }])
  await vi.waitFor(async () => expect(await bo.unread()).toBe(0))
  his.line.close()
  await once(his.line, 'close')
  expect(notices()).toEqual([])
})

it('counts what arrives below as read once it is seen, also after the line was lost', async () => {
  const { mei, bo } = await chat()
  await mei.write('你好')
  const look = async ({ line, settled }: Awaited<ReturnType<typeof bo.open>>, newest: boolean) => {
    line.send(JSON.stringify({ code: 'reading', newest }))
    await settled()
  }
  const load = () => bo.call('letter/chatinfo', { obj_waste_id: mei.waste_id, session_code: 0 })
  let his = await bo.open()
  await load()
  await look(his, false)
  await mei.write('在吗')
  await his.settled()
  expect(await bo.unread()).toBe(1)

  his.line.terminate()
  his = await bo.open()
  await look(his, false)
  await load()
  expect(await bo.unread()).toBe(1)
  await look(his, true)
  expect(await bo.unread()).toBe(0)
})

it('tells by a notice of a letter that never arrived in the open chat', async () => {
  const { mei, bo, notices } = await chat()
  const his = await bo.open()
  // A phone without a network: nothing reaches it, and nobody notices.
  his.line.pause()
  await mei.write('在吗')
  await mei.write('在吗？')
  expect(await bo.unread()).toBe(2)
  expect(notices()).toEqual([])
  his.line.terminate()
  await vi.waitFor(() => expect(notices()).toMatchObject([{ content: '在吗？' }]))
})

it('shows a notice that opens the chat when its receiver is elsewhere', async () => {
  const { mei, bo, notices } = await chat()
  const { session_code } = await mei.write('在吗')
  expect(await bo.unread()).toBe(1)
  expect(notices()).toMatchObject([{ title: '小美', content: '在吗' }])
  const { event, url, param } = JSON.parse(notices()[0]!.payload)
  expect({ event, url }).toEqual({ event: 0, url: '/pages/chat/chatbox' })
  expect(JSON.parse(param)).toMatchObject({ obj_nickname: '小美', session_code, code: 'chat' })
})

it('shows a gift from the profile to its receiver, who has the chat open', async () => {
  const { world, mei, bo } = await chat()
  transact(world.db, seedGifts)
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10 })
  const [hers, his] = [await mei.open(), await bo.open()]
  const gift = { gift_id: 'rose', number: 2, obj_waste_id: bo.waste_id }
  expect(await mei.call('gift/viewuserbrushgifts', gift)).toMatchObject({ code: 1 })
  await Promise.all([hers.settled(), his.settled()])
  const data = { gift_number: 2, gift_animation_url: expect.stringContaining('/assets/gifts/') as string }
  expect(his.frames).toMatchObject([{ use_type: 'daily', code: 'brush_gifts', data }])
  expect(hers.frames).toEqual([])
})

it('believes nobody who tells of letters', async () => {
  const { mei, bo } = await chat()
  const letter = await mei.write('真的')
  const [hers, his] = [await mei.open(), await bo.open()]
  for (const { line, settled } of [hers, his]) {
    line.send(JSON.stringify({ code: 'dialogue', new_add_data: { ...letter, memo: '假的' } }))
    line.send('not a frame')
    await settled()
  }
  await mei.write('也是真的')
  await vi.waitFor(() => expect(his.frames).toHaveLength(1))
  expect(his.frames[0]!.new_add_data.memo).toBe('也是真的')
})

it('names files by the name that the receiving phone knows the server by', async () => {
  const { mei, bo } = await chat()
  const server = 'http://192.168.1.5:8080'
  const his = await bo.open(undefined, server)
  const fromElsewhere = await bo.open(undefined, 'https://pages.example', { server })
  await mei.write('', 'http://localhost/oss/picture/a.jpg')
  for (const page of [his, fromElsewhere]) {
    await page.settled()
    expect(page.frames[0]!.new_add_data.images).toBe(`${server}/oss/picture/a.jpg`)
  }
})

/** A group, its creator first, and how its members open it and write there. */
async function group(size: number) {
  const { world, open } = await listen()
  const people = Array.from({ length: size }, (_, place) => world.person({ nickname: `成员${place}` }))
  const given = { crowd_name: '周末爬山', crowd_logo: 'pictures/camp.jpg' }
  const crowd = transact(world.db, (work) => createGroup(work, people[0]!, given))
  for (const user of people.slice(1)) transact(world.db, (work) => joinGroup(work, user, crowd))

  const { session_code } = crowd
  function phoneOf(user: User) {
    const { token, call } = world.as(user)
    return {
      user,
      call,
      open: () => open({ type: 'daily_crowd', token, session_code: String(session_code) }),
      write: (memo: string) => call('letter/crowdchatadd', { session_code, memo }),
      read: () => call('letter/crowdchatinfo', { session_code, page: 1, pagesize: 50 }),
      unread: async () => (await call('letter/unread', {})).data,
    }
  }
  return { world, crowd, phones: people.map(phoneOf), stranger: phoneOf(world.person()) }
}

type Member = Awaited<ReturnType<typeof group>>['phones'][number]

it('takes a thousand letters from all sides to 30 members, to each in the same order', async () => {
  const { phones } = await group(30)
  const pages = await Promise.all(phones.map(({ open }) => open()))
  const written: number[] = []
  let count = 0
  async function writeOn({ write }: Member) {
    while (count < 1000) {
      written.push((await write(`第${++count}封`)).data!.id)
      // The calls of a test leave the sockets no time.
      await setImmediate()
    }
  }
  await Promise.all(phones.map(writeOn))

  const order = written.sort((one, other) => one - other)
  const heard = () => pages.map(({ frames }) => frames.map(({ new_add_data }) => new_add_data.id))
  await vi.waitFor(() => expect(heard()).toEqual(pages.map(() => order)))
  await vi.waitFor(async () =>
    expect(await Promise.all(phones.map(({ unread }) => unread()))).toEqual(phones.map(() => 0)),
  )
})

it('keeps a group to its members', async () => {
  const { world, crowd, phones, stranger } = await group(3)
  const [mei, bo, lin] = phones as [Member, Member, Member]
  await expect(stranger.open()).rejects.toThrow('401')
  expect(await stranger.write('在吗')).toMatchObject({ code: 0 })
  expect(await stranger.read()).toMatchObject({ code: 0 })

  const [hers, his] = [await mei.open(), await bo.open()]
  world.db.delete(members).where(eq(members.user_id, bo.user.id)).run()
  await lin.write('只给你们看')
  await hers.settled()
  await his.settled()
  expect(hers.frames).toMatchObject([{ code: 'crowd_dialogue', session_code: crowd.session_code }])
  expect(his.frames).toEqual([])
  expect(await bo.read()).toMatchObject({ code: 0 })
})

it('tells what becomes of a letter to those alone who have it in their history', async () => {
  const { world, crowd, phones, stranger } = await group(2)
  const [mei, bo] = phones as [Member, Member]
  const { session_code } = crowd
  const { id } = (await mei.write('只说给你们听')).data!
  await stranger.call('letter/joincrowd', { session_code })
  await bo.call('letter/emptychat', { session_code })
  const pages = await Promise.all([mei, bo, stranger].map(({ open }) => open()))
  transact(world.db, (work) => announceChange(work, letterWithPeople(world.db, id)))
  for (const { settled } of pages) await settled()
  expect(pages.map(({ frames }) => frames.length)).toEqual([1, 0, 0])
})

it('takes no letter past a block by naming the chat of two as a group', async () => {
  const { phones, stranger } = await group(2)
  const [mei] = phones
  const letter = { obj_waste_id: mei!.user.waste_id, session_code: 0, memo: '你好' }
  const { session_code } = (await stranger.call('letter/chatadd', letter)).data!
  expect(await stranger.call('letter/crowdchatadd', { session_code, memo: '在吗' })).toMatchObject({
    code: 0,
  })
})

it('tells members who are elsewhere by a notice that opens the group, unless they have muted it', async () => {
  const { world, crowd, phones } = await group(4)
  const { session_code } = crowd
  for (const { user, call } of phones) await call('user/savecid', { cid: user.nickname })
  const [writer, there, away, muted] = phones as [Member, Member, Member, Member]
  const page = await there.open()
  await muted.call('letter/chatdisturb', { session_code })
  await writer.write('几点出发？')
  await page.settled()
  const told = phones.map(({ user }) => world.pushes(user.nickname).map(({ content }) => content))
  expect(told).toEqual([[], [], ['成员0: 几点出发？'], []])
  const { event, param, url } = JSON.parse(world.pushes(away.user.nickname)[0]!.payload)
  expect({ event, url }).toEqual({ event: 0, url: '/pages/chat/crowdchat' })
  expect(JSON.parse(param)).toMatchObject({ session_code, crowd_name: '周末爬山', code: 'crowd_chat' })
  expect(await away.unread()).toBeGreaterThan(0)
})

import type { AddressInfo } from 'node:net'
import { once } from 'node:events'
import { afterEach, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { LetterFrame } from '#contract/frames'
import type { User } from '../tables/users'
import { createWorld } from '../world'
import { chatSocket } from './chat'

const closing: (() => unknown)[] = []
afterEach(() => Promise.all(closing.splice(0).map((close) => close())))

/** Two users, their phones, and the socket that their chat pages open. */
async function chat() {
  const world = createWorld()
  const server = chatSocket(world.db).listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  closing.push(() => new Promise((resolve) => server.close(resolve)))

  function phone(user: User, peer: User) {
    const { token, call } = world.as(user)
    return {
      call,
      waste_id: user.waste_id,
      async open(usedToken = token, origin = 'http://localhost') {
        const query = new URLSearchParams({ token: usedToken, chat_obj_waste_id: String(peer.waste_id) })
        const line = new WebSocket(`ws://localhost:${port}?${query}`, { origin })
        closing.push(() => line.terminate())
        const frames: LetterFrame[] = []
        // An empty text only says that the line is alive.
        line.on('message', (data) => String(data) && frames.push(JSON.parse(String(data)) as LetterFrame))
        await Promise.race([
          once(line, 'open'),
          once(line, 'error').then(([failure]) => Promise.reject(failure)),
        ])
        /** Waits until the server has handled all that was sent before. */
        const settled = async () => {
          line.ping()
          await once(line, 'pong')
        }
        return { line, frames, settled }
      },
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
  const his = await bo.open(undefined, 'http://192.168.1.5:8080')
  await mei.write('', 'http://localhost/oss/picture/a.jpg')
  await his.settled()
  expect(his.frames[0]!.new_add_data.images).toBe('http://192.168.1.5:8080/oss/picture/a.jpg')
})

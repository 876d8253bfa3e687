import { expect, it } from 'vitest'
import { transact } from '../database'
import { createWorld } from '../world'
import { push } from './push'

const notice = {
  title: '通知',
  content: '你的认证已通过',
  payload: { event: 2, url: '/pages/set/set' },
} as const

it('reaches the phones that the receiver is signed in on, and no others', async () => {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  await world.as(mei).call('user/savecid', { cid: 'her phone' })
  await world.as(mei).call('user/savecid', { cid: 'her tablet' })
  await world.as(bo).call('user/savecid', { cid: 'his phone' })
  const counts = () => ['her phone', 'her tablet', 'his phone'].map((cid) => world.pushes(cid).length)

  transact(world.db, (work) => push(work, mei, notice))
  expect(counts()).toEqual([1, 1, 0])

  await world.as(bo).call('user/savecid', { cid: 'her tablet' })
  expect(counts()).toEqual([1, 0, 0])
  transact(world.db, (work) => push(work, mei, notice))
  expect(counts()).toEqual([2, 0, 0])

  transact(world.db, (work) => push(work, { ...mei, sets: { message_push: 0 } }, notice))
  expect(counts()).toEqual([2, 0, 0])

  world.wait(24 * 3600)
  expect(counts()).toEqual([0, 0, 0])
})

it('opens the chat with the sender', async () => {
  const world = createWorld()
  const mei = world.person()
  await world.as(mei).call('user/savecid', { cid: 'phone' })
  const param = {
    obj_id: 7,
    obj_avatar: 'a.jpg',
    obj_nickname: '波',
    session_code: 3,
    code: 'chat',
  } as const
  transact(world.db, (work) => push(work, mei, { ...notice, payload: { event: 0, param } }))
  const payload = JSON.parse(world.pushes('phone')[0]!.payload)
  expect(payload).toEqual({ event: 0, url: '/pages/chat/chatbox', param: JSON.stringify(param) })
})

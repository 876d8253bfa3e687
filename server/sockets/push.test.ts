import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { transact } from '../database'
import { sendPush } from '../phones/push'
import { encipher } from '../rules/account/passwords'
import { devices } from '../tables/devices'
import { createWorld } from '../world'
import { acceptLines } from './lines'
import { admitToPush } from './push'
import { listenOn } from './testLines'

it('leaves room for others when one address makes up ever more phones', async () => {
  const world = createWorld()
  await world.as(world.person()).call('user/savecid', { cid: 'phone' })
  const server = acceptLines(world.db, (caller) => admitToPush(world.db, caller)).listen(0)
  const { port } = server.address() as AddressInfo
  const open = async (cid: string) => {
    const line = new WebSocket(`ws://localhost:${port}/push?cid=${cid}`)
    await once(line, 'open')
    return line
  }
  const phone = await open('phone')
  const strangers: WebSocket[] = []
  // Not all at once: a busy machine refuses what it hasn't come to accept yet.
  for (let group = 0; group < 11; group++)
    strangers.push(
      ...(await Promise.all(Array.from({ length: 100 }, (_, i) => open(`made-up-${group}-${i}`)))),
    )
  await expect
    .poll(() => strangers.filter(({ readyState }) => readyState === WebSocket.OPEN))
    .toHaveLength(1000)
  expect(phone.readyState).toBe(WebSocket.OPEN)
  for (const line of [phone, ...strangers]) line.terminate()
  server.close()
}, 60_000)

it('tells a phone nothing more whose session is unknown, unless it registers anew', async () => {
  const world = createWorld()
  const user = world.person()
  // As an earlier release has left it.
  world.db.insert(devices).values({ cid: 'phone', user_id: user.id, registered_at: 0 }).run()
  const { open } = await listenOn(acceptLines(world.db, (caller) => admitToPush(world.db, caller)))
  const phone = await open({ cid: 'phone' }, undefined, '/push')
  await phone.settled()
  expect(world.db.select().from(devices).all()).toEqual([])
  await world.as(user).call('user/savecid', { cid: 'phone' })
  await open({ cid: 'phone' }, undefined, '/push').then(({ settled }) => settled())
  expect(world.db.select().from(devices).all()).toMatchObject([{ cid: 'phone' }])
})

it('tells all phones and windows of a user at once that youth mode is on, or off', async () => {
  const world = createWorld()
  const { call } = world.as(world.person())
  for (const cid of ['phone', 'tablet']) await call('user/savecid', { cid })
  const { open } = await listenOn(acceptLines(world.db, (caller) => admitToPush(world.db, caller)))
  const windows = await Promise.all(
    ['phone', 'phone', 'tablet'].map((cid) => open({ cid }, undefined, '/push')),
  )
  const value = encipher('1234')
  for (const path of ['zuser/setyoung', 'zuser/closeyoung'] as const) await call(path, { value })
  for (const { settled, frames } of windows) {
    await settled()
    expect(frames).toEqual([{ type: 'youth' }, { type: 'youth' }])
  }
})

it('keeps the newest messages until the phone has confirmed them', async () => {
  const world = createWorld()
  await world.as(world.person()).call('user/savecid', { cid: 'phone' })
  const send = (title: string) =>
    transact(world.db, (work) => sendPush(work, ['phone'], { title, content: '', payload: '{}' }))

  const server = acceptLines(world.db, (caller) => admitToPush(world.db, caller)).listen(0)
  async function openLine() {
    const line = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/push?cid=phone`)
    const titles: string[] = []
    // An empty text only says that the line is alive.
    line.on(
      'message',
      (text) => String(text) && titles.push((JSON.parse(String(text)) as { title: string }).title),
    )
    return { line, titles }
  }

  const missed = Array.from({ length: 51 }, (_, place) => `while offline ${place}`)
  missed.forEach(send)
  const first = await openLine()
  await expect.poll(() => first.titles).toEqual(missed.slice(1))
  send('never confirmed')
  await expect.poll(() => first.titles.at(-1)).toBe('never confirmed')
  first.line.send(String(world.pushes('phone').at(-2)!.id))
  first.line.close()
  await expect.poll(() => world.pushes('phone').length).toBe(1)

  const second = await openLine()
  await expect.poll(() => second.titles).toEqual(['never confirmed'])
  second.line.close()
  server.close()
})

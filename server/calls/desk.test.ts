import { expect, it } from 'vitest'
import { encipher, hashPassword } from '../rules/account/passwords'
import { worldOfRooms } from '../worldOfRooms'
import { createWorld } from '../world'

function askAs(remoteAddress: string, given: Record<string, string>, question = 'sms') {
  const { app } = createWorld()
  const headers = { connection: 'keep-alive', ...given }
  return app.request(`http://${given.host}/desk/api/${question}`, { headers }, remoteAddress)
}

it.each([
  ['the desk on this machine', '127.0.0.1', { host: 'localhost:8080', origin: 'http://localhost:8080' }, 200],
  ['a phone in the same network', '192.168.1.7', { host: 'localhost:8080' }, 403],
  ['a name that leads here', '127.0.0.1', { host: 'evil.example:8080' }, 403],
  ['a page from elsewhere', '::1', { host: 'localhost:8080', origin: 'http://evil.example' }, 403],
  ['a phone behind a proxy', '127.0.0.1', { host: 'localhost:8080', 'x-forwarded-for': '127.0.0.1' }, 403],
  ['a phone behind a proxy that adds nothing', '127.0.0.1', { host: 'localhost:8080', connection: '' }, 403],
  ['a page without an origin of its own', '::1', { host: 'localhost:8080', origin: 'null' }, 403],
])('answers %s', async (_, address, headers, status) => {
  expect((await askAs(address, headers)).status).toBe(status)
})

it.each([
  ['sms?mobile=13912345678', 200],
  ['decisions', 200],
  ['clock?forward=3600', 405],
  ['decisions?id=1', 405],
])('answers %s by GET with %i', async (question, status) => {
  expect((await askAs('127.0.0.1', { host: 'localhost' }, question)).status).toBe(status)
})

it('revokes all sessions of a user', async () => {
  const world = createWorld()
  const mei = world.person({ username: 'xiaomei', password_hash: await hashPassword('secret88') })
  const phone = world.as(mei)
  const login = { account: 'xiaomei', password: encipher('secret88') }
  const { data } = await world.stranger.call('user/login', login)
  await world.desk.call('revoke', { waste_id: mei.waste_id })
  await expect(phone.call('user/review', {})).rejects.toThrow('401')
  const other = await world.app.request('/api/user/review', { headers: { token: data!.userinfo.token } })
  expect(other.status).toBe(401)
})

it('moves the clock on and publishes versions', async () => {
  const { desk } = createWorld()
  const before = await desk.call('clock', {})
  expect((await desk.call('clock', { forward: 3600 })).data).toBe(before.data! + 3600)
  expect((await desk.call('clock', {})).data).toBe(before.data! + 3600)
  await desk.call('version', { version: '2.0' })
  expect((await desk.call('version', {})).data).toBe('2.0')
})

it('opens a voice room on a second phone where the first one is', async () => {
  const { world, addRoom, enter } = await worldOfRooms()
  const [mei, bo] = [world.person(), world.person()]
  for (const room_num of [1, 2, 3]) addRoom(room_num, mei)
  world.wait(60)
  await enter(2, mei)
  const { data } = await world.desk.call('example', {
    path: 'pages/room/soundroom',
    waste_id: bo.waste_id,
  })
  expect(data!.stored).toEqual({ room_info: '{"room_num":2}' })
})

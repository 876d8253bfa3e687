import { once } from 'node:events'
import { type AddressInfo, connect } from 'node:net'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { transact } from '../database'
import { linesOf, send } from '../phones/lines'
import { revokeSessions } from '../sessions'
import { createWorld } from '../world'
import { acceptLines } from './lines'

let world: ReturnType<typeof createWorld>
let port: number
let heard: string[]
const closing: (() => unknown)[] = []

beforeEach(async () => {
  world = createWorld()
  heard = []
  const server = acceptLines(world.db, ({ path, user }) =>
    path === '/room' && user ? { channel: 'room:1', heard: (_, text) => void heard.push(text) } : undefined,
  ).listen(0)
  await once(server, 'listening')
  port = (server.address() as AddressInfo).port
  closing.push(() => new Promise((resolve) => server.close(resolve)))
})

afterEach(async () => {
  vi.useRealTimers()
  await Promise.all(closing.splice(0).map((close) => close()))
})

async function open(token = world.as(world.person()).token) {
  const line = new WebSocket(`ws://localhost:${port}/room?token=${token}`)
  closing.push(() => line.terminate())
  await once(line, 'open')
  return line
}

const inRoom = () => linesOf(world.db, 'room:1')

it.each(['/elsewhere', '/room?token=made-up'])(
  'outlives a phone that goes away while it asks for %s',
  async (url) => {
    const head = `GET ${url} HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`
    const leaving = connect(port, 'localhost')
    leaving.write(head, () => leaving.resetAndDestroy())
    await once(leaving, 'close')

    const staying = connect({ port, host: 'localhost', allowHalfOpen: true })
    staying.write(head)
    const [answer] = (await once(staying, 'data')) as [Buffer]
    expect(String(answer)).toContain('401')
    await once(staying, 'end')
    await open()
  },
)

it('hears no more of one user than of others', async () => {
  const { token } = world.as(world.person())
  const [rude, polite] = [await open(token), await open()]
  for (let count = 0; count < 1000; count++) rude.send('rude')
  await vi.waitFor(() => expect(heard).toContain('rude'))
  polite.send('polite')
  await vi.waitFor(() => expect(heard).toContain('polite'))
  // The flood may fall into two seconds.
  expect(heard.length).toBeLessThanOrEqual(201)
  await vi.waitFor(() => open(token))
})

it('keeps the latest lines of a user who opens ever more', async () => {
  const other = await open()
  const { token } = world.as(world.person())
  const [first] = [await open(token), ...(await Promise.all(Array.from({ length: 30 }, () => open(token))))]
  await vi.waitFor(() => expect(first!.readyState).toBe(WebSocket.CLOSED))
  expect(inRoom()).toHaveLength(31)
  expect(other.readyState).toBe(WebSocket.OPEN)
})

it('cuts off a phone that takes nothing', async () => {
  const phone = await open()
  phone.pause()
  const settled = vi.fn()
  // The systems of both hold some megabytes before anything piles up here.
  await vi.waitFor(() => {
    for (const line of inRoom()) send(line, 'x'.repeat(2 ** 20), settled)
    expect(inRoom()).toEqual([])
  })
  await vi.waitFor(() => expect(settled).toHaveBeenCalledWith(expect.anything(), false))
})

it('notices a phone that has gone without a word, and no other', async () => {
  vi.useFakeTimers({ toFake: ['setInterval'] })
  const [gone, there] = [await open(), await open()]
  gone.pause()
  for (let beat = 0; beat < 5; beat++) {
    const answered = once(there, 'ping')
    vi.advanceTimersByTime(5000)
    await answered
    there.ping()
    await once(there, 'pong')
  }
  expect(inRoom()).toHaveLength(1)
})

it('ends the line of a phone that is signed out, also when nobody speaks to it', async () => {
  vi.useFakeTimers({ toFake: ['setInterval'] })
  const mei = world.person()
  const phone = await open(world.as(mei).token)
  transact(world.db, ({ db }) => revokeSessions(db, mei))
  vi.advanceTimersByTime(5000)
  await once(phone, 'close')
})

/*
 * Measures how fast a line written in a room reaches all of its 200 people while seats change
 * hands. Each person is a bare socket that notes the lines and the latest seats it is sent, and
 * lines are written over HTTP by people picked at random. `written` and `arrived` hold when each
 * line left and when it last came in, and their difference is the figure. Before that, the test
 * makes sure that everybody has got the same lines in the same order and sees the same seats.
 */
import { once } from 'node:events'
import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pass } from 'node:timers/promises'
import { expect, test } from '@playwright/test'
import { WebSocket } from 'ws'
import type { Answer } from '#contract/call'
import type { RoomFrame, RoomFrameSent } from '#contract/roomFrames'
import { openDatabase, transact } from '../../server/database'
import { createUser } from '../../server/rules/account/accounts'
import { openSession } from '../../server/sessions'
import { ROOM } from '../../tests/rooms'
import { startServer } from '../../tests/server'

const PEOPLE = 200
const SECONDS = 60
/** So many lines are written a second, and as many seats taken or left. */
const RATE = 10

const any = <Item>(items: Item[]) => items[Math.floor(Math.random() * items.length)]!

test('rooms', async () => {
  test.slow()
  const world = await mkdtemp(join(tmpdir(), 'wenlo-room-'))
  // The server gets a copy, so what this test writes doesn't change the sample. `SAMPLE_WORLD`
  // must be set before the test starts.
  await cp(process.env.SAMPLE_WORLD!, world, { recursive: true })
  const db = openDatabase(join(world, 'wenlo.db'))
  // People are added before the server starts, each in a transaction together with a session,
  // whose token lets them in.
  const tokens = Array.from({ length: PEOPLE }, (_, place) =>
    transact(db, (work) => openSession(work, createUser(work, { nickname: `听众${place}` }))),
  )
  const server = await startServer(world)
  const page = await (await fetch(server.address)).text()
  const [, roomPort] = /data-room-port="(\d+)"/.exec(page)!

  /** When each line has come to the last phone. */
  const arrived = new Map<string, { phones: number; at: number }>()
  function enter(token: string) {
    const line = new WebSocket(`ws://localhost:${roomPort}?type=enterroom&roomid=${ROOM}&token=${token}`)
    const phone = { token, line, seats: '', lines: [] as string[] }
    // Listens before the line is open, so that the first frames aren't missed.
    line.on('message', (data) => {
      // An empty message is no JSON, and parsing it would throw.
      if (!String(data)) return
      const frame = JSON.parse(String(data)) as RoomFrame
      // Looked at before the code, as any frame may carry the seats. Only the latest state is
      // kept.
      if ('get_wheat_data' in frame) phone.seats = JSON.stringify(frame.get_wheat_data)
      if (frame.code !== 'comment') return
      phone.lines.push(frame.text)
      const { phones } = arrived.get(frame.text) ?? { phones: 0 }
      // Each phone that gets the line overwrites the time, so the last one's remains.
      arrived.set(frame.text, { phones: phones + 1, at: performance.now() })
    })
    return phone
  }
  const phones = tokens.map(enter)
  await Promise.all(phones.map(({ line }) => once(line, 'open')))

  const written = new Map<string, number>()
  async function write(text: string) {
    const { token } = any(phones)
    // Taken before the request, so the way to the server counts too. The text is the key, so no
    // two lines may be the same.
    written.set(text, performance.now())
    const answer = await fetch(`${server.address}/api/soundroom/addcomment`, {
      method: 'POST',
      headers: { token, 'content-type': 'application/json' },
      body: JSON.stringify({ room_num: ROOM, text, purchase_id: crypto.randomUUID() }),
    })
    const { code, msg } = (await answer.json()) as Answer<unknown>
    if (code !== 1) throw new Error(msg)
  }
  const want = ({ line }: { line: WebSocket }, frame: RoomFrameSent) => line.send(JSON.stringify(frame))

  const seated: typeof phones = []
  for (let count = 0; count < SECONDS * RATE; count++) {
    const taker = any(phones)
    // Seats 0 to 7 are asked for in turn, whether or not somebody sits there.
    want(taker, { code: 'user_wheat', use_wheat: count % 8 })
    // `push` returns the new length. When a sixth person joins the queue, the one who has waited
    // longest leaves, so five remain.
    if (seated.push(taker) > 5) want(seated.shift()!, { code: 'user_leave_wheat' })
    // A round lasts at least 100 ms, and longer if the answer takes longer. The 600 rounds
    // therefore need a minute or more.
    await Promise.all([write(`第${count}句`), pass(1000 / RATE)])
  }
  // The answer to a writer doesn't mean that all phones have the line, so this waits for the
  // stragglers.
  await expect.poll(() => phones.filter(({ lines }) => lines.length < written.size)).toHaveLength(0)
  // Joined texts are equal only if the order is too, so a single entry in the set means that all
  // phones agree.
  expect(new Set(phones.map(({ lines }) => lines.join()))).toHaveProperty('size', 1)
  expect(new Set(phones.map(({ seats }) => seats))).toHaveProperty('size', 1)

  // A line comes back with something and a colon before its text: `x:第3句` leads to `第3句`, the key
  // in `written`. A colon in that first part would break the search.
  const times = [...arrived].map(([text, { at }]) => at - written.get(text.split(':')[1]!)!)
  times.sort((a, b) => a - b)
  console.log(
    `A line is with the last of ${PEOPLE} people in a room after ${times[times.length >> 1]!.toFixed(1)} ms, at the latest after ${times.at(-1)!.toFixed(1)} ms`,
  )

  for (const { line } of phones) line.terminate()
  await server.remove()
  await rm(world, { recursive: true })
})

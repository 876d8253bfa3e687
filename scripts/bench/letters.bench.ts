/*
 * Measures how many letters a second the server takes while 50 users write at once. It fills a
 * database file in a folder of its own, opens a session for each writer there, and then starts a
 * server on that folder. Each writer keeps a chat socket open and sends letters over HTTP, so the
 * server also has somebody to deliver them to. A short round warms the server up before the one
 * that counts.
 */
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from '@playwright/test'
import { gt } from 'drizzle-orm'
import { WebSocket } from 'ws'
import type { Answer } from '#contract/call'
import { transact } from '../../server/database'
import { openSession } from '../../server/sessions'
import { users } from '../../server/tables/users'
import { textTo } from '../../tests/chats'
import { startServer } from '../../tests/server'
import { openGroup } from './crowd'

const WRITERS = 50
const LETTERS = 200

test('letters', async () => {
  test.slow()
  const world = await mkdtemp(join(tmpdir(), 'wenlo-crowd-'))
  const db = openGroup(join(world, 'wenlo.db'))
  // Passes over the first users, as user 1 alone owns a hundredth of many tables.
  const people = db.select().from(users).where(gt(users.id, 1000)).limit(WRITERS).all()
  // `place ^ 1` pairs neighbours: 0 with 1, 2 with 3, 48 with 49. `WRITERS` must therefore be
  // even, or the last one has no peer.
  const writers = people.map((user, place) => ({
    token: transact(db, (work) => openSession(work, user)),
    peer: people[place ^ 1]!.waste_id,
  }))
  const server = await startServer(world)
  const page = await (await fetch(server.address)).text()
  const [, chatPort] = /data-chat-port="(\d+)"/.exec(page)!

  // Each has the chat with the other one open.
  const lines = writers.map(
    ({ token, peer }) => new WebSocket(`ws://localhost:${chatPort}?token=${token}&chat_obj_waste_id=${peer}`),
  )
  await Promise.all(lines.map((line) => once(line, 'open')))

  async function write(count: number) {
    const start = performance.now()
    // The writers work side by side, but each waits for its answer before the next letter, so at
    // most 50 requests are under way.
    await Promise.all(
      writers.map(async ({ token, peer }) => {
        const headers = { token, 'content-type': 'application/json' }
        const body = JSON.stringify(textTo(peer, '今天的晚霞真好看[微笑]'))
        for (let sent = 0; sent < count; sent++) {
          const answer = await fetch(`${server.address}/api/letter/chatadd`, {
            method: 'POST',
            headers,
            body,
          })
          const { code, msg } = (await answer.json()) as Answer<unknown>
          // Refused letters would make the rate look better than it is, so the first one ends the
          // measure.
          if (code !== 1) throw new Error(msg)
        }
      }),
    )
    // 50 writers with 200 letters each in 5,000 ms make 2,000 a second.
    return (WRITERS * count * 1000) / (performance.now() - start)
  }
  // The first ones find a server that has just started.
  await write(LETTERS / 4)
  const rate = await write(LETTERS)
  console.log(`${WRITERS} users write ${Math.round(rate)} letters a second among 100,000`)

  // The lines end first, then the server, and last the folder that it works in.
  for (const line of lines) line.terminate()
  await server.remove()
  await rm(world, { recursive: true })
})

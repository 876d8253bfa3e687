import { expect, it } from 'vitest'
import { call, openCall } from '#contract/call'
import { listOf, text, wasteId, whole } from '#contract/fields'
import { accepted, Refusal } from './answer'
import { api } from './api'
import { openDatabase, transact } from './database'
import { createUser, userByNumber } from './rules/account/accounts'
import { serve, waitFor } from './serve'
import { openSession, revokeSessions } from './sessions'

const calls = {
  'try/write': openCall<{ next: number }>()({ waste_id: whole }),
  'try/thrown': openCall<null>()({}),
  'try/accepted': openCall<null>()({}),
  'try/broken': openCall<null>()({}),
  'try/own': call<number>()({}),
  'try/slow': call<number>()({}),
  'try/list': openCall<number>()({ ids: listOf(wasteId) }),
  'try/report': openCall<string>()({ title: text, waste_id: wasteId }, { title: text }, { level_id: whole }),
}

function createServer() {
  const db = openDatabase()
  const done: string[] = []
  const endpoints = serve(calls, {
    'try/write': (_, { waste_id }) => ({ next: waste_id + 1 }),
    'try/thrown': (work) => {
      createUser(work, { waste_id: 1 })
      work.afterwards(() => done.push('thrown'))
      throw new Refusal('余额不足', 2)
    },
    'try/accepted': () => accepted('已置顶'),
    'try/broken': () => {
      throw new Error('secret')
    },
    'try/own': ({ user }) => user.waste_id,
    // Signed out from another phone meanwhile.
    'try/slow': waitFor(
      async ({ db, user }) => revokeSessions(db, user),
      ({ user }) => user.waste_id,
    ),
    'try/list': (_, { ids }) => ids.length,
    'try/report': (_, { title, waste_id, level_id }) => [title, waste_id, level_id].join(),
  })
  const app = api(db, endpoints)
  const ask = async (path: string, init?: RequestInit) => {
    const response = await app.request(path, init, { incoming: { socket: { remoteAddress: '127.0.0.1' } } })
    return { status: response.status, body: await response.json() }
  }
  return { db, done, ask }
}

it('takes the same fields from a query, a JSON body and a form', async () => {
  const { ask } = createServer()
  const answer = { status: 200, body: { code: 1, msg: '', data: { next: 8 } } }
  const json = { 'content-type': 'application/json; charset=UTF-8' }
  expect(await ask('/try/write?waste_id=7&platform=myapp')).toEqual(answer)
  expect(await ask('/try/write', { method: 'POST', headers: json, body: '{"waste_id":7}' })).toEqual(answer)
  expect(await ask('/try/write', { method: 'POST', body: new URLSearchParams({ waste_id: '7' }) })).toEqual(
    answer,
  )
})

it.each<Record<string, string>>([{ 'content-length': '2000000' }, {}])(
  'refuses what is too long, by the size told or sent: %j',
  async (told) => {
    const headers = { 'content-type': 'application/json', ...told }
    const body = JSON.stringify({ waste_id: 7, more: 'x'.repeat(2e6) })
    expect(await createServer().ask('/try/write', { method: 'POST', headers, body })).toMatchObject({
      status: 413,
    })
  },
)

it('reads no more than the fields of a call can hold, and nothing of a stranger whom it does not answer', async () => {
  const { ask } = createServer()
  const send = (path: string, length: number) =>
    ask(path, { method: 'POST', headers: { 'content-type': 'application/json' }, body: '['.repeat(length) })
  expect(await send('/try/write', 30_000)).toMatchObject({ status: 400, body: { code: 0 } })
  expect(await send('/try/write', 40_000)).toMatchObject({ status: 413 })
  expect(await send('/try/own', 40_000)).toMatchObject({ status: 401 })
  const title = '字'.repeat(5000)
  const headers = { 'content-type': 'application/json' }
  const body = JSON.stringify({ title, waste_id: 7 })
  expect(await ask('/try/report', { method: 'POST', headers, body })).toMatchObject({ body: { code: 1 } })
})

it('reads a list from the JSON text of a query', async () => {
  const { ask } = createServer()
  expect((await ask('/try/list?ids=[7,8]')).body.data).toBe(2)
  expect((await ask('/try/list?ids=[7')).body).toMatchObject({ code: 0, data: null })
})

it.each([
  ['title=a&waste_id=7', { data: 'a,7,' }],
  ['title=a&platform=myapp', { data: 'a,,' }],
  ['level_id=3', { data: ',,3' }],
  // Neither passes for a report that names nobody.
  ['title=a&waste_id=me', { code: 0 }],
  ['title=a&level_id=3', { code: 0 }],
])('takes one of several forms: %s', async (query, answer) => {
  expect((await createServer().ask(`/try/report?${query}`)).body).toMatchObject(answer)
})

it('refuses bad fields in words that users know', async () => {
  const { ask } = createServer()
  const json = { 'content-type': 'application/json' }
  expect(await ask('/try/write?waste_id=seven')).toMatchObject({
    status: 200,
    body: { code: 0, msg: '填写有误，请检查后重试' },
  })
  const post = (fields: object) =>
    ask('/try/report', { method: 'POST', headers: json, body: JSON.stringify(fields) })
  expect((await post({ title: '长'.repeat(5001) })).body.msg).toBe('内容太长，请删减后再提交')
  expect((await post({ title: '小美\u202E' })).body.msg).toBe('文字里有改变方向的特殊符号，请重新输入')
  expect((await post({ title: '👩‍👩‍👧' })).body.code).toBe(1)
  expect(await ask('/try/write', { method: 'POST', headers: json, body: '{' })).toMatchObject({
    status: 400,
    body: { code: 0 },
  })
})

it('undoes what a refusal left behind', async () => {
  const { db, done, ask } = createServer()
  expect((await ask('/try/thrown')).body).toEqual({ code: 2, msg: '余额不足', data: null })
  expect(userByNumber(db, 1)).toBeUndefined()
  expect(done).toEqual([])
})

it('answers a text for the user', async () => {
  const { ask } = createServer()
  expect((await ask('/try/accepted')).body).toEqual({ code: 1, msg: '已置顶', data: null })
})

it('asks for a session unless the call is open, and knows only its own paths', async () => {
  const { ask } = createServer()
  expect((await ask('/try/own')).status).toBe(401)
  expect((await ask('/try/own', { headers: { Token: 'made-up' } })).status).toBe(401)
  expect((await ask('/try/unknown')).status).toBe(404)
})

it('looks at the session again after a slow step', async () => {
  const { db, ask } = createServer()
  const token = transact(db, (work) => openSession(work, createUser(work)))
  expect((await ask('/try/slow', { headers: { token } })).status).toBe(401)
})

import { Hono } from 'hono'
import { expect, it } from 'vitest'
import { addressOfPhone, originOf } from './thisMachine'

const app = new Hono().get('/', (c) => c.json([originOf(c), addressOfPhone(c)]))

it.each([
  ['a proxy on this machine', '127.0.0.1', ['https://wenlo.example', '192.168.1.7']],
  ['nobody else', '192.168.1.9', ['http://wenlo.example', '192.168.1.9']],
])('believes %s where a phone is, and how it has come', async (_, remoteAddress, known) => {
  const headers = { 'x-forwarded-for': '10.0.0.1, 192.168.1.7', 'x-forwarded-proto': 'https' }
  const response = await app.request(
    'http://wenlo.example/',
    { headers },
    { incoming: { socket: { remoteAddress } } },
  )
  expect(await response.json()).toEqual(known)
})

import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, it, onTestFinished, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { createJanus } from './janus'

it('survives phones whose answers the audio server refuses', async () => {
  const janus = new WebSocketServer({ port: 0, host: '127.0.0.1' })
  onTestFinished(() => janus.close())
  janus.on('connection', (line) =>
    line.on('message', (text) => {
      const { transaction, jsep } = JSON.parse(String(text))
      const answer = jsep
        ? { janus: 'error', error: { reason: 'JSEP error' } }
        : { janus: 'success', data: { id: 1 }, jsep: { type: 'offer', sdp: 'offer' } }
      line.send(JSON.stringify({ transaction, ...answer }))
    }),
  )
  await once(janus, 'listening')
  const failures = vi.spyOn(console, 'error').mockImplementation(() => {})
  const hub = createJanus(`ws://127.0.0.1:${(janus.address() as AddressInfo).port}`, 'secret')
  const tell = vi.fn()
  const place = hub.admit({ room: 'call1', userId: 'accept_1', mayTalk: () => true, tell })
  await vi.waitFor(() => expect(tell).toHaveBeenCalledWith({ offer: 'offer' }))
  // A failure that nobody catches ends the server, and fails the test.
  place.answered('garbage')
  await vi.waitFor(() => expect(failures).toHaveBeenCalledWith(expect.stringContaining('JSEP error')))
})

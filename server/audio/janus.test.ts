import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, it, onTestFinished, vi } from 'vitest'
import { type WebSocket, WebSocketServer } from 'ws'
import { createJanus } from './janus'

/** An audio server that takes everything but the answers of phones. */
async function startJanus() {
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
  const hub = createJanus(`ws://127.0.0.1:${(janus.address() as AddressInfo).port}`, 'secret')
  const tell = vi.fn()
  return {
    janus,
    tell,
    enter: (mayTalk = () => true) => hub.admit({ room: 'call1', userId: 'accept_1', mayTalk, tell }),
  }
}

// A failure that nobody catches ends the server, and fails the test.

it('survives phones whose answers the audio server refuses', async () => {
  const failures = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { enter, tell } = await startJanus()
  const place = enter()
  await vi.waitFor(() => expect(tell).toHaveBeenCalledWith({ offer: 'offer' }))
  place.answered('garbage')
  await vi.waitFor(() =>
    expect(failures).toHaveBeenCalledWith(expect.anything(), expect.stringContaining('JSEP error')),
  )
})

it('survives a moment in which nobody knows who may talk', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const mayTalk = vi
    .fn(() => true)
    .mockImplementationOnce(() => true)
    .mockImplementationOnce(() => {
      throw new Error('The database is busy')
    })
  const { enter } = await startJanus()
  enter(mayTalk)
  await vi.waitFor(() => expect(mayTalk.mock.calls.length).toBeGreaterThan(2))
})

it('knows whose sound has come', async () => {
  const { janus, enter, tell } = await startJanus()
  const [line] = (await once(janus, 'connection')) as [WebSocket]
  const place = enter()
  await vi.waitFor(() => expect(tell).toHaveBeenCalled())
  expect(place.isConnected()).toBe(false)
  for (const [event, connected, heard] of [
    [{ janus: 'webrtcup' }, true, false],
    [{ janus: 'media', receiving: true }, true, true],
    [{ janus: 'media', receiving: false }, true, false],
    [{ janus: 'media', receiving: true }, true, true],
    [{ janus: 'hangup' }, false, false],
  ] as const) {
    line.send(JSON.stringify({ ...event, sender: 1 }))
    await vi.waitFor(() => expect([place.isConnected(), place.isHeard()]).toEqual([connected, heard]))
  }
})

it('finds an audio server again that was away', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { janus, enter, tell } = await startJanus()
  const [line] = (await once(janus, 'connection')) as [WebSocket]
  line.terminate()
  enter()
  await vi.waitFor(() => expect(tell).toHaveBeenCalledWith({ offer: 'offer' }))
})

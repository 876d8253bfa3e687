import { networkInterfaces } from 'node:os'
import { Audio, PeerConnection, type Track } from 'node-datachannel'
import { afterEach, expect, it, vi } from 'vitest'
import type { Volume } from '#contract/audio'
import { attempt } from '../log'
import { createRelay } from './relay'

const leaving: (() => void)[] = []
afterEach(() => leaving.splice(0).forEach((leave) => leave()))

/** The sound of a track ends when the track is collected. */
const kept: Track[] = []

const relay = createRelay({ host: '127.0.0.1' })

/** A phone without a browser: it sends packets that hold one letter, and notes those that it hears. */
function phone(room: string, userId: string, mayTalk = () => true) {
  const connection = new PeerConnection(userId, {
    iceServers: [],
    bindAddress: '127.0.0.1',
    disableAutoNegotiation: true,
  })
  const voice = new Audio('microphone', 'SendOnly')
  voice.addOpusCodec(111)
  voice.addSSRC(77, 'phone')
  const mouth = connection.addTrack(voice)
  const heard: string[] = []
  const volumes: Volume[] = []
  connection.onTrack((ear) => {
    kept.push(ear)
    ear.onMessage((packet) => heard.push(packet.toString('latin1', 20)))
  })
  const place = relay.admit({
    room,
    userId,
    mayTalk,
    tell(frame) {
      if ('volumes' in frame) return volumes.push(...frame.volumes)
      connection.setRemoteDescription(frame.offer.replaceAll(/^a=(candidate|end-of).*\r\n/gm, ''), 'offer')
      connection.setLocalDescription('answer')
    },
  })
  // Without the relay's addresses it waits to be called at its own, once the relay knows its certificate. A browser
  // calls at once, and enters again if that was too early.
  connection.onGatheringStateChange((state) => {
    // The test may have ended meanwhile.
    if (state === 'complete') attempt(() => place.answered(connection.localDescription()!.sdp))
  })
  leaving.push(() => {
    place.leave()
    connection.close()
  })

  let count = 0
  function say(letter: string, decibels = 30) {
    const packet = Buffer.from(
      `906f0000000000000000004dbede000110${decibels.toString(16).padStart(2, '0')}0000`,
      'hex',
    )
    packet.writeUInt16BE(++count, 2)
    packet.writeUInt32BE(count * 960, 4)
    mouth.sendMessageBinary(Buffer.concat([packet, Buffer.from(letter)]))
  }
  return { heard, volumes, say, isHeard: place.isHeard }
}
type Phone = ReturnType<typeof phone>

/** Says it until it arrives: at first a connection may still be opening at one of its ends. */
const hears = (listener: Phone, speaker: Phone, letter: string) =>
  vi.waitFor(() => {
    speaker.say(letter)
    expect(listener.heard).toContain(letter)
  })

it('lets everybody else in the room hear a speaker, and tells how loud', async () => {
  const [mei, bo, elsewhere] = [phone('1', 'owner_1'), phone('1', 'common_2'), phone('2', 'common_3')]
  await hears(bo, mei, 'a')
  await hears(mei, bo, 'b')
  await vi.waitFor(() => expect(bo.volumes).toContainEqual({ userId: 'owner_1', volume: 50 }))
  expect(mei.heard).not.toContain('a')
  expect(bo.heard).not.toContain('b')
  expect(elsewhere.heard).toEqual([])
})

it('tells browsers all addresses of this machine, of which some never try the loopback', async () => {
  const tell = vi.fn()
  const { leave } = createRelay().admit({ room: '1', userId: 'common_1', mayTalk: () => true, tell })
  leaving.push(leave)
  await vi.waitFor(() => expect(tell).toHaveBeenCalled())
  const addresses = [...tell.mock.calls[0]![0].offer.matchAll(/^a=candidate:.* (\S+) \d+ typ host/gm)]
  const outside = Object.values(networkInterfaces()).flatMap((known) => known!.filter((one) => !one.internal))
  expect(addresses.map(([, address]) => address)).toContain('127.0.0.1')
  expect(addresses.length).toBeGreaterThan(outside.length ? 1 : 0)
})

it('silences a speaker from the moment that the seat is gone', async () => {
  const mayTalk = vi.fn(() => true)
  const [mei, bo] = [phone('1', 'common_1', mayTalk), phone('1', 'common_2')]
  await hears(bo, mei, 'a')
  // Asked once for the voice that it holds, and again for each packet that follows.
  mayTalk.mockReset().mockReturnValue(false)
  await vi.waitFor(() => expect(mayTalk).toHaveBeenCalled())
  mayTalk.mockClear()
  mei.say('b')
  await vi.waitFor(() => expect(mayTalk).toHaveBeenCalled())
  mayTalk.mockReturnValue(true)
  await hears(bo, mei, 'c')
  expect(bo.heard).not.toContain('b')
})

it('knows from whom packets arrive, also when nobody may hear them', async () => {
  const mei = phone('1', 'common_1', () => false)
  expect(mei.isHeard()).toBe(false)
  await vi.waitFor(() => {
    mei.say('a')
    expect(mei.isHeard()).toBe(true)
  })
  await vi.waitFor(() => expect(mei.isHeard()).toBe(false), 5000)
})

it('leaves a voice to others, however much one user sends from however many phones', async () => {
  const [bo, mei] = [phone('1', 'common_2'), phone('1', 'common_3')]
  const rude = Array.from({ length: 11 }, () => phone('1', 'common_1'))
  for (const one of rude) await hears(bo, one, 'a')
  for (let count = 0; count < 1000; count++) rude[0]!.say('b')
  await vi.waitFor(() => {
    for (const one of rude) one.say('c')
    mei.say('d')
    expect(bo.heard).toContain('d')
  })
  expect(bo.heard.filter((letter) => letter === 'b').length).toBeLessThan(500)
})

it('goes on after an error on the way of a sound', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fail = () => {
    throw new Error('The database is busy')
  }
  // When the voice is asked for, and when the room is told who speaks.
  const mayTalk = vi
    .fn(() => true)
    .mockImplementationOnce(fail)
    .mockImplementationOnce(() => true)
    .mockImplementationOnce(fail)
  const [mei, bo] = [phone('1', 'common_1', mayTalk), phone('1', 'common_2')]
  await hears(bo, mei, 'a')
  await vi.waitFor(() => expect(mayTalk.mock.calls.length).toBeGreaterThan(3))
  expect(log).toHaveBeenCalledTimes(2)
  log.mockRestore()
})

import type { BrowserContext } from '@playwright/test'
import type { Phone } from './phones'

declare const connections: RTCPeerConnection[]

/** Keeps the connections of the phones, to learn from them what comes out. */
export const keepConnections = (context: BrowserContext) =>
  context.addInitScript(() => {
    const kept: RTCPeerConnection[] = []
    Object.assign(globalThis, {
      connections: kept,
      RTCPeerConnection: class extends RTCPeerConnection {
        constructor(settings?: RTCConfiguration) {
          super(settings)
          kept.push(this)
        }
      },
    })
  })

/** How much sound has come out of a phone. The fake microphone of the browser beeps. */
export const heard = (phone: Phone) =>
  phone.page().evaluate(async () => {
    let energy = 0
    for (const connection of connections)
      for (const { type, totalAudioEnergy = 0 } of (await connection.getStats()).values())
        if (type === 'inbound-rtp') energy += totalAudioEnergy
    return energy
  })

export const stillConnected = (phone: Phone) =>
  phone.page().evaluate(() => connections.some(({ connectionState }) => connectionState !== 'closed'))

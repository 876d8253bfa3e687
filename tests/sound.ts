import type { BrowserContext, Locator } from '@playwright/test'
import { expect, type Phone, untilRecorded } from './phones'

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

/** In how many calls and voice rooms a phone is. */
export const openConnections = (phone: Phone) =>
  phone
    .page()
    .evaluate(() => connections.filter(({ connectionState }) => connectionState !== 'closed').length)

/** Holds a talk button for so many seconds, and lets go so many px above the start. */
export async function speak(button: Locator, seconds: number, up = 0) {
  const page = button.page()
  const { x, y, width, height } = (await button.boundingBox())!
  const [left, top] = [x + width / 2, y + height / 2]
  await page.mouse.move(left, top)
  await page.mouse.down()
  await untilRecorded(page, seconds)
  await page.mouse.move(left, top - up)
  await expect(page.getByText(up > 30 ? '松开取消' : '上滑取消')).toBeVisible()
  await page.mouse.up()
}

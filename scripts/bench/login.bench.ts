import type { Request } from '@playwright/test'
import { expect, test } from '../../tests/phones'

const kilobytes = (bytes: number) => Math.round(bytes / 100) / 10

test('first load', async ({ page, server }) => {
  const requests: Request[] = []
  page.on('requestfinished', (request) => requests.push(request))
  await page.goto(server.address, { waitUntil: 'networkidle' })

  const sizes = await Promise.all(requests.map(async (request) => (await request.sizes()).responseBodySize))
  const total = kilobytes(sizes.reduce((sum, size) => sum + size, 0))
  console.log(`The login page loads ${total} kB in ${sizes.length} files (limit: 150 kB)`)

  const files = requests.map((request, place) => `${kilobytes(sizes[place]!)} kB ${request.url()}`)
  expect(total, files.join('\n')).toBeLessThan(150)
})

test('first tap', async ({ browser, server }) => {
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    const page = await browser.newPage()
    const processor = await page.context().newCDPSession(page)
    await processor.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await page.goto(server.address, { waitUntil: 'commit' })
    const reacted = await page.waitForFunction(
      () => {
        if (document.querySelector('form')) return performance.now()
        document.querySelector<HTMLElement>('[aria-label=短信登录]')?.click()
      },
      undefined,
      { polling: 'raf' },
    )
    times.push((await reacted.jsonValue())!)
    await page.close()
  }
  const median = times.sort((a, b) => a - b)[2]!
  console.log(`Its buttons react after ${Math.round(median)} ms on a processor slowed down four times`)
})

/*
 * Measures the login page as a newcomer meets it. One test adds up what the first load transfers
 * and fails at 150 kB or more. The other opens the page nine times on a slowed processor and
 * prints the middle times until its text shows and until a tap has an effect.
 */
import type { Request } from '@playwright/test'
import { expect, test } from '../../tests/phones'

/**
 * Thousands of bytes with one decimal: 12,345 become 12.3.
 */
const kilobytes = (bytes: number) => Math.round(bytes / 100) / 10

test('first load', async ({ page, server }) => {
  const requests: Request[] = []
  page.on('requestfinished', (request) => requests.push(request))
  await page.goto(server.address, { waitUntil: 'networkidle' })

  // `Promise.all` keeps the order of the requests, so a size and its request share the same place
  // below.
  const sizes = await Promise.all(requests.map(async (request) => (await request.sizes()).responseBodySize))
  const total = kilobytes(sizes.reduce((sum, size) => sum + size, 0))
  console.log(`The login page loads ${total} kB in ${sizes.length} files (limit: 150 kB)`)

  const files = requests.map((request, place) => `${kilobytes(sizes[place]!)} kB ${request.url()}`)
  expect(total, files.join('\n')).toBeLessThan(150)
})

const median = (times: number[]) => Math.round(times.sort((a, b) => a - b)[times.length >> 1]!)

test('first page', async ({ browser, server }) => {
  const shown: number[] = []
  const reacted: number[] = []
  for (let round = 0; round < 9; round++) {
    // Opened from the browser, each page has a context of its own, so no round profits from files
    // that an earlier one stored.
    const page = await browser.newPage()
    const processor = await page.context().newCDPSession(page)
    await processor.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    // Returns as soon as the answer begins to arrive, so the checks below start before the page
    // has finished loading.
    await page.goto(server.address, { waitUntil: 'commit' })
    const times = await page.waitForFunction(
      () => {
        // Runs at each picture until it returns something. `??=` keeps the first time at which the
        // heading was seen. The button is tapped again each time, and once a tap brings up the
        // form, the page has reacted.
        const { dataset } = document.documentElement
        // What was there before this picture is on the screen now.
        if (document.querySelector('h1')) dataset.shown ??= String(performance.now())
        if (document.querySelector('form')) return [Number(dataset.shown), performance.now()] as const
        document.querySelector<HTMLElement>('[aria-label=短信登录]')?.click()
      },
      undefined,
      { polling: 'raf' },
    )
    const [text, tap] = (await times.jsonValue())!
    shown.push(text)
    reacted.push(tap)
    await page.close()
  }
  console.log(
    `Its text shows after ${median(shown)} ms and its buttons react after ${median(reacted)} ms, on a processor slowed down four times`,
  )
})

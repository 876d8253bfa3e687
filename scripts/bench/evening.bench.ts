/*
 * Measures what the app costs a phone as it is used on and on: the files and time to open a chat,
 * the work for a letter in a short and in a long chat, and taps on tabs along with the memory held
 * after them. The figures come from Chromium's own tools, through a session that each test opens
 * for its page. Slowing down the processor belongs to that page, so a test sets it itself and
 * lifts it where mere preparation would take too long.
 */
import type { CDPSession, Page } from '@playwright/test'
import { letters, openChat, test, textTo } from '../../tests/chats'
import { expect } from '../../tests/phones'

// What a long evening costs a weak phone: its processor is slowed down four times.

const toolsOf = (page: Page) => page.context().newCDPSession(page)
const slowDown = (tools: CDPSession) => tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })

async function metrics(tools: CDPSession) {
  // The browser gathers these figures only once this is on. The list of names and values becomes
  // an object, so that a caller can pick `TaskDuration` by name.
  await tools.send('Performance.enable')
  const { metrics } = await tools.send('Performance.getMetrics')
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]))
}

const LATENCY = 100

test('files of a chat', async ({ openPhone, server }) => {
  const bo = await server.signIn('azhou')
  const phone = await openPhone('A', 'linxiaoxi')
  const tools = await toolsOf(phone.page())
  // A throughput of -1 means no limit, so only the delay of each answer counts, not the size of
  // the files.
  const speed = { offline: false, latency: LATENCY, downloadThroughput: -1, uploadThroughput: -1 }
  await tools.send('Network.emulateNetworkConditions', speed)
  const files: string[] = []
  // Set after the phone has opened and before the chat does, so files of the first page aren't
  // counted.
  phone.page().on('request', (request) => {
    if (/script|stylesheet/.test(request.resourceType())) files.push(request.url())
  })
  const start = performance.now()
  await openChat(phone, bo.userinfo)
  const time = performance.now() - start
  console.log(
    `A chat opens after ${Math.round(time)} ms and ${files.length} files, where each answer takes ${LATENCY} ms`,
  )
})

test('letters of a long chat', async ({ openPhone, server }) => {
  test.slow()
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const phone = await openPhone('A', 'linxiaoxi')
  await openChat(phone, bo.userinfo)
  await mei.call('letter/chatadd', textTo(bo.userinfo.waste_id, '在'))
  const tools = await toolsOf(phone.page())
  async function write(count: number) {
    const had = await letters(phone).count()
    for (let sent = 1; sent <= count; sent++) {
      await bo.call('letter/chatadd', textTo(mei.userinfo.waste_id, `第${sent}封`))
      // Nobody types as fast.
      if (sent % 100 === 0) await server.desk('clock', { forward: 100 })
    }
    // Counts from what was there before, so the function can be called again and again. Filling
    // the chat sends nearly 2,000 letters, hence the longer wait.
    await expect(letters(phone)).toHaveCount(had + count, { timeout: 60_000 })
  }
  /** Milliseconds that the phone works for each letter that arrives. */
  async function costOfLetter() {
    // Slow only while the 20 letters are measured; the many that fill the chat in between come at
    // full speed.
    await slowDown(tools)
    const { TaskDuration: before } = await metrics(tools)
    await write(20)
    const { TaskDuration: after } = await metrics(tools)
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    // `TaskDuration` is in seconds. From 12.0 to 12.4 are 400 ms, which makes 20 ms for each of
    // the 20 letters.
    return ((after! - before!) * 1000) / 20
  }
  const first = await costOfLetter()
  // Fills the chat up to 2,000: if it shows 25 letters, 1,975 follow.
  await write(2000 - (await letters(phone).count()))
  const last = await costOfLetter()
  console.log(
    `A letter costs ${first.toFixed(0)} ms in a short chat and ${last.toFixed(0)} ms among 2,000, on a processor slowed down four times`,
  )
})

const TABS = 200

test('tabs', async ({ openPhone }) => {
  test.slow()
  const phone = await openPhone('A', 'linxiaoxi')
  const tools = await toolsOf(phone.page())
  await slowDown(tools)
  // This function runs in the page and can't see `TABS`, so the number is handed over as `taps`.
  const times = await phone.page().evaluate(async (taps) => {
    const picture = () => new Promise(requestAnimationFrame)
    const pages = () => document.querySelectorAll('[data-page]').length
    // Pages that are left behind are `inert` but may still be in the document. Only the bar of the
    // page in use counts.
    const tabs = () => document.querySelectorAll<HTMLElement>('[data-page]:not([inert]) nav.bar > button')
    const times: number[] = []
    for (let count = 0; count < taps; count++) {
      // No bar may be in use while pages change, so the next tap waits for one.
      while (!tabs().length) await picture()
      const before = pages()
      const start = performance.now()
      // Goes through the first five tabs in turn: 0, 1, 2, 3, 4, then 0 again.
      tabs()[count % 5]!.click()
      // A tap counts as answered when the number of pages in the document changes. The picture
      // after that lets the new page be drawn before the clock is read.
      while (pages() === before) await picture()
      await picture()
      times.push(performance.now() - start)
      // Somebody looks at the page.
      await new Promise((look) => setTimeout(look, 500))
    }
    return times
  }, TABS)
  // Otherwise objects that nobody holds any more would count as memory in use.
  await tools.send('HeapProfiler.collectGarbage')
  const { JSHeapUsedSize, Nodes } = await metrics(tools)
  const mean = (some: number[]) => Math.round(some.reduce((sum, time) => sum + time, 0) / some.length)
  // The first ten taps are left out of the early mean. It covers the next 20 and is compared with
  // the last 20.
  console.log(
    `After ${TABS} taps on tabs the app holds ${Math.round(JSHeapUsedSize! / 2 ** 20)} MB of objects and ${Nodes} nodes; a tap takes ${mean(times.slice(10, 30))} ms at first and ${mean(times.slice(-20))} ms in the end`,
  )
})

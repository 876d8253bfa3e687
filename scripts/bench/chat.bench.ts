/*
 * Measures two things about chats in real browser pages: how long a letter takes from the sender's
 * tap to the receiver's page, and how smoothly a list of over 1,000 letters scrolls. For the
 * first, each page writes its own time into its title, where the test can read it, and the bare
 * socket's round trip is printed beside it for comparison. For the second, letters are sent
 * straight to the server, and the page then times its own pictures.
 */
import { once } from 'node:events'
import { WebSocket } from 'ws'
import { letters, openChat, test, textTo, write } from '../../tests/chats'
import { expect, type Phone } from '../../tests/phones'

/**
 * Sorts the given array in place and takes the upper middle: of 15 times the eighth, of 50 the
 * twenty-sixth.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!
const inMs = (time: number) => `${time.toFixed(1)} ms`

/** How long a ping and its answer take on the line of a chat page. */
async function roundTrip(phone: Phone, token: string, peer: number) {
  const port = await phone.page().locator('html').getAttribute('data-chat-port')
  const line = new WebSocket(`ws://localhost:${port}?token=${token}&chat_obj_waste_id=${peer}`)
  // A ping sent before the line is open would throw.
  await once(line, 'open')
  const times: number[] = []
  for (let count = 0; count < 50; count++) {
    const start = performance.now()
    // The protocol itself has the other end answer a ping with a pong, so no letter is handled in
    // this time.
    line.ping()
    await once(line, 'pong')
    times.push(performance.now() - start)
  }
  line.terminate()
  return median(times)
}

test('letter', async ({ pair: { mei, hers, bo, his } }) => {
  // All windows of one machine share its clock.
  await hers.page().evaluate(() =>
    addEventListener('click', (tap) => (document.title = String(performance.timeOrigin + tap.timeStamp)), {
      capture: true,
    }),
  )
  // Each change in the list overwrites the title, so it holds the moment of the latest one.
  // `timeOrigin` turns a page's own time into one that both pages share.
  await his
    .page()
    .evaluate(() =>
      new MutationObserver(
        () => (document.title = String(performance.timeOrigin + performance.now())),
      ).observe(document.querySelector('[role=log]')!, { childList: true, subtree: true }),
    )
  const times: number[] = []
  for (let count = 1; count <= 15; count++) {
    await write(hers, `第${count}封`)
    // Without this wait, his title could still hold the time of the letter before.
    await expect(his.getByText(`第${count}封`)).toBeVisible()
    // If she tapped at 5,020 and his list changed at 5,055, the letter took 35 ms.
    times.push(Number(await his.page().title()) - Number(await hers.page().title()))
  }
  const bare = await roundTrip(hers, bo.userinfo.token, mei.userinfo.waste_id)
  console.log(
    `A letter is on the other phone ${inMs(median(times))} after the tap on 发送 (bare round trip of the socket: ${inMs(bare)})`,
  )
})

test('scrolling', async ({ openPhone, server }) => {
  test.slow()
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const phone = await openPhone('A', 'linxiaoxi')
  await openChat(phone, bo.userinfo)
  const had = await letters(phone).count()
  for (let count = 1; count <= 1000; count++) {
    // Between one and nine repeats, so the letters differ in length: number 10 has its text twice,
    // number 17 nine times.
    const memo = `第${count}封`.repeat(1 + (count % 9))
    // Every third letter is from bo, the others are from mei.
    const [from, to] = count % 3 ? [mei, bo] : [bo, mei]
    await from.call('letter/chatadd', textTo(to.userinfo.waste_id, memo))
    // Nobody may write more at a stretch.
    if (count % 300 === 0) await server.desk('clock', { forward: 300 })
  }
  // Scrolling is timed only once all letters are in the list, or their arrival would count too.
  await expect(letters(phone)).toHaveCount(had + 1000)

  const processor = await phone.page().context().newCDPSession(phone.page())
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const frames = await phone.getByRole('log').evaluate(async (list) => {
    const times: number[] = []
    let last = performance.now()
    for (let count = 0; count < 200; count++) {
      // Moves up towards older letters, 200 pixels for each picture. The time between two pictures
      // grows when the page can't draw the next one in time.
      list.scrollTop -= 200
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      times.push(now - last)
      last = now
    }
    // The printed figures rely on this order: place 100 is the middle of 200, the last one the
    // slowest.
    return times.sort((a, b) => a - b)
  })
  console.log(
    `1,000 letters scroll at ${inMs(frames[100]!)} a picture, the slowest of 200 takes ${inMs(frames.at(-1)!)}, on a processor slowed down four times`,
  )
})

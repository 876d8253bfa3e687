import { once } from 'node:events'
import { WebSocket } from 'ws'
import { openChat, write } from '../../tests/chats'
import { expect, test, type Phone } from '../../tests/phones'

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!
const inMs = (time: number) => `${time.toFixed(1)} ms`

/** How long a ping and its answer take on the line of a chat page. */
async function roundTrip(phone: Phone, token: string, peer: number) {
  const port = await phone.page().locator('html').getAttribute('data-chat-port')
  const line = new WebSocket(`ws://localhost:${port}?token=${token}&chat_obj_waste_id=${peer}`)
  await once(line, 'open')
  const times: number[] = []
  for (let count = 0; count < 50; count++) {
    const start = performance.now()
    line.ping()
    await once(line, 'pong')
    times.push(performance.now() - start)
  }
  line.terminate()
  return median(times)
}

test('letter', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await openChat(his, mei.userinfo)
  await openChat(hers, bo.userinfo)

  // All windows of one machine share its clock.
  await hers.page().evaluate(() =>
    addEventListener('click', (tap) => (document.title = String(performance.timeOrigin + tap.timeStamp)), {
      capture: true,
    }),
  )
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
    await expect(his.getByText(`第${count}封`)).toBeVisible()
    times.push(Number(await his.page().title()) - Number(await hers.page().title()))
  }
  const bare = await roundTrip(hers, bo.userinfo.token, mei.userinfo.waste_id)
  console.log(
    `A letter is on the other phone ${inMs(median(times))} after the tap on 发送 (bare round trip of the socket: ${inMs(bare)})`,
  )
})

import { expect, moveFinger, openPage, type Phone, test, toasts } from './phones'

const swipe = (phone: Phone, way: number) => moveFinger(phone, { x: 150, y: 450 }, { x: 150, y: 450 + way })

/** The video at hand; those beside it are out of reach. */
const atHand = (phone: Phone) => phone.locator('.cell:not([inert])')
const next = (phone: Phone) => phone.locator('.cell:not([inert]) + .cell video')

/** Waits until the video at hand fills the screen and plays, and answers its title. */
async function playing(phone: Phone) {
  const video = atHand(phone).locator('video')
  await expect.poll(async () => (await atHand(phone).boundingBox())?.y).toBe(0)
  // On a busy machine it would be over before the test has gone on.
  const slowly = (player: HTMLVideoElement) => ((player.playbackRate = 0.1), player.currentTime)
  await expect.poll(() => video.evaluate(slowly)).toBeGreaterThan(0)
  return (await video.getAttribute('title'))!
}

const toTheEnd = (phone: Phone) =>
  atHand(phone)
    .locator('video')
    .evaluate((player: HTMLVideoElement) => (player.currentTime = player.duration - 0.02))

test('swiping through videos by finger: the next one is loaded ahead, and likes stay', async ({
  openPhone,
  server,
}) => {
  // Somebody new, who likes nothing yet.
  const phone = await openPhone('B', '13912345678')
  await openPage(phone, '/pages/publish/videolist?vid=3')
  expect(await playing(phone)).toBe('零下十五度的银河')
  const loaded = next(phone)
  await expect.poll(() => loaded.evaluate((player: HTMLVideoElement) => player.readyState)).toBe(4)
  const second = (await loaded.getAttribute('title'))!

  // A finger that hardly moves wants to stay.
  await swipe(phone, -50)
  await expect(atHand(phone)).toContainText('零下十五度的银河')
  await swipe(phone, -60)
  expect(await playing(phone)).toBe(second)

  const heart = atHand(phone).getByRole('button', { name: /^喜欢/ })
  const likes = Number(await heart.innerText())
  await heart.tap()
  await expect(heart).toHaveText(String(likes + 1))
  await swipe(phone, 200)
  expect(await playing(phone)).toBe('零下十五度的银河')
  await swipe(phone, -200)
  expect(await playing(phone)).toBe(second)
  await expect(heart).toHaveText(String(likes + 1))
  await expect(heart).toHaveAttribute('aria-pressed', 'true')

  const { call } = await server.signIn('azhou')
  const { data } = await call('video/pagelist', { pagesize: 50 })
  expect(data.find(({ title }) => title === second)).toMatchObject({ like_number: likes + 1 })
})

test('a video that ends makes room for the next one, but not while somebody writes about it', async ({
  openPhone,
}) => {
  const phone = await openPhone('B', 'linxiaoxi')
  await openPage(phone, '/pages/publish/videolist?vid=3')
  await playing(phone)
  await atHand(phone).getByRole('button', { name: /^评论/ }).tap()
  await phone.getByText('有爱评论，说点好听的～').click()
  await phone.getByRole('textbox').fill('带我一个')
  await toTheEnd(phone)
  await playing(phone)
  await phone.getByRole('button', { name: '发送' }).click()
  await expect(phone.getByText('1条评论')).toBeVisible()
  await expect(atHand(phone)).toContainText('零下十五度的银河')

  // Whoever reads sees the comments of the next one, and a gift goes to whom it was meant for.
  await phone.getByRole('button', { name: '送礼物' }).click()
  await expect(phone.getByRole('button', { name: '发送' })).toBeVisible()
  const second = (await next(phone).getAttribute('title'))!
  await toTheEnd(phone)
  await expect(atHand(phone)).toContainText(second)
  const sent = phone.page().waitForRequest('**/gift/videobrushgifts')
  await phone.getByRole('button', { name: '发送' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ scene_id: 3 })
})

test('a broken video is passed over', async ({ openPhone }) => {
  const phone = await openPhone('B', 'linxiaoxi')
  await phone.page().route('**/night-sky.mp4', (route) => route.abort('internetdisconnected'))
  await openPage(phone, '/pages/publish/videolist?vid=3')
  await expect(toasts(phone)).toContainText(['播放失败'])
  await expect(atHand(phone)).not.toContainText('零下十五度的银河')
  await playing(phone)
})

test('the last video begins anew at its end', async ({ openPhone }) => {
  const phone = await openPhone('B', 'linxiaoxi')
  await openPage(phone, '/pages/publish/videolist?vid=3')
  await playing(phone)
  await atHand(phone).getByRole('button', { name: '零下十五度的银河' }).click()
  await phone.getByRole('button', { name: '免费' }).last().click()
  await playing(phone)
  await toTheEnd(phone)
  await expect(toasts(phone)).toContainText(['没有更多视频..'])
  await playing(phone)
})

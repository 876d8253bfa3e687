import type { BrowserContext } from '@playwright/test'
import { letters, openChat, textTo } from './chats'
import { expect, openPage, permissions, type Phone, setDevice, toasts, untilRecorded } from './phones'
import { tap, test } from './rooms'
import type { Server } from './server'
import { heard, openConnections } from './sound'

/** "睡前十分钟" of nannan, a podcast, and a room where songs are ordered. */
const [PODCAST, SONGS] = [40001, 20001]

/** Waits until a phone has heard some more beeps. */
async function listen(phone: Phone) {
  const before = await heard(phone)
  await expect.poll(() => heard(phone)).toBeGreaterThan(before + 1e-3)
}

/** Lets phone A enter a room in a window of its own. */
async function enterElsewhere(context: BrowserContext, server: Server) {
  const other = await context.newPage()
  await other.goto(`${server.address}/?phone=A`)
  await other.bringToFront()
  await other.getByText('语音', { exact: true }).click()
  await other.getByText('睡不着的人来集合').click()
}

/** Somebody to whom nannan has written calls him. */
async function callNannan(openPhone: (name: string, account: string) => Promise<Phone>, server: Server) {
  const [nannan, mei] = [await server.signIn('nannan'), await server.signIn('13912340001')]
  await mei.earn(10)
  await nannan.call('letter/chatadd', textTo(mei.userinfo.waste_id, '有空打给我'))
  const caller = await openPhone('C', '13912340001')
  await setDevice(caller, { permissions })
  await openChat(caller, nannan.userinfo)
  await expect(letters(caller)).toHaveCount(1)
  await tap(caller, '更多', '语音')
  return { caller, mei }
}

test('a podcast hears nothing of a call that its host takes, nor the host afterwards until a tap', async ({
  enter,
  openPhone,
  server,
}) => {
  const [host, guest] = [await enter('A', 'nannan', PODCAST), await enter('B', 'azhou', PODCAST)]
  await tap(host, '主持', '主持的麦克风已关')
  await listen(guest)

  const { caller } = await callNannan(openPhone, server)
  await host.page().bringToFront()
  await host.getByRole('button', { name: '邀请你语音通话..' }).click()
  await expect(host.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  // Nobody has answered yet.
  await listen(guest)
  await tap(host, '接听')
  await listen(caller)
  await listen(host)
  await expect.poll(() => openConnections(host)).toBe(1)

  const before = await heard(guest)
  await listen(caller)
  // What was under way still arrives.
  expect(await heard(guest)).toBeCloseTo(before, 5)

  await expect(toasts(host)).toContainText(['房间的麦克风已关闭'])
  await tap(host, '挂断')
  await host.page().goBack()
  await tap(host, '主持的麦克风已关')
  await listen(guest)
})

test('whoever enters another room has left the one before', async ({ enter, server }) => {
  const [host, guest] = [await enter('A', 'nannan', PODCAST), await enter('B', 'azhou', PODCAST)]
  await tap(host, '主持', '主持的麦克风已关')
  await listen(guest)
  const { call } = await server.signIn('nannan')
  const room = await call('soundroom/getroominfo', { room_id: SONGS })
  await host.page().localStorage.setItem('wenlo/A/app/room_info_song', JSON.stringify(room))
  await openPage(host, '/pages/room/soundroomsong')
  await expect(guest.getByRole('button', { name: /^在线1人/ })).toBeVisible()
  await expect.poll(() => openConnections(host)).toBe(1)
  await host.page().goBack()
  await expect(host.getByText(`ID:${PODCAST}`)).toBeHidden()
})

test('a phone is heard from one of its windows only, the latest to enter a room', async ({
  context,
  enter,
  server,
}) => {
  const [host, guest] = [await enter('A', 'nannan', PODCAST), await enter('B', 'azhou', PODCAST)]
  await tap(host, '主持', '主持的麦克风已关')
  await listen(guest)
  await enterElsewhere(context, server)
  await expect(toasts(host)).toContainText(['房间的麦克风已关闭'])
  await expect.poll(() => openConnections(host)).toBe(0)
})

test('a private call ends before a room that is opened in another window could hear it', async ({
  context,
  openPhone,
  server,
}) => {
  const host = await openPhone('A', 'nannan')
  await setDevice(host, { permissions })
  const { mei } = await callNannan(openPhone, server)
  await openChat(host, mei.userinfo)
  await tap(host, '接听')
  const call = host.getByLabel('语音通话')
  await expect(call).toContainText(/时长(?!00:00)/)

  await enterElsewhere(context, server)
  await expect(call).toBeHidden()
})

test('a voice letter that the host of a podcast records is not heard there', async ({ enter, server }) => {
  const [host, guest] = [await enter('A', 'nannan', PODCAST), await enter('B', 'azhou', PODCAST)]
  await tap(host, '主持', '主持的麦克风已关')
  const { userinfo } = await server.signIn('linxiaoxi')
  await openChat(host, userinfo)
  await listen(guest)
  await tap(host, '说话')
  await host.getByText('按住说话').hover()
  await host.page().mouse.down()
  await untilRecorded(host, 1)
  const before = await heard(guest)
  await untilRecorded(host, 4)
  // What was under way still arrives.
  expect(await heard(guest)).toBeCloseTo(before, 5)
  await host.page().mouse.up()
  await listen(guest)
})

test('whoever signs out over a podcast has left it, and hears nothing more', async ({ enter }) => {
  const [host, guest] = [await enter('A', 'nannan', PODCAST), await enter('B', 'azhou', PODCAST)]
  await tap(host, '主持', '主持的麦克风已关')
  await listen(guest)
  await openPage(guest, '/pages/set/set')
  const refused: string[] = []
  guest.page().on('websocket', (line) => refused.push(line.url()))
  await tap(guest, '退出登录', '确定')
  await expect(guest.getByRole('button', { name: '短信登录' })).toBeVisible()
  expect(await openConnections(guest)).toBe(0)
  await host.page().bringToFront()
  await expect(host.getByRole('button', { name: /^在线1人/ })).toBeVisible()
  expect(refused).toEqual([])
})

import { expect, toasts } from './phones'
import { CHAT_ROOM, seats, sit, tap, test, untilCharged } from './rooms'
import { heard } from './sound'

test('people change seats in a chat room, and leave one free when they go', async ({ enter }) => {
  const mei = await enter('A', 'linxiaoxi', CHAT_ROOM)
  await expect(mei.getByText('聊天', { exact: true })).toBeVisible()
  await sit(mei, '➋麦')
  const hao = await enter('B', 'haoran', CHAT_ROOM)
  await expect(seats(hao)).toContainText(['➊麦', '林小溪', '➌麦', '➍麦'])
  await expect(hao.getByRole('button', { name: '房间设置' })).toBeHidden()

  await sit(mei, '➍麦')
  await expect(seats(hao)).toContainText(['➊麦', '➋麦', '➌麦', '林小溪'])
  await mei.page().goBack()
  await expect(seats(hao)).toContainText(['➊麦', '➋麦', '➌麦', '➍麦'])
  await expect(mei.getByRole('button', { name: '消息' })).toBeVisible()
})

test('whoever speaks in a chat room is warned, and leaves the seat when the star coins are used up', async ({
  context,
  enter,
  server,
}) => {
  // Before the app starts: what it has begun by then could never be stopped.
  await context.clock.install()
  const { balance, earn } = await server.signIn('13912340001')
  const guest = await enter('A', '13912340001', CHAT_ROOM)
  const mei = await enter('B', 'linxiaoxi', CHAT_ROOM)
  await earn(1)
  const refusal = '用户余额不足,语音通话2星币/分钟!'
  await tap(guest, '➊麦')
  await expect(toasts(guest)).toContainText([refusal])
  await expect(guest.getByRole('alert')).toBeHidden()
  await tap(guest, '打开麦克风')
  await expect(toasts(guest)).toContainText([refusal, refusal])
  await earn(19)
  await sit(guest, '➊麦')
  await tap(guest, '打开麦克风')
  await expect.poll(() => heard(mei)).toBeGreaterThan(1e-4)
  await untilCharged(balance, 2)

  let passed = 0
  /** For the server, and for the phones, which count by their own clocks. */
  async function pass(seconds: number) {
    passed += seconds
    await server.desk('clock', { forward: seconds })
    await context.clock.setSystemTime(Date.now() + passed * 1000)
  }
  await pass(550)
  await guest.page().bringToFront()
  await expect(guest.getByText('余额即将用完')).toBeVisible()
  await expect(guest.getByText(/语音时间[1-4]\d秒后,将强制下麦!/)).toBeVisible()
  // Somebody gives them what another minute costs.
  await earn(2)
  await expect(guest.getByText('余额即将用完')).toBeHidden()
  await pass(60)
  await expect(guest.getByText('余额即将用完')).toBeVisible()
  await tap(guest, '忽略')
  await pass(50)
  await expect(guest.getByText('余额不足,已强制下麦!')).toBeVisible()
  for (const phone of [guest, mei]) await expect(seats(phone).first()).toHaveText('➊麦')
  await expect(mei.getByRole('button', { name: '在线2人' })).toBeVisible()
  expect(await balance()).toBeGreaterThanOrEqual(0)
  expect(await balance()).toBeLessThan(0.1)

  await tap(guest, '立即充值')
  await expect(guest.getByText('余额不足,已强制下麦!')).toBeHidden()
  await tap(guest, '立即充值', '确定', '确认付款')
  await expect(guest.getByRole('button', { name: '立即充值' })).toBeHidden()
  await sit(guest, '➊麦')
})

import { letters } from './chats'
import { expect, holdFinger, loseAnswer, openPage, type Phone, setDevice, toasts } from './phones'
import { lines, ROOM, seats, sit, tap, test, untilCharged } from './rooms'
import { heard } from './sound'

/** The ring around whoever speaks. */
const rings = (phone: Phone) => phone.locator('.speaks')

test('whoever enters a room is announced, takes a free seat and is heard until they leave it', async ({
  enter,
  server,
}) => {
  const mei = await enter('A', 'linxiaoxi')
  await expect(mei.getByRole('heading', { name: '睡不着的人来集合' })).toBeVisible()
  // It is gone again soon.
  const announced = mei.getByText('阿舟在路上进入房间').waitFor({ timeout: 60_000 })
  const bo = await enter('B', 'azhou')
  await announced
  await expect(mei.getByRole('button', { name: '在线2人' }).getByRole('presentation')).toHaveCount(2)

  await tap(bo, '打开麦克风')
  await expect(toasts(bo)).toContainText(['请先上麦!'])
  await sit(bo, '➊麦')
  const lin = await enter('C', 'nannan')
  await expect(seats(lin)).toContainText(['阿舟在路上', '➋麦'])
  await sit(lin, '➋麦')
  for (const phone of [mei, bo, lin])
    await expect(seats(phone)).toContainText(['阿舟在路上', '喃喃读诗', '➌麦'])

  const { balance } = await server.signIn('azhou')
  const before = await balance()
  await tap(bo, '打开麦克风')
  await expect(toasts(bo)).toContainText(['开麦计费：1星币/分钟'])
  for (const phone of [mei, lin]) {
    await expect.poll(() => heard(phone)).toBeGreaterThan(1e-4)
    await phone.page().bringToFront()
    await expect(rings(phone)).toHaveCount(1)
  }
  await untilCharged(balance, 1)
  await server.desk('clock', { forward: 60 })
  await tap(bo, '下麦')
  for (const phone of [mei, bo, lin]) {
    await expect(seats(phone)).toContainText(['➊麦', '喃喃读诗'])
    await expect(rings(phone)).toHaveCount(0)
  }
  const paid = before - (await balance())
  expect(paid).toBeGreaterThanOrEqual(1)
  expect(paid).toBeLessThan(2)
  await server.desk('clock', { forward: 60 })
  expect(before - (await balance())).toBeCloseTo(paid)
})

test('whoever begins a chat from a seat is asked whether to leave it before they pay', async ({
  enter,
  server,
}) => {
  const { userinfo, balance, earn } = await server.signIn('13912340001')
  await earn(100)
  const guest = await enter('A', '13912340001')
  const host = await enter('B', 'nannan')
  await sit(guest, '➊麦')
  await sit(host, '➋麦')
  await tap(guest, '喃喃读诗', '私信Ta', '聊Ta')
  await expect(guest.getByText('离开房间将失去麦位,是否继续?')).toBeVisible()
  await tap(guest, '取消')
  expect(await balance()).toBe(100)
  await expect(seats(host).first()).toHaveText(userinfo.nickname)

  await tap(guest, '聊Ta', '确定')
  await expect(letters(guest)).toHaveCount(1)
  expect(await balance()).toBeLessThan(100)
  await expect(seats(host).first()).toHaveText('➊麦')
})

test('of two who tap one free seat together one sits there, as all phones agree', async ({ enter }) => {
  const phones = [await enter('A', 'linxiaoxi'), await enter('B', 'azhou')]
  // Found before either of them taps, or it may be taken already.
  const free = await Promise.all(
    phones.map((phone) => phone.getByRole('button', { name: '➌麦' }).elementHandle()),
  )
  await Promise.all(free.map((seat) => seat!.dispatchEvent('click')))
  await expect(async () => {
    const [here, there] = await Promise.all(phones.map((phone) => seats(phone).allInnerTexts()))
    expect(here).toEqual(there)
    expect(here).not.toContain('➌麦')
    expect(here!.filter((name) => !name.endsWith('麦'))).toHaveLength(1)
  }).toPass()
})

test('staff keeps order, and nobody else can', async ({ enter, server }) => {
  const owner = await enter('A', 'haoran')
  const bo = await enter('B', 'azhou')
  const mei = await enter('C', 'linxiaoxi')
  await sit(mei, '➊麦')
  await expect(seats(owner)).toContainText(['林小溪'])

  async function hold(phone: Phone, name: string) {
    await phone.page().bringToFront()
    await holdFinger(phone.getByRole('button', { name, exact: true }))
  }
  await hold(bo, '林小溪')
  await expect(bo.getByRole('button', { name: '抱下麦位' })).toBeHidden()

  await hold(owner, '林小溪')
  await tap(owner, '禁止发言')
  await expect(lines(bo).last()).toHaveText('浩然有点困:林小溪被管理禁止发言!')
  await tap(mei, '打开麦克风')
  await expect(toasts(mei)).toContainText(['你已被禁止发言'])

  await hold(owner, '林小溪')
  await expect(owner.getByRole('button', { name: '允许发言' })).toBeVisible()
  await tap(owner, '抱下麦位')
  await expect(lines(bo).last()).toHaveText('浩然有点困:林小溪被管理强制下麦!')
  for (const phone of [owner, bo, mei]) await expect(seats(phone).first()).toHaveText('➊麦')
  await tap(owner, '在线3人')
  await holdFinger(owner.getByRole('listitem').last().getByRole('button'))
  await tap(owner, '允许发言')
  await expect(lines(bo).last()).toHaveText('浩然有点困:林小溪被管理允许发言!')
  await owner.page().goBack()

  await sit(mei, '➋麦')
  await hold(owner, '林小溪')
  await tap(owner, '禁入房间', '确定')
  await expect(toasts(mei)).toContainText(['林小溪被管理踢出房间!'])
  await expect(mei.getByText(`ID:${ROOM}`)).toBeHidden()
  await expect(lines(bo).last()).toHaveText('浩然有点困:林小溪被管理踢出房间!')
  await expect(lines(bo)).toHaveCount(6)
  const { call } = await server.signIn('linxiaoxi')
  await expect(call('soundroom/getroominfo', { room_id: ROOM })).rejects.toThrow('你已被禁止进入该房间')
})

test('a line shows what was typed, with its emoji and picture', async ({ enter }) => {
  const mei = await enter('A', 'linxiaoxi')
  const bo = await enter('B', 'azhou')
  await mei.page().bringToFront()
  await mei.getByRole('button', { name: '有爱评论～' }).click()
  await mei.getByRole('textbox').fill('<b>你好</b>')
  await tap(mei, '表情', '火锅', 'GIF', '搜索表情包')
  await mei.getByPlaceholder('搜索表情包').fill('干饭')
  await mei.getByRole('button', { name: '干饭啦' }).click()
  await mei.getByRole('button', { name: '发送' }).first().click()
  for (const phone of [mei, bo]) {
    const line = lines(phone).last()
    await expect(line).toContainText('林小溪:<b>你好</b>')
    await expect(line.getByAltText('[火锅]')).toBeVisible()
    await expect(line.locator('img[src*="/gifs/eating"]')).toBeVisible()
  }
  await expect(mei.getByRole('textbox')).toBeHidden()
})

test('whoever reads older lines stays there until they write one themselves', async ({ enter, server }) => {
  const mei = await enter('A', 'linxiaoxi')
  const [hers, his] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const say = ({ call }: typeof hers, text: string) =>
    call('soundroom/addcomment', { room_num: ROOM, text, purchase_id: text })
  for (let number = 1; number <= 12; number++) await say(his, `第${number}句`)
  await expect(lines(mei)).toHaveCount(13)
  await mei.page().bringToFront()
  await lines(mei).first().scrollIntoViewIfNeeded()
  await say(his, '还有一句')
  await expect(lines(mei)).toHaveCount(14)
  await expect(lines(mei).last()).not.toBeInViewport()
  await say(hers, '我也说一句')
  await expect(lines(mei).last()).toBeInViewport()
})

test('a phone that dies frees its seat, and a server that restarts finds everybody where they were', async ({
  enter,
  server,
}) => {
  const mei = await enter('A', 'linxiaoxi')
  const bo = await enter('B', 'azhou')
  await sit(bo, '➊麦')
  await tap(bo, '打开麦克风')
  await sit(mei, '➍麦')
  await expect(seats(mei)).toContainText(['阿舟在路上', '➋麦', '➌麦', '林小溪'])
  await expect(bo.getByRole('button', { name: '关闭麦克风' })).toBeVisible()
  await server.stop()
  await server.startAgain()
  // Nobody pays for a microphone that nobody could hear.
  await expect(toasts(bo)).toContainText(['网络中断，麦克风已关闭'])
  await tap(bo, '打开麦克风')
  await expect.poll(() => heard(mei)).toBeGreaterThan(1e-4)
  await expect(seats(mei)).toContainText(['阿舟在路上', '➋麦', '➌麦', '林小溪'])

  await bo.page().close()
  await expect(seats(mei)).toContainText(['➊麦', '➋麦', '➌麦', '林小溪'])
  const { balance } = await server.signIn('azhou')
  const paid = await balance()
  await server.desk('clock', { forward: 60 })
  expect(await balance()).toBe(paid)
})

test('whoever enters with a bad network hears the room as soon as it gets better', async ({ enter }) => {
  const mei = await enter('A', 'linxiaoxi')
  const bo = await enter('B', 'azhou')
  await loseAnswer(mei, 'voice/usersig')
  await mei.page().reload()
  await openPage(mei, '/pages/room/soundroom')
  await sit(bo, '➊麦')
  await tap(bo, '打开麦克风')
  await expect.poll(() => heard(mei)).toBeGreaterThan(1e-4)
})

test('whoever is banned while out of reach hears of it, and leaves', async ({ enter, server }) => {
  const mei = await enter('A', 'linxiaoxi')
  await setDevice(mei, { network: false })
  const { call } = await server.signIn('haoran')
  await expect(mei.getByRole('heading', { name: '睡不着的人来集合' })).toBeVisible()
  const { waste_id } = (await (await server.signIn('linxiaoxi')).call('user/review', {})).userinfo
  await call('soundroom/debar', { room_id: ROOM, waste_id })
  await setDevice(mei, { network: true })
  await expect(toasts(mei)).toContainText(['你已被禁止进入该房间'])
  await expect(mei.getByRole('button', { name: '消息' })).toBeVisible()
})

test('whoever is signed out on a seat does not seem to speak there any longer', async ({ enter, server }) => {
  const bo = await enter('A', 'azhou')
  await sit(bo, '➊麦')
  const { userinfo } = await server.signIn('azhou')
  await server.desk('revoke', { waste_id: userinfo.waste_id })
  await expect(bo.getByRole('button', { name: '短信登录' })).toBeVisible()
})

test('whoever opens another page is asked for the seat, leaves the room, and comes back to the page before it', async ({
  enter,
}) => {
  const mei = await enter('A', 'linxiaoxi')
  const bo = await enter('B', 'azhou')
  await sit(mei, '➊麦')
  await sit(bo, '➋麦')
  await expect(seats(mei)).toContainText(['林小溪', '阿舟在路上'])
  await tap(bo, '林小溪', '主页')
  await expect(bo.getByText('离开房间将失去麦位,是否继续?')).toBeVisible()
  await tap(bo, '取消', '主页', '确定')
  await expect(seats(mei)).toContainText(['林小溪', '➋麦'])
  await expect(mei.getByRole('button', { name: '在线1人' })).toBeVisible()
  await bo.page().goBack()
  await expect(bo.getByRole('button', { name: '消息' })).toBeVisible()

  await tap(mei, '更多', '客服', '确定')
  await expect(mei.getByText('Wenlo客服').first()).toBeVisible()
  await mei.page().goBack()
  await expect(mei.getByRole('button', { name: '消息' })).toBeVisible()
})

test('whoever has too little money to speak buys star coins, and speaks', async ({ enter }) => {
  const phone = await enter('A', '13912340001')
  await sit(phone, '➊麦')
  await tap(phone, '打开麦克风')
  await expect(toasts(phone)).toContainText([/^用户余额不足/])
  await tap(phone, '立即充值', '确定', '确认付款')
  await expect(phone.getByRole('button', { name: '立即充值' })).toBeHidden()
  await tap(phone, '打开麦克风')
  await expect(phone.getByRole('button', { name: '关闭麦克风' })).toBeVisible()
})

test.describe('on a real phone', () => {
  test.use({
    userAgent: 'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 Chrome/120 Mobile Safari/537.36',
  })

  test('whoever locks it has left the room', async ({ enter }) => {
    const mei = await enter('A', 'linxiaoxi')
    const bo = await enter('B', 'azhou')
    await sit(bo, '➋麦')
    await expect(seats(mei)).toContainText(['阿舟在路上'])
    await bo.page().evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true })
      document.dispatchEvent(new Event('visibilitychange'))
    })
    await expect(seats(mei)).not.toContainText(['阿舟在路上'])
    await expect(mei.getByRole('button', { name: '在线1人' })).toBeVisible()
  })
})

import { encipher } from '../server/rules/account/passwords'
import { letters, openChat, test, textTo, write } from './chats'
import {
  chooseFiles,
  expect,
  holdBack,
  loseAnswer,
  openPage,
  permissions,
  type Phone,
  press,
  setDevice,
  toasts,
} from './phones'
import type { SignedIn } from './server'
import { heard, keepConnections, openConnections } from './sound'

const panel = (phone: Phone) => phone.getByLabel('语音通话')

/** Lets her call him, who has written to her before. A minute costs her a star coin. */
const it = test.extend<{ caller: SignedIn }>({
  caller: async ({ pair: { mei, hers, bo, his } }, use) => {
    for (const phone of [hers, his]) await setDevice(phone, { permissions })
    await bo.call('letter/chatadd', textTo(mei.userinfo.waste_id, '有空吗'))
    await expect(letters(hers)).toHaveCount(1)
    await use(mei)
  },
})

// Two new users, who have no star coins yet.
it.use({ accounts: ['13912340001', '13912340002'] })
it.beforeEach(({ context }) => keepConnections(context))

async function call(phone: Phone) {
  await phone.page().bringToFront()
  await phone.getByRole('button', { name: '更多' }).click()
  await phone.getByRole('button', { name: '语音', exact: true }).click()
}

async function answer(phone: Phone) {
  await phone.page().bringToFront()
  await phone.getByRole('button', { name: '接听', exact: true }).click()
}

/** Lets the two talk until it counts: the server looks once a second whether they hear each other. */
async function talk(phone: Phone) {
  const talked = async () => Number(/:(\d+)/.exec((await panel(phone).textContent()) ?? '')?.[1])
  const before = await talked()
  await expect.poll(talked).toBeGreaterThan(before + 1)
}

it('two hear each other, go on writing, and pay for each second', async ({
  pair: { hers, his },
  caller,
  server,
}) => {
  await caller.earn(10)
  await call(hers)
  await expect(hers.getByText('待接听')).toBeVisible()
  await expect(letters(hers).last()).toContainText(/[1-5]\d/)
  await expect(letters(hers).last()).toContainText('接通后1星币/分钟')
  await expect(letters(his).last()).toContainText('邀请你语音通话..')
  await expect(letters(his).last()).not.toContainText('星币')
  await answer(his)
  await expect(panel(his)).toBeFocused()
  for (const phone of [hers, his]) {
    await expect(panel(phone)).toContainText(/通话时长00:\d\d/)
    await expect.poll(() => heard(phone)).toBeGreaterThan(1e-4)
  }
  await hers.page().bringToFront()
  await talk(hers)
  await expect(panel(hers)).toContainText('1星币/分钟')
  await expect(panel(his)).not.toContainText('星币')

  await hers.getByRole('button', { name: '缩小' }).click()
  await write(hers, '听得很清楚')
  await expect(letters(his).last()).toContainText('听得很清楚')
  await server.desk('clock', { forward: 60 })
  await talk(his)
  await hers.getByRole('button', { name: '挂断' }).click()
  for (const phone of [hers, his]) {
    await expect(panel(phone)).toBeHidden()
    await expect(phone.getByText(/^通话时长 1分\d+秒$/)).toHaveCount(1)
    await expect(phone.getByText('邀请')).toHaveCount(0)
  }
  const [, seconds] = /1分(\d+)秒/.exec(await hers.getByText(/^通话时长/).innerText())!
  expect(await caller.balance()).toBeCloseTo(10 - Math.ceil((60 + Number(seconds)) / 0.6) / 100)
})

it('youth mode ends the call on both phones, wherever it was switched on', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await talk(his)
  await caller.call('zuser/setyoung', { value: encipher('1234') })
  for (const phone of [hers, his]) {
    await expect(panel(phone)).toBeHidden()
    await expect.poll(() => openConnections(phone)).toBe(0)
  }
  await expect(his.getByText(/^通话时长 \d+秒$/)).toHaveCount(1)
})

it('whoever pays is warned before the money is used up', async ({ pair: { hers, his }, caller, server }) => {
  await caller.earn(2)
  await call(hers)
  await answer(his)
  await expect(panel(hers)).toBeVisible()
  await talk(hers)
  const pass = (seconds: number) => server.desk('clock', { forward: seconds })
  await pass(78)
  await hers.page().bringToFront()
  await expect(hers.getByText('余额即将用完')).toBeVisible()
  await expect(his.getByText('余额即将用完')).toBeHidden()

  // A friend sends one star coin, which is a minute more.
  await caller.earn(1)
  await expect(hers.getByText('余额即将用完')).toBeHidden()
  await pass(60)
  await expect(hers.getByText('余额即将用完')).toBeVisible()

  // Ten more are ten minutes more.
  await hers.getByRole('button', { name: '立即充值' }).click()
  await hers.getByText('预计到账').waitFor()
  await hers.getByRole('button', { name: '立即充值' }).last().click()
  await hers.getByRole('button', { name: '确定', exact: true }).click()
  const allowed = hers.page().waitForResponse(/voice\/allowtime/)
  await hers.getByRole('button', { name: '确认付款' }).click()
  await allowed
  await pass(590)
  await expect(panel(hers)).toContainText(/通话时长12:\d\d/)
  const [, seconds] = /12:(\d\d)/.exec((await panel(hers).textContent())!)!
  // 13 minutes are paid.
  await pass(55 - Number(seconds))
  for (const phone of [hers, his]) await expect(panel(phone)).toBeHidden()
  await expect(hers.getByText('余额不足,已强制下麦!')).toBeVisible()
})

it('an invitation that nobody answers runs out on both phones', async ({
  pair: { hers, his },
  caller,
  server,
}) => {
  await call(hers)
  await expect(toasts(hers)).toContainText(['用户余额不足,请充值!'])
  await expect(hers.getByText('(还需1星币)')).toBeVisible()
  await hers.page().goBack()
  await caller.earn(1)
  await hers.getByRole('button', { name: '语音', exact: true }).click()
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  await server.desk('clock', { forward: 61 })
  for (const phone of [hers, his]) await expect(phone.getByText('邀请超时')).toHaveCount(1)
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeHidden()
})

it('of two who call each other at once the second is asked to answer', async ({
  pair: { bo, hers, his },
  caller,
}) => {
  await caller.earn(1)
  await bo.earn(1)
  const store = await holdBack(hers, 'letter/chatadd')
  await call(hers)
  await call(his)
  const ringing = letters(hers).filter({ hasText: '邀请你语音通话..' })
  await expect(ringing).toContainText(/\d\d/)
  store()
  await expect(toasts(hers)).toContainText(['通话状态或等待接通状态，不允许发起通话'])
  await expect(ringing).toContainText(/\d\d/)
})

it('whoever loads the page anew has given up the call', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await call(hers)
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  await hers.page().reload()
  await expect(his.getByText('已取消')).toBeVisible()
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeHidden()
})

it('whoever leaves while the invitation is still on its way has given up the call', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  const store = await holdBack(hers, 'letter/chatadd')
  await call(hers)
  await expect(hers.getByText('待接听')).toBeVisible()
  await hers.page().goBack()
  store()
  await expect(his.getByText('已取消')).toBeVisible()
})

it('whoever leaves in a gap of the network has given up the call, also when they come back', async ({
  pair: { hers, bo, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  await setDevice(hers, { network: false })
  await hers.page().goBack()
  await setDevice(hers, { network: true })
  await openChat(hers, bo.userinfo)
  await expect(his.getByText('已取消')).toBeVisible()
})

it('nothing remains of a call that was taken back before its invitation could leave', async ({
  pair: { hers, his },
  caller,
  server,
}) => {
  await caller.earn(10)
  await hers.page().route('**/api/letter/chatadd*', (route) => route.abort('internetdisconnected'))
  const called = hers.page().waitForResponse(/voice\/createvoiceroom/)
  await call(hers)
  const { data } = (await (await called).json()) as { data: { id: number } }
  await press(hers, '取消通话')
  await server.desk('clock', { forward: 61 })
  const askServer = () => caller.call('voice/hangup', { voice_chat_id: data.id }).catch(String)
  await expect.poll(askServer).toContain('通话不存在')

  const over = hers.page().waitForResponse(/voice\/hangup/)
  await hers.page().unroute('**/api/letter/chatadd*')
  await over
  await call(hers)
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  await expect(letters(hers)).toHaveCount(2)
  await expect(toasts(hers).getByText('通话不存在')).toHaveCount(0)
})

it('a call that was taken back never begins, though the other one has answered before the server knew', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  const takeBack = await holdBack(hers, 'voice/cancel')
  await press(hers, '取消通话')
  await answer(his)
  await expect(panel(his)).toContainText('正在接通…')
  await expect(panel(hers)).toBeHidden()
  takeBack()
  await expect(panel(his)).toBeHidden()
  expect(await caller.balance()).toBe(10)
})

it('a call rings on a phone that shows something else, until it is taken back', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await openPage(his, '/pages/set/rule?code=policy')
  await call(hers)
  const notice = his.getByRole('button', { name: '邀请你语音通话..' })
  await expect(notice).toBeVisible()
  await press(hers, '取消通话')
  await expect(notice).toBeHidden()
})

it('a call is taken though the network has lost the answer', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await call(hers)
  await loseAnswer(his, 'voice/answer')
  await answer(his)
  for (const phone of [hers, his]) await expect(panel(phone)).toBeVisible()
  await expect.poll(() => heard(his)).toBeGreaterThan(1e-4)
})

it('whoever refuses a call after all is not heard, though the network has kept both from the server', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeVisible()
  await setDevice(his, { network: false })
  await answer(his)
  await press(his, '拒绝接听')
  await setDevice(his, { network: true })
  await expect(hers.getByText('已拒绝接听')).toBeVisible()
  await expect(panel(his)).toBeHidden()
})

it('time stands still while one of them is out of reach, and the call ends if that lasts', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await talk(his)
  await setDevice(his, { network: false })
  for (const phone of [hers, his]) await expect(panel(phone)).toContainText('暂时听不到对方')
  await setDevice(his, { network: true })
  for (const phone of [hers, his]) await expect(panel(phone)).not.toContainText('暂时听不到对方')
  await talk(his)

  await setDevice(his, { network: false })
  await expect(panel(hers)).toBeHidden({ timeout: 30_000 })
  await setDevice(his, { network: true })
  for (const phone of [hers, his]) {
    await expect(panel(phone)).toBeHidden()
    await expect(toasts(phone).last()).toHaveText('连接已断开,通话已结束')
  }
})

it('the other one hears of a hang-up in a gap of the network as soon as that is over', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await talk(his)
  await setDevice(his, { network: false })
  await his.getByRole('button', { name: '挂断' }).click()
  await setDevice(his, { network: true })
  await expect(panel(hers)).toBeHidden()
  await expect(hers.getByText(/^通话时长/)).toHaveCount(1)
  // So the server says when it has waited for him in vain.
  for (const phone of [hers, his]) await expect(toasts(phone).getByText('连接已断开')).toHaveCount(0)
})

it('whoever was out of reach while their call was refused can call again', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await call(hers)
  await expect(his.getByRole('button', { name: '拒绝接听' })).toBeVisible()
  await setDevice(hers, { network: false })
  await his.getByRole('button', { name: '拒绝接听' }).click()
  await expect(his.getByText('已拒绝接听')).toBeVisible()
  await setDevice(hers, { network: true })
  await expect(hers.getByText('已拒绝接听')).toBeVisible()
  await call(hers)
  await answer(his)
  await expect(panel(hers)).toBeVisible()
})

it('a call comes into view, whatever its receiver is looking at', async ({
  pair: { bo, hers, his },
  caller,
}) => {
  await caller.earn(10)
  for (let count = 0; count < 12; count++) {
    await caller.call('letter/chatadd', textTo(bo.userinfo.waste_id, `第${count}封`))
  }
  await expect(letters(his)).toHaveCount(13)
  await his.getByRole('log').evaluate((area) => area.scrollTo({ top: -224 }))
  await his.getByRole('button', { name: '聊天设置' }).click()
  await call(hers)
  await expect(toasts(his).last()).toHaveText(`${caller.userinfo.nickname}邀请你语音通话..`)
  await his.page().goBack()
  await expect(his.getByRole('button', { name: '接听', exact: true })).toBeInViewport()
})

it('a call that is answered closes the photo that its caller is looking at', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  await hers.getByRole('button', { name: '更多' }).click()
  await chooseFiles(
    hers.getByRole('button', { name: '图片', exact: true }),
    'server/assets/pictures/my-cat.jpg',
  )
  await expect(letters(hers)).toHaveCount(2)
  await call(hers)
  await hers.getByRole('button', { name: '查看图片' }).click()
  await expect(hers.page().getByRole('dialog', { name: '图片' })).toBeVisible()
  await answer(his)
  await hers.getByRole('button', { name: '挂断' }).click()
  await expect(panel(his)).toBeHidden()
})

it('the earpiece is offered where the browser can use it', async ({ pair: { hers, his }, caller }) => {
  await his.page().evaluate(() => {
    const earpiece = { kind: 'audiooutput', label: 'Headset earpiece', deviceId: 'ear' } as MediaDeviceInfo
    navigator.mediaDevices.enumerateDevices = () => Promise.resolve([earpiece])
    HTMLMediaElement.prototype.setSinkId = function (place) {
      document.title = `heard at ${place}`
      return Promise.resolve()
    }
  })
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await expect.poll(() => heard(his)).toBeGreaterThan(1e-4)
  await his.getByRole('button', { name: '扬声器已开' }).click()
  await expect(his.getByRole('button', { name: '扬声器已关' })).toBeVisible()
  await expect(his.page()).toHaveTitle('heard at ear')
  await expect(hers.getByText('扬声器')).toBeHidden()
})

it('a call ends for both when one of them is gone', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await expect.poll(() => heard(his)).toBeGreaterThan(1e-4)
  await talk(his)
  await hers.page().close()
  await expect(panel(his)).toBeHidden({ timeout: 30_000 })
  await expect(his.getByText(/^通话时长/)).toHaveCount(1)
  expect(await caller.balance()).toBeLessThan(10)
})

it('a phone that gets no line any more knows that its call is over', async ({
  pair: { bo, hers, his },
  caller,
  server,
}) => {
  const lose = [
    () => setDevice(his, { network: false }),
    () => server.desk('revoke', { waste_id: bo.userinfo.waste_id }),
  ]
  await caller.earn(10)
  for (const loseLine of lose) {
    await call(hers)
    await answer(his)
    await expect.poll(() => openConnections(his)).toBe(1)
    await loseLine()
    for (const phone of [hers, his]) await expect(panel(phone)).toBeHidden({ timeout: 60_000 })
    await expect(toasts(his).last()).toHaveText('连接已断开,通话已结束')
    await setDevice(his, { network: true })
  }
})

it('a call that comes in a gap of the network rings afterwards, unless it is over by then', async ({
  pair: { hers, his },
  caller,
}) => {
  await caller.earn(10)
  const told = `${caller.userinfo.nickname}邀请你语音通话..`
  const miss = async (step: () => Promise<unknown>) => {
    await setDevice(his, { network: false })
    await call(hers)
    await expect(hers.getByText('待接听')).toBeVisible()
    await step()
    await setDevice(his, { network: true })
  }
  await miss(() => press(hers, '取消通话'))
  await expect(letters(his).last()).toContainText('已取消')
  await expect(toasts(his)).toHaveCount(0)
  await miss(async () => {})
  await expect(toasts(his)).toHaveText([told])
  await expect(letters(his).last()).toContainText(/[1-5]\d/)
  await answer(his)
  await expect(panel(hers)).toBeVisible()
})

it('a call ends by the back key only if its user means to', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await expect(panel(hers)).toBeVisible()
  await hers.page().bringToFront()
  const leave = [
    () => hers.page().goBack(),
    () => hers.page().keyboard.press('Escape'),
    async () => {
      await press(hers, '缩小')
      await hers.page().goBack()
    },
  ]
  for (const step of leave) {
    await step()
    await expect(hers.getByText('关闭语音房间将中断通话,是否继续?')).toBeVisible()
    await press(hers, '取消')
    await expect(panel(hers)).toBeVisible()
  }
  await hers.page().goBack()
  await press(hers, '确定')
  for (const phone of [hers, his]) await expect(panel(phone)).toBeHidden()
})

it('a notice that is tapped during a call asks before it ends the call', async ({
  pair: { mei, hers, his },
  caller,
  server,
}) => {
  await caller.earn(10)
  await call(hers)
  await answer(his)
  await expect(panel(hers)).toBeVisible()
  const { call: ask } = await server.signIn('azhou')
  const tapNotice = async (memo: string) => {
    await hers.page().bringToFront()
    await ask('letter/chatadd', textTo(mei.userinfo.waste_id, memo))
    await hers.getByRole('button', { name: memo }).click()
    await expect(hers.getByText('关闭语音房间将中断通话,是否继续?')).toBeVisible()
  }
  await tapNotice('在吗')
  await hers.getByRole('button', { name: '取消', exact: true }).click()
  await expect(panel(hers)).toBeVisible()
  await tapNotice('一起打球吗')
  await hers.getByRole('button', { name: '确定', exact: true }).click()
  await expect(hers.getByRole('heading', { name: '阿舟在路上' })).toBeVisible()
  await expect(panel(his)).toBeHidden()
})

it('nobody talks on a page that they have left', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await call(hers)
  await openPage(hers, '/pages/set/rule?code=policy')
  await expect(his.getByText('已取消')).toBeVisible()
  await hers.page().goBack()

  // He leaves before the answer has come that connects the call.
  await call(hers)
  const connect = await holdBack(his, 'voice/answer')
  await answer(his)
  await his.page().goBack()
  connect()
  await expect(hers.getByText(/^通话时长/)).toHaveCount(1)
  for (const phone of [hers, his]) await expect.poll(() => openConnections(phone)).toBe(0)
})

it('a call that comes from elsewhere can be answered on a page of its own', async ({
  pair: { mei, bo, his },
}) => {
  const call = {
    state: 0,
    initiate_waste_id: mei.userinfo.waste_id,
    initiate_avatar: mei.userinfo.avatar,
    initiate_nickname: mei.userinfo.nickname,
    accept_waste_id: bo.userinfo.waste_id,
  }
  await his.page().localStorage.setItem('wenlo/B/app/private_chat', JSON.stringify(call))
  await openPage(his, '/pages/chat/recive-sound-talk')
  await expect(his.getByText('邀请你语音通话')).toBeVisible()
  await expect(his.getByText(mei.userinfo.nickname)).toBeVisible()
  await his.getByRole('button', { name: '接听' }).click()
  await expect(his.getByText('通话时长00:00')).toBeVisible()
})

it('without a microphone a call says so, and asks for it again', async ({ pair: { hers, his }, caller }) => {
  await caller.earn(10)
  await hers.page().evaluate(() => {
    const { mediaDevices } = navigator
    // Once: then the one of the browser is back.
    mediaDevices.getUserMedia = () => {
      delete (mediaDevices as Partial<MediaDevices>).getUserMedia
      return Promise.reject(new DOMException('', 'NotFoundError'))
    }
  })
  await call(hers)
  await answer(his)
  await expect(toasts(hers)).toContainText(['开启语音失败!'])
  await hers.page().bringToFront()
  await hers.getByRole('button', { name: '麦克风已关' }).click()
  await expect(hers.getByRole('button', { name: '麦克风已开' })).toBeVisible()
  await expect.poll(() => heard(his)).toBeGreaterThan(1e-4)
})

import { expect, type Phone, press, setDevice, toasts } from './phones'
import { tap, test } from './rooms'
import { heard } from './sound'

/** The rooms of 林小溪 and 糖糖爱唱歌. */
const [XIAOXI, TANGTANG] = [30001, 30002]

/** Where two linked anchors are seen. */
const stage = (phone: Phone) => phone.getByRole('region', { name: '连麦' })

async function invite(phone: Phone, nickname: string) {
  await phone.page().bringToFront()
  await phone
    .getByRole('listitem')
    .filter({ hasText: nickname })
    .getByRole('button', { name: '邀请', exact: true })
    .click()
}

test('an anchor asks another one until she agrees, then both rooms see and hear both', async ({ enter }) => {
  const xiaoxi = await enter('A', 'linxiaoxi', XIAOXI)
  await tap(xiaoxi, '开麦', '连麦')
  await expect(xiaoxi.getByText('你可能感兴趣')).toBeVisible()
  await invite(xiaoxi, '糖糖爱唱歌')
  await expect(toasts(xiaoxi)).toContainText(['对方暂时不在直播'])

  const tangtang = await enter('B', 'tangtang', TANGTANG)
  const viewer = await enter('C', 'azhou', XIAOXI)
  await invite(xiaoxi, '糖糖爱唱歌')
  await expect(xiaoxi.getByText('等待连麦 3s')).toBeVisible()
  await expect(tangtang.getByText('邀您连麦...')).toBeVisible()
  await tap(tangtang, '拒绝')
  await expect(xiaoxi.getByText('拒绝连麦')).toBeVisible()
  await expect(xiaoxi.getByText('等待连麦')).toBeHidden()
  await tap(xiaoxi, '关闭')

  await invite(xiaoxi, '糖糖爱唱歌')
  await expect(tangtang.getByText('邀您连麦...')).toBeVisible()
  await tap(tangtang, '同意')
  await expect(stage(tangtang)).toContainText(/糖糖爱唱.*林小溪/)
  for (const phone of [xiaoxi, viewer]) await expect(stage(phone)).toContainText(/林小溪.*糖糖爱唱/)
  await tap(viewer, '挂断连麦')
  await expect(toasts(viewer)).toContainText(['用户权限不足!'])

  // Her microphone has been open since before.
  await expect.poll(() => heard(tangtang)).toBeGreaterThan(1e-4)
  await xiaoxi.page().goBack()
  await tap(xiaoxi, '关麦')
  await expect(xiaoxi.getByRole('button', { name: '开麦' })).toBeVisible()
  const before = await heard(viewer)
  await tap(tangtang, '开麦')
  for (const phone of [xiaoxi, viewer]) await expect.poll(() => heard(phone)).toBeGreaterThan(before + 1e-4)

  await tap(xiaoxi, '挂断连麦')
  for (const phone of [xiaoxi, tangtang, viewer]) await expect(stage(phone)).toBeHidden()
})

test('an anchor who was out of reach for long learns that nobody hears her', async ({ enter }) => {
  const viewer = await enter('A', 'azhou', XIAOXI)
  const xiaoxi = await enter('B', 'linxiaoxi', XIAOXI)
  await tap(xiaoxi, '开麦')
  await expect(xiaoxi.getByRole('button', { name: '关麦' })).toBeVisible()
  await setDevice(xiaoxi, { network: false })
  await expect(viewer.getByRole('button', { name: '在线1人' })).toBeVisible()
  await setDevice(xiaoxi, { network: true })
  await expect(toasts(xiaoxi)).toContainText(['网络中断，麦克风已关闭'])
})

test('gifts to two linked rooms decide a contest, and whoever is behind has to stay', async ({
  enter,
  server,
}) => {
  const { call, earn } = await server.signIn('azhou')
  await earn(500)
  const give = (scene_id: number, number: number) =>
    call('gift/roombrushgifts', { gift_id: 'lollipop', number, scene_id })

  const xiaoxi = await enter('A', 'linxiaoxi', XIAOXI)
  const tangtang = await enter('B', 'tangtang', TANGTANG)
  await tap(xiaoxi, '连麦')
  await xiaoxi.getByText('随机对战').click()
  await xiaoxi.page().goBack()
  await tap(xiaoxi, '开始PK')
  const scores = (phone: Phone) => phone.getByRole('group', { name: 'PK比分' })
  const ownPart = async (phone: Phone) => (await scores(phone).locator('.own').boundingBox())!.width / 390
  await give(XIAOXI, 50)
  await give(TANGTANG, 45)
  await expect(scores(xiaoxi)).toHaveText('10090')
  await expect.poll(() => ownPart(xiaoxi)).toBeGreaterThan(0.5)
  await give(XIAOXI, 100)
  await give(TANGTANG, 5)
  const viewer = await enter('C', 'azhou', XIAOXI)
  for (const phone of [xiaoxi, viewer]) {
    await expect(scores(phone)).toHaveText('300100')
    await expect(phone.getByRole('timer')).toHaveText(/^01:/)
  }
  await expect(scores(tangtang)).toHaveText('100300')
  await expect.poll(() => ownPart(tangtang)).toBeCloseTo(1 / 3, 1)
  await tap(tangtang, '挂断连麦')
  await expect(toasts(tangtang)).toContainText(['分数低的一方不允许主动退出!'])

  await server.desk('clock', { forward: 120 })
  await expect(xiaoxi.getByRole('button', { name: '开始PK' })).toBeVisible()
  await expect(viewer.getByRole('timer')).toHaveText('00:00')
  await give(TANGTANG, 50)
  await expect(scores(tangtang)).toHaveText('100300')
  await tap(xiaoxi, '挂断连麦')
  await expect(stage(tangtang)).toBeHidden()
})

test('what an anchor has saved about links and contests holds', async ({ enter, server }) => {
  const xiaoxi = await enter('A', 'linxiaoxi', XIAOXI)
  await tap(xiaoxi, '连麦')
  // It opens the settings, whose first tab has the same name.
  const settings = xiaoxi.getByRole('button', { name: '连麦设置' })
  await settings.click()
  await press(xiaoxi, '优先男生')
  const strangers = xiaoxi.getByRole('switch', { name: '不再接受陌生人邀请连麦' })
  await strangers.click()
  await press(xiaoxi, 'PK设置')
  await xiaoxi.getByRole('radio', { name: '5分钟' }).click()
  await press(xiaoxi, '保存')
  await expect(toasts(xiaoxi)).toContainText(['设置已保存'])
  await xiaoxi.getByRole('radio', { name: '10分钟' }).click()
  await press(xiaoxi, '返回')
  await settings.first().click()
  await expect(xiaoxi.getByRole('radio', { name: '5分钟' })).toBeChecked()
  await settings.last().click()
  await expect(xiaoxi.getByRole('button', { name: '优先男生', pressed: true })).toBeVisible()
  await expect(strangers).toBeChecked()

  const { call } = await server.signIn('tangtang')
  const invitation = call('soundroom/applywheat', { room_num: TANGTANG, classify: 1, obj_room_num: XIAOXI })
  await expect(invitation).rejects.toThrow('对方不接受连麦邀请')
})

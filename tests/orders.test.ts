import { letters, openChat } from './chats'
import {
  chooseFiles,
  expect,
  loseAnswer,
  openPage,
  permissions,
  press,
  setDevice,
  test as base,
  toasts,
  type Phone,
} from './phones'
import type { SignedIn } from './server'

const mobile = '13912345678'

/** A buyer with 100 star coins before the service of a mentor, who charges 10 a game. */
const test = base.extend<{ order: { buyer: SignedIn; mentor: SignedIn; phone: Phone; card_id: number } }>({
  order: async ({ openPhone, server }, use) => {
    const [buyer, mentor] = [await server.signIn(mobile), await server.signIn('dalei')]
    await buyer.earn(100)
    const cards = await mentor.call('ucenter/cardlist', {})
    const card_id = cards.find(({ is_mentor }) => is_mentor === 1)!.id
    const phone = await openPhone('A', mobile)
    await openPage(phone, `/pages/orders/mentor-server?cid=${card_id}&session_code=0`)
    await expect(phone.getByText(mentor.userinfo.nickname)).toBeVisible()
    await use({ buyer, mentor, phone, card_id })
  },
})

test('a service is ordered in a chat, accepted, completed and rated', async ({ openPhone, order }) => {
  const { buyer, mentor, phone, card_id } = order
  const before = await mentor.balance()
  const his = await openPhone('B', 'dalei')
  await openChat(his, buyer.userinfo)

  await phone.page().bringToFront()
  await openChat(phone, mentor.userinfo)
  await phone.getByRole('button', { name: '找Ta开黑' }).click()
  await phone.getByRole('spinbutton').fill('3')
  await expect(phone.locator('footer')).toContainText('总额:30星币')
  await phone.getByRole('radio', { name: '星币/天' }).click()
  await expect(phone.locator('footer')).toContainText('总额:120星币')
  await phone.getByRole('radio', { name: '星币/局' }).click()
  await phone.getByRole('spinbutton').fill('3')
  await phone.getByLabel('备注').fill('教教我三分球')
  await phone.getByRole('button', { name: '立即支付' }).click()
  await expect(toasts(phone)).toContainText(['下单成功，请等待导师接单'])

  // The chat opens, and the order is on both phones.
  const [hers, mentors] = [letters(phone), letters(his)]
  await expect(hers.first()).toContainText('总价:30等待接单~取消')
  await his.page().bringToFront()
  await expect(mentors.first()).toContainText('总价:30接受拒绝')
  expect(await buyer.balance()).toBe(70)

  const order_code = (await mentors.innerText()).match(/NO:(\d+)/)![1]
  await his.getByRole('button', { name: '接受' }).dblclick()
  await expect(mentors).toContainText(['已接单', `单号:${order_code}已接单~`])
  await phone.page().bringToFront()
  await expect(hers).toContainText(['已接单完成', `单号:${order_code}已接单~`])
  await phone.getByRole('button', { name: '完成' }).dblclick()
  await expect(hers).toContainText(['已完成评价', '已接单~', `单号:${order_code}已完成~`])
  await his.page().bringToFront()
  await expect(mentors).toContainText(['已完成', '已接单~', `单号:${order_code}已完成~`])
  expect(await mentor.balance()).toBe(before + 30)

  await phone.page().bringToFront()
  await phone.getByRole('button', { name: '评价' }).click()
  await expect(phone.getByText('30/3局')).toBeVisible()
  for (const [score, stars] of [
    ['技术水平', '4.5星'],
    ['服务态度', '5星'],
    ['声音质感', '4星'],
  ] as const)
    await phone.getByLabel(score).getByRole('radio', { name: stars, exact: true }).click()
  await phone.getByLabel('声音质感').getByRole('radio', { name: '4星', exact: true }).press('ArrowLeft')
  await expect(phone.getByText('声音质感(3.5)')).toBeVisible()
  await expect(phone.getByText('技术水平(4.5)')).toBeVisible()
  await phone.getByRole('button', { name: '有耐心' }).click()
  await phone.getByRole('button', { name: '中评', exact: true }).click()
  await phone.getByRole('button', { name: '添加中评' }).click()
  await phone.getByPlaceholder('添加评价').fill('三分一般般')
  await phone.getByRole('button', { name: '确 定' }).click()
  await phone.getByRole('button', { name: '三分一般般', exact: true }).click()
  await expect(phone.getByRole('button', { name: '删除三分一般般' })).toBeVisible()
  await phone.getByRole('button', { name: '给Ta评价' }).click()
  await expect(toasts(phone)).toContainText(['评价成功'])

  const { score_count, technical_average_score, evaluate } = await buyer.call('ucenter/cardinfo', { card_id })
  expect([score_count, technical_average_score]).toEqual([4, 4.5])
  expect(JSON.parse(evaluate)).toHaveLength(7)
})

test('a mentor refuses an order for good, with half a letter written', async ({ openPhone, server }) => {
  const [buyer, mentor] = [await server.signIn('haoran'), await server.signIn('anan')]
  const [hers, his] = [await openPhone('A', 'anan'), await openPhone('B', 'haoran')]
  await openChat(his, mentor.userinfo)
  await expect(letters(his).last()).toContainText('等待接单~')
  await hers.page().bringToFront()
  await openChat(hers, buyer.userinfo)
  await hers.getByText('有爱评论～').click()
  await hers.getByRole('textbox').fill('下次一定')
  await hers.page().goBack()

  await letters(hers).getByRole('button', { name: '拒绝' }).click()
  const popup = hers.getByRole('dialog').filter({ hasText: '拒绝原因' })
  await popup.getByText('对不起,你是个好人!').click()
  await popup.getByText('永远拒绝该用户下单').click()
  await popup.getByRole('button', { name: '拒绝' }).dblclick()
  await expect(letters(hers)).toContainText(['已拒绝', /^单号:\d+已拒绝~$/])
  await popup.getByRole('button', { name: '返回' }).click()
  await hers.getByRole('button', { name: '下次一定' }).click()
  await expect(hers.getByRole('textbox')).toHaveValue('下次一定')

  await his.page().bringToFront()
  await expect(letters(his)).toContainText(['不方便~ 已拒绝', '已拒绝~'])
  const { data: notices } = await buyer.call('notice/mynotice', {})
  expect(JSON.stringify(notices)).toContain('对不起,你是个好人!')
  await his.getByRole('button', { name: '找Ta开黑' }).click()
  await his.getByRole('button', { name: '立即支付' }).click()
  await expect(toasts(his)).toContainText(['该导师已拒绝你下单'])
})

test('an order is paid in another app, and disputed with proof', async ({ server, order }) => {
  const { buyer, mentor, phone } = order
  await phone.getByRole('button', { name: '支付方式' }).click()
  await phone.getByRole('button', { name: '支付宝' }).click()
  const pay = async (choice: string) => {
    await phone.getByRole('button', { name: '立即支付' }).click()
    await phone.getByRole('button', { name: choice }).click()
  }
  await pay('取消')
  await expect(toasts(phone)).toContainText(['支付失败或用户取消!'])
  await pay('确认付款')
  await expect(toasts(phone)).toContainText(['下单成功'])
  const letter = phone.getByRole('article')
  await expect(letter).toContainText('总价:10')
  expect(await buyer.balance()).toBe(100)

  const order_code = (await letter.innerText()).match(/NO:(\d+)/)![1]!
  await mentor.call('ucenter/acceptorder', { order_code })
  await letter.getByText('NO:').click()
  await phone.getByText('投诉').click()
  await phone.getByRole('button', { name: '给Ta评价' }).click()
  await expect(toasts(phone)).toContainText(['请填写投诉内容！'])
  await phone.getByLabel('投诉内容').fill('一直挂机')
  await setDevice(phone, { permissions })
  await chooseFiles(phone.getByRole('button', { name: '添加图片' }), 'server/assets/pictures/my-cat.jpg')
  await phone.getByRole('button', { name: '查看图片' }).waitFor()
  await chooseFiles(phone.getByRole('button', { name: '添加视频' }), 'server/assets/videos/sunset-sail.mp4')
  await phone.getByRole('button', { name: '播放视频' }).waitFor()
  await phone.getByRole('button', { name: '给Ta评价' }).click()
  await expect(toasts(phone)).toContainText(['投诉已提交，请等待处理'])
  const [decision] = await server.desk('decisions', {})
  expect(decision).toMatchObject({
    title: 'Complaint about a mentor',
    pictures: [expect.any(String)],
    videos: [expect.any(String)],
  })
  await server.desk('decisions', { id: decision!.id, accept: true })
  await expect(phone.getByText('订单状态')).toContainText('已完成')
  await expect(phone.getByLabel('投诉内容')).toHaveValue('一直挂机')
})

for (const [wish, remark] of [
  ['the same', ''],
  ['a changed', '晚上八点开始'],
] as const)
  test(`an order whose answer is lost is paid once, and ${wish} one leads to it`, async ({ order }) => {
    const { buyer, phone, card_id } = order
    await loseAnswer(phone, 'ucenter/payedmentor')
    await phone.getByRole('button', { name: '立即支付' }).click()
    await expect(toasts(phone)).toContainText(['网络连接失败'])
    expect(await buyer.balance()).toBe(90)
    await phone.getByLabel('备注').fill(remark)
    await press(phone, '立即支付', '不用了')
    await expect(phone.getByRole('article')).toHaveCount(1)
    expect(await buyer.balance()).toBe(90)

    // Whoever orders again from there wants another.
    await openPage(phone, `/pages/orders/mentor-server?cid=${card_id}&session_code=0`)
    await press(phone, '立即支付')
    await expect(phone.getByRole('article')).toHaveCount(2)
    expect(await buyer.balance()).toBe(80)
  })

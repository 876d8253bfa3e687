import { expect, loseAnswer, type Phone, press, toasts } from './phones'
import { lines, sit, tap, test } from './rooms'
import { heard } from './sound'

const newcomer = '13912340001'
/** A song by its title, as the list shows it. */
const song = (phone: Phone, title: string) => phone.getByRole('switch', { name: title })

test('a listener hears the singer, and orders songs that everybody reads of', async ({ enter, server }) => {
  const { balance, earn } = await server.signIn(newcomer)
  await earn(60)
  const [singer, listener] = [await enter('A', 'tangtang', 20001), await enter('B', newcomer, 20001)]
  const counted = singer.getByText(/人已点\d+首歌/)
  const before = await counted.innerText()
  await tap(singer, '演唱者', '糖糖爱唱歌的麦克风已关')
  await expect.poll(() => heard(listener)).toBeGreaterThan(1e-4)

  await tap(listener, '我要点歌')
  await press(listener, '点歌')
  await expect(toasts(listener)).toContainText(['请选择歌曲!'])
  await press(listener, '民谣')
  await song(listener, '写给十八岁的自己').click()
  await loseAnswer(listener, 'soundroom/ordersong')
  await press(listener, '点歌')
  await expect(lines(singer).last()).toHaveText(/点歌成功!写给十八岁的自己和你-沉默的鼓手$/)
  await expect(counted).not.toHaveText(before)
  // Another choice would be another order, and the first one is paid for.
  await listener.getByRole('switch', { checked: false }).first().click()
  await expect(toasts(listener)).toContainText(['请先完成上次的点歌'])
  await press(listener, '点歌', '不用了')
  await expect(listener.getByRole('button', { name: '点歌', exact: true })).toBeHidden()
  await expect(lines(listener)).toHaveText([/^语音室公告/, /写给十八岁的自己和你/])
  expect(await balance()).toBe(40)

  await tap(listener, '我要点歌')
  await expect(song(listener, '写给十八岁的自己')).not.toBeChecked()
  await press(listener, '摇滚')
  for (const title of ['凌晨三点的排练室', '向风里喊']) await song(listener, title).click()
  await press(listener, '点歌')
  await expect(toasts(listener)).toContainText(['账户余额不足,请先充值!'])
  await press(listener, '充值 >')
  await expect(listener.getByText('(还需20星币)')).toBeVisible()
  await listener.page().goBack()
  await expect(listener.getByText('(还需20星币)')).toBeHidden()
  await expect(song(listener, '向风里喊')).toBeChecked()
})

test('nobody buys coins for songs that nobody would sing', async ({ enter }) => {
  const phone = await enter('A', newcomer, 20001)
  await tap(phone, '我要点歌', '民谣')
  await song(phone, '写给十八岁的自己').click()
  await press(phone, '点歌')
  await expect(toasts(phone)).toHaveText([/演唱者不在/])
  await expect(song(phone, '写给十八岁的自己')).toBeChecked()
})

test('numbers of a gift that were left open do not lie over the songs', async ({ enter }) => {
  const phone = await enter('A', 'linxiaoxi', 20001)
  const numbers = phone.getByRole('button', { name: '编辑数量' })
  await tap(phone, '礼物', '1 >')
  await expect(numbers).toBeVisible()
  await phone.page().goBack()
  await tap(phone, '我要点歌', '民谣')
  await expect(song(phone, '写给十八岁的自己')).toBeVisible()
  await expect(numbers).toBeHidden()
})

test('in a podcast only the host is heard', async ({ enter }) => {
  const [host, guest] = [await enter('A', 'laowu', 40002), await enter('B', 'azhou', 40002)]
  await tap(host, '主持', '主持的麦克风已关')
  await expect.poll(() => heard(guest)).toBeGreaterThan(1e-4)
  await sit(guest, '➊麦')
  await expect(guest.getByRole('button', { name: '麦克风' })).toBeHidden()
  // Whoever could take that seat, too, sees that it is taken.
  const face = (phone: Phone) =>
    phone.getByRole('button', { name: '主持', exact: true }).getByRole('presentation')
  await expect(face(await enter('C', 'jiangnan', 40002))).toBeVisible()
  await expect(face(guest)).toBeHidden()
})

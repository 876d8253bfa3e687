import { letters, openChat, pullDown, write } from './chats'
import { expect, test } from './phones'

const texts = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, place) => `第${first + place}封`)

const block = (text: string) => [{ name: 'div' as const, children: [{ name: 'text' as const, text }] }]

test('pulling brings older letters up to the first, each once, while new ones arrive', async ({
  openPhone,
  server,
}) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const send = (memo: string) =>
    bo.call('letter/chatadd', {
      obj_waste_id: mei.userinfo.waste_id,
      session_code: 0,
      memo,
      describe: block(memo),
    })
  for (const text of texts(1, 23)) await send(text)

  const phone = await openPhone('A', 'linxiaoxi')
  await openChat(phone, bo.userinfo)
  const hint = phone.getByText('下拉加载更多')
  const shown = () => letters(phone).locator('p')
  await expect(shown()).toHaveText(texts(14, 23))
  await expect(hint).toBeVisible()

  await pullDown(phone)
  await expect(shown()).toHaveText(texts(4, 23))
  for (const text of texts(24, 25)) await send(text)
  await expect(shown()).toHaveText(texts(4, 25))
  await expect(shown().last()).toBeInViewport()

  await pullDown(phone)
  await expect(shown()).toHaveText(texts(1, 25))
  await expect(hint).toBeHidden()
})

test('a stopped server loses nothing that was typed', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await openChat(hers, bo.userinfo)
  await openChat(his, mei.userinfo)
  await write(hers, '在吗')
  await expect(letters(his)).toContainText(['在吗'])

  await server.stop()
  await write(his, '在的')
  await write(hers, '周末去爬山吗')
  await write(hers, '带上相机')
  await expect(letters(his)).toContainText(['在吗', '在的'])
  await expect(hers.getByRole('button', { name: '重新发送' })).toHaveCount(2)

  await server.startAgain()
  await expect(letters(hers)).toHaveCount(4)
  await expect(letters(his)).toHaveCount(4)
  await expect(hers.getByRole('button', { name: '重新发送' })).toBeHidden()
  expect(await letters(hers).locator('p').allTextContents()).toEqual(
    await letters(his).locator('p').allTextContents(),
  )
})

test('two floods of letters end in the same order on both phones', async ({ openPhone, server }) => {
  const [mei, bo] = [await server.signIn('linxiaoxi'), await server.signIn('azhou')]
  const [hers, his] = [await openPhone('A', 'linxiaoxi'), await openPhone('B', 'azhou')]
  await openChat(hers, bo.userinfo)
  await openChat(his, mei.userinfo)

  async function flood({ call }: typeof mei, obj_waste_id: number, name: string) {
    for (let count = 1; count <= 500; count++) {
      const memo = `${name}${count}`
      await call('letter/chatadd', { obj_waste_id, session_code: 0, memo, describe: block(memo) })
    }
  }
  await Promise.all([
    flood(mei, bo.userinfo.waste_id, '溪'),
    flood(bo, mei.userinfo.waste_id, '舟'),
  ])
  for (const phone of [hers, his]) await expect(letters(phone)).toHaveCount(1000)
  const order = await letters(hers).locator('p').allTextContents()
  expect(new Set(order).size).toBe(1000)
  expect(await letters(his).locator('p').allTextContents()).toEqual(order)
})

import { expect, it } from 'vitest'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function pair() {
  const world = createWorld()
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  const phones = { mei: world.as(mei), bo: world.as(bo) }
  const write = async (from: keyof typeof phones, to: User, memo: string) => {
    const describe = [{ name: 'div' as const, children: [{ name: 'text' as const, text: memo }] }]
    const fields = { obj_waste_id: to.waste_id, session_code: 0, memo, describe }
    return phones[from].call('letter/chatadd', fields)
  }
  const read = async (who: keyof typeof phones, other: User, page = 1) => {
    const fields = { obj_waste_id: other.waste_id, session_code: 0, page }
    const { data } = await phones[who].call('letter/chatinfo', fields)
    return data!
  }
  return { world, mei, bo, phones, write, read }
}

it('keeps one conversation for a pair, whoever writes first', async () => {
  const { mei, bo, write, read } = pair()
  const [first, second] = await Promise.all([write('mei', bo, '你好'), write('bo', mei, '在吗')])
  expect(second.data!.session_code).toBe(first.data!.session_code)
  expect((await read('mei', bo)).data.map(({ memo }) => memo)).toEqual(['在吗', '你好'])
})

it('counts letters until their receiver loads them', async () => {
  const { mei, bo, phones, write, read } = pair()
  await write('mei', bo, '一')
  await write('mei', bo, '二')
  const unread = async () => (await phones.bo.call('letter/unread', {})).data
  expect(await unread()).toBe(2)
  expect((await phones.mei.call('letter/unread', {})).data).toBe(0)
  await read('mei', bo)
  expect(await unread()).toBe(2)
  await read('bo', mei)
  expect(await unread()).toBe(0)
  expect((await read('mei', bo)).data[0]!.is_read).toBe(1)
})

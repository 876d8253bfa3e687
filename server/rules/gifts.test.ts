import { beforeEach, expect, it } from 'vitest'
import { transact } from '../database'
import { seedGifts } from '../seed/gifts'
import type { User } from '../tables/users'
import { createWorld } from '../world'
import { giftScenes, giveGift, putGiftInLetter } from './gifts'
import { balanceOf } from './money/ledger'

let world: ReturnType<typeof createWorld>
let mei: User, bo: User

beforeEach(async () => {
  world = createWorld()
  transact(world.db, seedGifts)
  mei = world.person()
  bo = world.person()
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10 })
})

const give = (number: number, { from = mei, to = bo, gift_id = 'tea' } = {}) =>
  transact(world.db, (work) => giveGift(work, { from, to, gift_id, number, scene: giftScenes.chat }))

it('charges the price of the server for each piece', () => {
  give(3)
  expect(balanceOf(world.db, mei)).toBe(100)
  expect(() => give(1)).toThrow(expect.objectContaining({ code: 2 }))
  expect(balanceOf(world.db, mei)).toBe(100)
})

it.each([
  ['no piece', () => give(0)],
  ['half a piece', () => give(0.5)],
  ['less than nothing', () => give(-1)],
  ['what does not exist', () => give(1, { gift_id: 'moon' })],
  ['to oneself', () => give(1, { to: mei })],
])('gives not %s', (_, attempt) => {
  expect(attempt).toThrow(expect.objectContaining({ name: 'Refusal', code: 0 }))
  expect(balanceOf(world.db, mei)).toBe(1000)
})

it('lets a letter carry a paid gift once, to the right person', () => {
  const send = (to: User, number: number, gift_record_id?: number) => () =>
    putGiftInLetter(world.db, { from: mei, to, gift_id: 'tea', number, gift_record_id, session_code: '7' }).id
  const { id: record } = give(2)

  expect(send(world.person(), 2)).toThrow('没有找到已付款的礼物')
  expect(send(bo, 3)).toThrow()
  expect(send(bo, 2, record + 1)).toThrow()
  expect(send(bo, 2)()).toBe(record)
  expect(send(bo, 2)).toThrow()
})

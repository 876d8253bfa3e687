import { expect, it } from 'vitest'
import { transact } from '../database'
import { createWorld } from '../world'
import { balanceOf, book } from './ledger'

it('moves money as a whole or not at all', () => {
  const { db, person } = createWorld()
  const [mei, bo] = [person(), person()]
  const pay = (cents: number) =>
    transact(db, (work) => {
      book(work, { to: bo, cents: 1, reason: 'desk', memo: '' })
      book(work, { from: mei, to: bo, cents, reason: 'gift', memo: '' })
    })
  transact(db, (work) => book(work, { to: mei, cents: 1000, reason: 'desk', memo: '' }))

  pay(999)
  expect([balanceOf(db, mei), balanceOf(db, bo)]).toEqual([1, 1000])
  expect(() => pay(2)).toThrow(expect.objectContaining({ code: 2 }))
  expect([balanceOf(db, mei), balanceOf(db, bo)]).toEqual([1, 1000])
})

it.each([0, -5, 0.5, Infinity, NaN])('books no amount of %s', (cents) => {
  const { db, person } = createWorld()
  const to = person()
  expect(() => transact(db, (work) => book(work, { to, cents, reason: 'desk', memo: '' }))).toThrow()
  expect(balanceOf(db, to)).toBe(0)
})

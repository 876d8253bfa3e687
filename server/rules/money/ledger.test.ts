/*
 * Checks the ledger by its balances and rows, with a new world for each case. Money enters through
 * bookings from the desk that name no payer; then it is given away, metered or held, mostly in
 * transactions of their own, so that a failing one can be seen to leave nothing behind. The two
 * tables at the end run lists of small steps on one hold: the first compares final balances, the
 * second expects the last step to throw.
 */
import { expect, it } from 'vitest'
import { transact, type Work } from '../../database'
import { ledger } from '../../tables/ledger'
import type { User } from '../../tables/users'
import { createWorld } from '../../world'
import { balanceOf, book, giveBack, hold, settle, startMeter, stopMeter } from './ledger'

it('moves money as a whole or not at all', () => {
  const { db, person } = createWorld()
  const [mei, bo] = [person(), person()]
  const pay = (cents: number) =>
    transact(db, (work) => {
      // This cent is booked first so that there is something to undo. When Mei, with 1 cent left,
      // can't give 2, Bo must stay at 1000 and not reach 1001.
      book(work, { to: bo, cents: 1, reason: 'desk', memo: '' })
      book(work, { from: mei, to: bo, cents, reason: 'gift', memo: '' })
    })
  transact(db, (work) => book(work, { to: mei, cents: 1000, reason: 'desk', memo: '' }))

  pay(999)
  expect([balanceOf(db, mei), balanceOf(db, bo)]).toEqual([1, 1000])
  expect(() => pay(2)).toThrow(expect.objectContaining({ code: 2 }))
  expect([balanceOf(db, mei), balanceOf(db, bo)]).toEqual([1, 1000])
})

it('keeps what running time has cost for that time, and other purses out of it', () => {
  const { db, person, wait } = createWorld()
  const mei = person()
  const stars = { currency: 'account_common_virtual_price', reason: 'star_shop', memo: '' } as const
  transact(db, (work) => {
    book(work, { to: mei, cents: 100, reason: 'desk', memo: '' })
    book(work, { ...stars, to: mei, cents: 50 })
    startMeter(work, mei, 60)
  })
  // 30 seconds at 60 cents a minute cost 30 cents, so 70 of the 100 can be spent. `wait` must also
  // keep the voices heard, or `heardUntil` would count none of this time.
  wait(30)
  const spend = (cents: number) =>
    transact(db, (work) => book(work, { from: mei, cents, reason: 'gift', memo: '' }))
  expect(() => spend(71)).toThrow(expect.objectContaining({ code: 2 }))
  spend(70)
  // The stars can be spent to the last while the meter runs, because it only reserves star coins.
  transact(db, (work) => book(work, { ...stars, from: mei, cents: 50 }))
  transact(db, (work) => stopMeter(work, { from: mei, reason: 'call', memo: '' }))
  expect([balanceOf(db, mei), balanceOf(db, mei, stars.currency)]).toEqual([0, 0])
})

it.each([0, -5, 0.5, Infinity, NaN])('books no amount of %s', (cents) => {
  const { db, person } = createWorld()
  const to = person()
  expect(() => transact(db, (work) => book(work, { to, cents, reason: 'desk', memo: '' }))).toThrow()
  expect(balanceOf(db, to)).toBe(0)
})

const order = { reason: 'mentor_order', subject: 'A7' } as const
type Step = (work: Work, mentor: User, helper: User) => void
const toMentor: Step = (work, to) => settle(work, order, { to, memo: '' })
const partToHelper: Step = (work, _, to) => settle(work, order, { to, cents: 10, memo: '' })
const toService: Step = (work) => settle(work, order)
const back: Step = (work) => giveBack(work, order, '')

// Balances are those of buyer, mentor and helper. The buyer starts with 100 and 30 are held, which
// leaves 70. Where they add up to less than 100, the rest is still held or was kept by the
// service.
it.each<[string, Step[], number[]]>([
  ['waits', [], [70, 0, 0]],
  ['goes to one as a whole', [toMentor], [70, 30, 0]],
  ['goes to several', [partToHelper, toMentor], [70, 20, 10]],
  ['stays with the service', [partToHelper, toService], [70, 0, 10]],
  ['comes back', [back], [100, 0, 0]],
  ['comes back in part', [partToHelper, partToHelper, back], [80, 0, 20]],
  ['comes back once', [back, back], [100, 0, 0]],
  ['does not come back once it is spent', [toMentor, back], [70, 30, 0]],
])('held money %s', (_, steps, balances) => {
  const { db, person } = createWorld()
  const [buyer, mentor, helper] = [person(), person(), person()]
  transact(db, (work) => {
    book(work, { to: buyer, cents: 100, reason: 'desk', memo: '' })
    hold(work, { ...order, from: buyer, other: mentor, cents: 30, memo: '' })
  })
  for (const step of steps) transact(db, (work) => step(work, mentor, helper))
  expect([buyer, mentor, helper].map((user) => balanceOf(db, user))).toEqual(balances)
})

// Only the last step of each list may fail. Three parts of 10 use up the 30, so the fourth is too
// much. The negative part passes `release` and is stopped by `book`, which undoes the change to
// the hold.
it.each<[string, Step[]]>([
  ['twice', [toMentor, toMentor]],
  ['after it has come back', [back, partToHelper]],
  ['beyond what is held', [partToHelper, partToHelper, partToHelper, partToHelper]],
  ['in a negative part', [(work, to) => settle(work, order, { to, cents: -10, memo: '' })]],
  ['for another order', [(work, to) => settle(work, { ...order, subject: 'A8' }, { to, memo: '' })]],
])('pays no held money %s', (_, steps) => {
  const { db, person } = createWorld()
  const [buyer, mentor, helper] = [person(), person(), person()]
  transact(db, (work) => {
    book(work, { to: buyer, cents: 30, reason: 'desk', memo: '' })
    hold(work, { ...order, from: buyer, cents: 30, memo: '' })
  })
  // Takes the failing step off the list, so that the loop runs only those that must succeed.
  const last = steps.pop()!
  for (const step of steps) transact(db, (work) => step(work, mentor, helper))
  const before = db.select().from(ledger).all()
  expect(() => transact(db, (work) => last(work, mentor, helper))).toThrow(RangeError)
  expect(db.select().from(ledger).all()).toEqual(before)
})

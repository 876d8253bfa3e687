import { expect, it } from 'vitest'
import { now, stopClock } from './clock'
import { transact } from './database'
import { openConversation } from './rules/chat/conversations'
import { wrapPacket } from './rules/chat/redPackets'
import { balanceOf, book } from './rules/money/ledger'
import { facts } from './tables/facts'
import { createWorld } from './world'

/** 小美 has sent a red packet, which comes back after a day if nobody opens it. */
function createSender() {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  transact(world.db, (work) => {
    book(work, { to: mei, cents: 1000, reason: 'desk', memo: '' })
    wrapPacket(work, mei, openConversation(work, mei, bo), { cents: 1000, number: 1, luckwords: '' })
  })
  /** Hours that pass by themselves, while the server is off and then while it is on. */
  function pass(off: number, on: number) {
    stopClock(now() + off * 3600)
    world.wait(0)
    for (let hour = 0; hour < on; hour++) {
      stopClock(now() + 3600)
      world.wait(0)
    }
  }
  pass(0, 0)
  return { world, pass, isBack: () => balanceOf(world.db, mei) > 0 }
}

it.each([
  ['in time', [[0, 23]]],
  ['in time after a night without the server', [[12, 11]]],
  ['a day later when the server was off for days', [[120, 23]]],
  [
    'after a day in parts, if the server is never on for longer',
    [
      [120, 10],
      [48, 13],
    ],
  ],
])('returns money %s', (_, hours) => {
  const { pass, isBack } = createSender()
  for (const [off, on] of hours) pass(off!, on!)
  expect(isBack()).toBe(false)
  pass(0, 1)
  expect(isBack()).toBe(true)
})

it('gives people a day first whose database is from before there were deadlines', () => {
  const { world, pass, isBack } = createSender()
  world.db.delete(facts).run()
  pass(12, 23)
  expect(isBack()).toBe(false)
  pass(0, 1)
  expect(isBack()).toBe(true)
})

it('lets whoever moves the clock see at once what is due', async () => {
  const { world, pass, isBack } = createSender()
  pass(120, 0)
  expect(isBack()).toBe(false)
  await world.desk.call('clock', { forward: 60 })
  world.wait(0)
  expect(isBack()).toBe(true)
})

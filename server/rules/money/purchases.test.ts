import { expect, it } from 'vitest'
import { transact } from '../../database'
import { seedGifts } from '../../seed/gifts'
import { purchases } from '../../tables/purchases'
import { createWorld } from '../../world'

async function createGiver(amount: number) {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, bo] = [world.person(), world.person()]
  const earn = (amount: number) => world.desk.call('coins', { waste_id: mei.waste_id, amount })
  await earn(amount)
  const phone = world.as(mei)
  const give = (purchase_id?: string, caller = phone) =>
    caller.call('gift/viewuserbrushgifts', {
      purchase_id,
      gift_id: 'tea',
      number: 1,
      obj_waste_id: bo.waste_id,
    })
  const balance = async () => (await phone.call('ucenter/account', {})).data!.account_money
  return { world, earn, give, balance }
}

it('books a purchase once, and answers the same each time', async () => {
  const { world, earn, give, balance } = await createGiver(10)
  const first = await give('a')
  expect(first.code).toBe(1)
  expect(first).not.toHaveProperty('repeat')
  const again = { ...first, repeat: true }
  expect(await Promise.all([give('a'), give('a')])).toEqual([again, again])
  expect(await balance()).toBe(7)

  const others = [await give('b'), await give(), await give()]
  expect(new Set([first, ...others].map(({ data }) => data)).size).toBe(4)

  await earn(10)
  // The names of one user say nothing about another's purchases.
  expect(await give('a', world.as(world.person()))).toMatchObject({ code: 2 })
})

it('lets a refused purchase through once there is money', async () => {
  const { earn, give, balance } = await createGiver(1)
  expect(await give('a')).toMatchObject({ code: 2 })
  await earn(2)
  expect(await give('a')).toMatchObject({ code: 1 })
  expect(await balance()).toBe(0)
})

it('forgets the names of purchases after a week', async () => {
  const { world, give } = await createGiver(10)
  await give('a')
  world.wait(7 * 86_400 - 400)
  expect(world.db.select().from(purchases).all()).toHaveLength(1)
  world.wait(400)
  expect(world.db.select().from(purchases).all()).toEqual([])
})

import { expect, it } from 'vitest'
import { seedGifts } from '../seed/gifts'
import { transact } from '../database'
import { createWorld } from '../world'

it('announces a gift once, in the words of the server, to its receiver', async () => {
  const world = createWorld()
  transact(world.db, seedGifts)
  const [mei, lin] = [world.person({ nickname: '小美' }), world.person()]
  await world.as(lin).call('user/savecid', { cid: 'phone of lin' })
  const announce = () =>
    world.as(mei).call('notice/noticepush', {
      code: 'user_get_gift',
      text: '点这里领奖',
      chat_obj_waste_id: lin.waste_id,
    })
  await announce()
  expect(world.pushes('phone of lin')).toEqual([])

  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 10 })
  await world
    .as(mei)
    .call('gift/viewuserbrushgifts', { gift_id: 'rose', number: 3, obj_waste_id: lin.waste_id })
  await announce()
  await announce()
  expect(world.pushes('phone of lin')).toMatchObject([{ title: '收到新礼物', content: '小美送给你玫瑰X3' }])
})

import { expect, it } from 'vitest'
import { RoomTemplate, SONG_SEATS } from '#contract/rooms'
import type { Song } from '#contract/songs'
import { transact } from '../../database'
import { seedSongs } from '../../seed/songs'
import { worldOfRooms } from '../../worldOfRooms'
import { balanceOf } from '../money/ledger'

const room_num = 7

it("charges songs at the server's own price, once, pays the singer and tells the room", async () => {
  const { world, addRoom, enter, give } = await worldOfRooms()
  transact(world.db, seedSongs)
  const [owner, singer] = [world.person(), world.person({ nickname: '糖糖' })]
  addRoom(room_num, owner, RoomTemplate.song)
  const [mei, bo] = [await enter(room_num, world.person({ nickname: '小美' })), await enter(room_num, singer)]
  give(mei.user, 6000)

  const { data } = await mei.call('soundroom/songcategory', { room_num })
  const [first, second] = data!.data[0]!.songs as [Song, Song]
  const order = [{ ...second, skill_price: 0 }, first, second]
  const asked = { room_num, order, purchase_id: 'tap' }
  const unsung = { code: 0, msg: '演唱者不在，暂时不能点歌' }
  expect(await mei.call('soundroom/ordersong', asked)).toMatchObject(unsung)
  await bo.send({ code: 'user_wheat', use_wheat: SONG_SEATS.singer })
  for (const _ of [1, 2]) expect(await mei.call('soundroom/ordersong', asked)).toMatchObject({ code: 1 })
  expect([mei.user, singer, owner].map((user) => balanceOf(world.db, user))).toEqual([2000, 4000, 0])
  await bo.settled()
  expect(bo.heard('choose_song')).toMatchObject([{ text: '小美点歌成功!', data: [second, first] }])
  const today = await mei.call('soundroom/ordersongtoday', { room_id: room_num })
  expect(today.data).toMatchObject([{ number: 2 }])

  const own = await bo.call('soundroom/ordersong', { room_num, order: [first] })
  expect(own).toMatchObject({ code: 0, msg: '不能给自己点歌' })
  expect(balanceOf(world.db, singer)).toBe(4000)

  const more = { room_num, order: data!.data[3]!.songs }
  expect(await mei.call('soundroom/ordersong', more)).toMatchObject({ code: 2 })
  expect(balanceOf(world.db, mei.user)).toBe(2000)

  // The answer to what was paid for may have been lost, and the singer gone since.
  await bo.send({ code: 'user_leave_wheat' })
  expect(await mei.call('soundroom/ordersong', { ...asked, purchase_id: 'next' })).toMatchObject(unsung)
  expect(await mei.call('soundroom/ordersong', asked)).toMatchObject({ code: 1, repeat: true })
})

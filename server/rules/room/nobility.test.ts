import { expect, it } from 'vitest'
import { RoomTemplate, SONG_SEATS } from '#contract/rooms'
import { transact } from '../../database'
import { seedGifts } from '../../seed/gifts'
import { seedSongs } from '../../seed/songs'
import { worldOfRooms } from '../../worldOfRooms'

it('raises whoever spends star coins in rooms, on two ladders', async () => {
  const { world, addRoom, enter, listen, give } = await worldOfRooms()
  transact(world.db, seedGifts)
  transact(world.db, seedSongs)
  const [mei, owner] = [world.person(), world.person()]
  addRoom(1, owner)
  addRoom(2, owner, RoomTemplate.song)
  addRoom(3, owner, RoomTemplate.solo)
  give(mei, 1_000_000)
  const { call } = world.as(mei)
  const standing = async () => {
    const { chatroomnoble, liveroomnoble, chatroom_noble_score } = (await call('user/review', {})).data!
      .userinfo
    return [chatroom_noble_score, chatroomnoble?.title, liveroomnoble?.title]
  }
  /** Lollipops, at two star coins each. */
  const present = (scene_id: number, number: number) =>
    call('gift/roombrushgifts', { gift_id: 'lollipop', number, scene_id })
  expect(await standing()).toEqual([0, '新贵', undefined])

  const phone = await enter(1, mei)
  await listen(1, mei)
  await phone.send({ code: 'user_wheat', use_wheat: 0 })
  await call('voice/startaudio', { scene: 1, room_num: 1, sound_room_wheat: 0 })
  world.wait(10)
  await phone.send({ code: 'user_leave_wheat' })
  expect(await standing()).toEqual([10, '新贵', undefined])

  const singer = await enter(2, owner)
  await singer.send({ code: 'user_wheat', use_wheat: SONG_SEATS.singer })
  const { data } = await call('soundroom/songcategory', { room_num: 2 })
  const { id, skill_price, skill_number } = data!.data[0]!.songs[0]!
  await call('soundroom/ordersong', { room_num: 2, order: [{ id }] })
  const song = skill_price * skill_number
  await present(1, 45)
  expect(await standing()).toEqual([100 + song, '男爵', undefined])

  await present(3, 50)
  expect(await standing()).toEqual([100 + song, '男爵', '青铜守护'])
})

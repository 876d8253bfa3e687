import { beforeEach, expect, it } from 'vitest'
import { RoomGroup } from '#contract/roomRoles'
import { transact } from '../database'
import { games } from '../tables/games'
import { room_categories, room_staff, rooms } from '../tables/rooms'
import type { User } from '../tables/users'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let [owner, guest]: User[] = []

/** 25 rooms about the night and one about games, all of one owner. */
beforeEach(() => {
  world = createWorld()
  ;[owner, guest] = [world.person({ nickname: '小美' }), world.person()]
  transact(world.db, ({ db }) => {
    const night = { title: '深夜聊天', image: '', template_id: 1 }
    const game = { title: '星海对决', group_title: '竞技', cate_logo: '/battle.svg', card_bj: '' }
    const game_id = db.insert(games).values(game).returning().get().id
    db.insert(room_categories)
      .values([night, { ...night, title: game.title, game_id }])
      .run()
    for (let room_num = 1; room_num <= 26; room_num++) {
      const category_id = room_num === 26 ? 2 : 1
      const room = { title: `Room ${room_num}`, pic: '', use_wheat_money: 100, visited_at: room_num }
      db.insert(rooms)
        .values({ ...room, room_num, category_id })
        .run()
      db.insert(room_staff)
        .values({ room_num, user_id: owner!.id, group_id: RoomGroup.owner, unit_price: 1000 })
        .run()
    }
  })
})

async function listed(asked: object) {
  const { data } = await world.as(guest!).call('soundroom/roomlist', { pagesize: 20, ...asked })
  return [data!.total, ...data!.data.map(({ room_num }) => room_num)]
}

it.each([
  ['the liveliest rooms first', { is_card_use: 0, pagesize: 2 }, [25, 25, 24]],
  ['the rest on the last page', { is_card_use: 0, page: 2 }, [25, 5, 4, 3, 2, 1]],
  ['both halls', { pagesize: 1 }, [26, 26]],
  ['one category', { cateid: 2 }, [1, 26]],
  ['a part of the name, in any case', { keywords: 'ROOM 2', pagesize: 3 }, [8, 26, 25, 24]],
  ['a number', { search_roomid: '12' }, [1, 12]],
  ['a number and another name', { search_roomid: '12', keywords: '树洞' }, [0]],
  ['what is no number', { search_roomid: '12a' }, [0]],
])('lists %s', async (_, asked, found) => {
  expect(await listed(asked)).toEqual(found)
})

it('tells everybody their own role, and lists the rooms that they run', async () => {
  const phones = [owner, guest].map((user) => world.as(user!))
  const roles = phones.map((phone) =>
    phone.call('soundroom/getrole', { room_num: 1, waste_id: owner!.waste_id }),
  )
  expect((await Promise.all(roles)).map(({ data }) => data)).toEqual([
    { group_id: RoomGroup.owner, unit_price: 10, use_wheat_money: 0 },
    {},
  ])
  const own = phones.map((phone) => phone.call('zuser/myroom', {}))
  expect((await Promise.all(own)).map(({ data }) => data!.total)).toEqual([26, 0])
})

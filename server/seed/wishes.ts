import { eq } from 'drizzle-orm'
import { RoomGroup } from '#contract/roomRoles'
import { RoomTemplate } from '#contract/rooms'
import { WISH_ROOM } from '#contract/wishes'
import type { Database, Work } from '../database'
import { holderOf, SERVICE } from '../rules/account/accounts'
import { room_categories, room_staff, rooms } from '../tables/rooms'
import { wishes } from '../tables/wishes'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'
import { soundOf } from './sounds'

/** Made so many `hours` ago. A spoken one names its sound. */
const listed = rowsOf('username hours text voice')`
  linxiaoxi | 2   | 今年想去看一次真正的海，不赶时间。       |
  azhou     | 5   | 走完下一段路，膝盖别疼。                 |
  miantuan  | 7   | 桂花米糕卖出一千份！                     |
  chenmo    | 9   |                                          | rain
  tangtang  | 12  | 有人把我的歌听到最后一秒。               |
  laowu     | 15  | 客人常来，茶常新。                       |
  xiayu     | 18  |                                          | seaside
  dalei     | 21  | 周六别下雨，三分能进。                   |
  nannan    | 26  | 写完那本诗集，哪怕只有一个人读。         |
  yifan     | 30  | 第一次远航，顺风顺水。                   |
  guoguo    | 33  | 重庆的微辣，真的微辣一次。               |
  muzi      | 38  | 爸爸的老相机，今年能再响一次快门。       |
  aqi       | 41  | 每天六点零一分，准时自由。               |
  shanfeng  | 45  |                                          | campfire
  yuanyuan  | 50  | 橘子长命百岁，少开一点抽屉。             |
  kaikai    | 56  | 新的一年，少写一个错误就好。             |
  muqing    | 61  | 带一百个人看见海底。                     |
  dapeng    | 66  | 腹肌先来一块，其他的慢慢来。             |
  zhizhi    | 72  | 想和喜欢的人一起过早。                   |
  haoran    | 80  | 今晚睡个好觉，明晚也是。                 |
  anan      | 88  | 学会画手。                               |
  beichen   | 96  | 路修通那天，下一场流星雨。               |
  xiaoman   | 110 | 外婆身体健康，豆角丰收。                 |
  jiangnan  | 120 | 太太用我做的包，用到老。                 |
  linxiaoxi | 150 |                                          | morning
  nannan    | 170 | 愿你读到这里的时候，心情刚刚好。         |
  tangtang  | 190 |                                          | stroll
  laowu     | 210 | 都平安。                                 |
  beichen   | 240 | 让看不见星星的城市，停电十分钟。         |
  azhou     | 260 | 明信片都寄到，收的人都还住在那里。       |
`

function openWishRoom(db: Database) {
  if (db.select().from(rooms).where(eq(rooms.room_num, WISH_ROOM)).get()) return
  const category = {
    title: '许愿墙',
    image: 'oss/pictures/northern-lights.jpg',
    template_id: RoomTemplate.wish,
  }
  const { id: category_id } = db.insert(room_categories).values(category).returning().get()
  const pic = 'pictures/northern-lights.jpg'
  db.insert(rooms)
    .values({ room_num: WISH_ROOM, category_id, title: '许愿墙', pic, wheat_num: 0, use_wheat_money: 0 })
    .run()
  db.insert(room_staff)
    .values({ room_num: WISH_ROOM, user_id: holderOf(db, SERVICE)!.id, group_id: RoomGroup.owner })
    .run()
}

export function seedWishes({ db, now }: Work) {
  openWishRoom(db)
  const people = peopleByName(db)
  for (const { username, hours, text, voice } of listed.toReversed()) {
    const user = people.get(username)
    const clip = voice ? soundOf(voice) : null
    if (user)
      db.insert(wishes)
        .values({ user_id: user.id, text, clip, createtime: now - Number(hours) * 3600 })
        .run()
  }
}

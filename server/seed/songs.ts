import { eq } from 'drizzle-orm'
import { SONG_SEATS } from '#contract/rooms'
import type { Work } from '../database'
import { roomOwner } from '../rules/room/rooms'
import { leaveSeats, takeSeat } from '../rules/room/seats'
import { orderSongs } from '../rules/room/songs'
import { songs } from '../tables/songs'
import { rowsOf } from '../textTable'
import { recharge } from './money'
import type { Happening } from './past'
import { peopleByName } from './people'

/** What can be ordered in song rooms, with the star coins for it. Songs and singers are made up. */
const listed = rowsOf('category title nickname price')`
  热门 | 小城夏天的风       | 糖糖爱唱歌 | 20
  热门 | 慢慢走到你身边     | 江边乐队   | 20
  热门 | 晚风替我说         | 林小溪     | 15
  热门 | 橘子味的黄昏       | 圆圆和橘子 | 15
  热门 | 星星掉进汽水里     | 夏天下雨了 | 20
  热门 | 明天见，今天的我   | 阿七不加班 | 10
  民谣 | 成都的雨没有伞     | 阿舟在路上 | 15
  民谣 | 火车开往北方       | 沉默的鼓手 | 20
  民谣 | 山里的邮局         | 山风       | 15
  民谣 | 一碗面的时间       | 吱吱       | 10
  民谣 | 外婆的竹椅         | 小满未满   | 15
  民谣 | 写给海边的信       | 沐晴       | 15
  民谣 | 写给十八岁的自己和你 | 沉默的鼓手 | 20
  粤语 | 天星码头           | 维港旧人   | 20
  粤语 | 落雨大             | 夏天下雨了 | 15
  粤语 | 最后一班电车       | 维港旧人   | 20
  粤语 | 讲唔出口           | 阿Ken      | 20
  摇滚 | 凌晨三点的排练室   | 沉默的鼓手 | 30
  摇滚 | 向风里喊           | 江边乐队   | 30
  摇滚 | 别叫醒我           | 浩然有点困 | 20
  摇滚 | 一万光年以外       | 北辰       | 30
  生日 | 今天你是主角       | 糖糖爱唱歌 | 10
  生日 | 再长大一点点       | 棉花团子   | 10
`

export function seedSongs({ db }: Work) {
  db.insert(songs)
    .values(
      listed.map(({ category, title, nickname, price }) => ({
        category,
        title,
        nickname,
        skill_price: Number(price) * 100,
      })),
    )
    .run()
}

/** Ordered so many `minutes` ago. */
const ordered = rowsOf('minutes room who titles')`
  5900 | 20003 | azhou    | 成都的雨没有伞 一碗面的时间
  4400 | 20001 | laowu    | 外婆的竹椅
  3050 | 20002 | yuanyuan | 别叫醒我
  2980 | 20001 | miantuan | 橘子味的黄昏 星星掉进汽水里
  1500 | 20004 | xiaoman  | 天星码头
  95   | 20001 | anan     | 小城夏天的风
  70   | 20003 | shanfeng | 山里的邮局
  52   | 20001 | guoguo   | 今天你是主角 再长大一点点
  31   | 20001 | xiayu    | 晚风替我说
  12   | 20001 | yifan    | 火车开往北方
`

/** What listeners have wished to hear of the rooms' owners. */
export const songWishes = (): Happening[] =>
  ordered.map(({ minutes, room, who, titles }) => ({
    minutes: Number(minutes),
    happen(work) {
      const listener = peopleByName(work.db).get(who)!
      const wished = titles
        .split(' ')
        .map((title) => work.db.select().from(songs).where(eq(songs.title, title)).get()!)
      recharge(
        work,
        listener,
        wished.reduce((sum, { skill_price }) => sum + skill_price, 0),
      )
      const ids = wished.map(({ id }) => id)
      const [room_num, singer] = [Number(room), roomOwner(work.db, Number(room))]
      takeSeat(work, singer, room_num, SONG_SEATS.singer)
      orderSongs(work, listener, room_num, ids)
      leaveSeats(work, singer, room_num)
    },
  }))

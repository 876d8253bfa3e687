import { sql } from 'drizzle-orm'
import type { Work } from '../database'
import { moods } from '../tables/moods'
import { users } from '../tables/users'

/** They also tell what a group or a message on the map is about. */
const titles =
  '交友 闲聊 同城 唱歌 开黑 运动 旅行 美食 追剧 读书 摄影 学习 求助 树洞 吐槽 宠物 二次元 找搭子 娱乐 好玩的'

export function seedMoods({ db }: Work) {
  db.insert(moods)
    .values(titles.split(' ').map((title) => ({ title, lasting: 1 })))
    .run()
  // Those that users have carried since before there was this list.
  db.run(sql`
    insert into ${moods} (title, use_number)
    select use_label ->> 'title' as tag, count(*) from ${users} where use_label != '' group by tag having tag != ''
    on conflict (title) do update set use_number = excluded.use_number`)
}

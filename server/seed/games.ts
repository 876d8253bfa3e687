import type { Work } from '../database'
import { game_cards, games } from '../tables/games'
import { users } from '../tables/users'
import { rowsOf } from './table'

/** Its name among the pictures, its title, and the group that it is listed in. */
export const sampleGames = rowsOf(`
  battle | 星海对决   | 竞技
  island | 荒岛求生   | 竞技
  hoops  | 街头扣篮   | 竞技
  racing | 极速弯道   | 休闲
  pets   | 萌宠小镇   | 休闲
  wolves | 月夜狼人   | 桌游
  chess  | 自走棋盘   | 桌游
`)

/** Player, game, name there, platform, server, area, rank, and 1 for a mentor. */
const cards = rowsOf(`
  linxiaoxi | pets   | 溪边的小屋   | 苹果 | 樱花镇   |          | 12级小镇 | 0
  linxiaoxi | wolves | 天黑请睡觉   | 安卓 |          |          | 白银     | 0
  azhou     | island | 伏地魔本魔   | 安卓 | 国服     | 微信大区 | 钻石Ⅱ    | 0
  dalei     | hoops  | 空心入网     | 安卓 | 青岛     | 手Q大区  | 全明星   | 1
  dalei     | battle | 大雷来支援   | 安卓 | 一区     | 微信大区 | 星耀Ⅲ    | 0
  kaikai    | battle | 辅助不背锅   | 苹果 | 一区     | 手Q大区  | 王牌     | 1
  kaikai    | chess  | 凯凯的棋盘   | 苹果 | 国服     |          | 大师     | 0
  kaikai    | island | 落地成盒     | 苹果 | 国服     | 手Q大区  | 铂金Ⅰ    | 0
  haoran    | battle | 困了也能赢   | 安卓 | 三区     | 微信大区 | 钻石Ⅳ    | 0
  guoguo    | racing | 漂移不加辣   | 安卓 | 重庆     |          | 黄金     | 0
  zhizhi    | pets   | 吱吱的仓鼠   | 安卓 | 向日葵镇 |          | 8级小镇  | 0
  anan      | wolves | 画皮         | 苹果 |          |          | 黄金     | 0
`)

export function seedGames({ db }: Work) {
  const players = new Map(
    db
      .select()
      .from(users)
      .all()
      .map(({ username, id }) => [username, id]),
  )
  const names = sampleGames.map(([name]) => name)
  for (const [name, title, group_title] of sampleGames as string[][])
    db.insert(games)
      .values({
        title: title!,
        group_title: group_title!,
        cate_logo: `/assets/games/${name}.svg`,
        card_bj: `/assets/games/${name}-card.svg`,
      })
      .run()

  for (const [player, game, game_nickname, platform, server, area, level, mentor] of cards as string[][])
    db.insert(game_cards)
      .values({
        user_id: players.get(player!)!,
        category_id: names.indexOf(game) + 1,
        game_nickname: game_nickname!,
        game_platform_name: platform,
        game_server_name: server,
        game_area_name: area,
        game_level_name: level,
        is_mentor: Number(mentor),
      })
      .run()
}

import type { Work } from '../database'
import { game_cards, games } from '../tables/games'
import { peopleByName } from './people'
import { rowsOf } from './table'

/** `picture` is the name among the pictures; `group` is where the game is listed. */
export const sampleGames = rowsOf('picture title group')`
  battle | 星海对决   | 竞技
  island | 荒岛求生   | 竞技
  hoops  | 街头扣篮   | 竞技
  racing | 极速弯道   | 休闲
  pets   | 萌宠小镇   | 休闲
  wolves | 月夜狼人   | 桌游
  chess  | 自走棋盘   | 桌游
`

const cards = rowsOf('player game nickname platform server area level is_mentor')`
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
`

export function seedGames({ db }: Work) {
  const players = peopleByName(db)
  for (const { picture, title, group } of sampleGames)
    db.insert(games)
      .values({
        title,
        group_title: group,
        cate_logo: `/assets/games/${picture}.svg`,
        card_bj: `/assets/games/${picture}-card.svg`,
      })
      .run()

  for (const card of cards)
    db.insert(game_cards)
      .values({
        user_id: players.get(card.player)!.id,
        category_id: sampleGames.findIndex(({ picture }) => picture === card.game) + 1,
        game_nickname: card.nickname,
        game_platform_name: card.platform,
        game_server_name: card.server,
        game_area_name: card.area,
        game_level_name: card.level,
        is_mentor: Number(card.is_mentor),
      })
      .run()
}

/*
 * Fills three tables that build on one another: the games, the values players can choose from, and
 * the players' own cards. The functions must run in that order, since the values update rows of
 * the games and the cards look up the ids of the values. Games are referred to by their place in
 * `sampleGames`, which works only if the games table numbers its rows from 1 in the order of
 * insertion.
 */
import { eq } from 'drizzle-orm'
import { cardColumns } from '#contract/gameCards'
import type { Work } from '../database'
import { game_cards, game_values, games } from '../tables/games'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'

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

/** What the cards of each game tell, and what players can choose. The form shows four columns. */
const choices = rowsOf('game column titles')`
  battle | game_platform | 安卓 苹果
  battle | game_area     | 微信大区 手Q大区
  battle | game_server   | 一区 二区 三区 四区
  battle | game_level    | 青铜 白银 黄金 铂金 钻石Ⅳ 星耀Ⅲ 王牌
  island | game_platform | 安卓 苹果
  island | game_server   | 国服 亚服
  island | game_area     | 微信大区 手Q大区
  island | game_level    | 黄金 铂金Ⅰ 钻石Ⅱ 皇冠
  hoops  | game_platform | 安卓 苹果
  hoops  | game_server   | 青岛 北京 广州
  hoops  | game_area     | 微信大区 手Q大区
  hoops  | game_level    | 新秀 主力 全明星
  racing | game_platform | 安卓 苹果
  racing | game_server   | 重庆 上海 成都
  racing | game_level    | 白银 黄金 车神
  pets   | game_platform | 安卓 苹果
  pets   | game_server   | 樱花镇 向日葵镇 薄荷镇
  pets   | game_level    | 4级小镇 8级小镇 12级小镇
  wolves | game_platform | 安卓 苹果
  wolves | game_level    | 青铜 白银 黄金
  wolves | game_require  | 新手友好 会盘逻辑
  chess  | game_platform | 安卓 苹果
  chess  | game_server   | 国服 美服
  chess  | game_level    | 棋手 高手 大师
`

/**
 * A blank cell belongs to a column that the game does not ask for in `choices`. The other titles
 * must be spelled as they are there, or the card gets no id for them.
 */
const cards = rowsOf('player game nickname platform server area level')`
  linxiaoxi | pets   | 溪边的小屋   | 苹果 | 樱花镇   |          | 12级小镇
  linxiaoxi | wolves | 天黑请睡觉   | 安卓 |          |          | 白银
  azhou     | island | 草丛里有人   | 安卓 | 国服     | 微信大区 | 钻石Ⅱ
  dalei     | hoops  | 空心入网     | 安卓 | 青岛     | 手Q大区  | 全明星
  dalei     | battle | 大雷来支援   | 安卓 | 一区     | 微信大区 | 星耀Ⅲ
  kaikai    | battle | 辅助不背锅   | 苹果 | 一区     | 手Q大区  | 王牌
  kaikai    | chess  | 凯凯的棋盘   | 苹果 | 国服     |          | 大师
  kaikai    | island | 落地成盒     | 苹果 | 国服     | 手Q大区  | 铂金Ⅰ
  haoran    | battle | 困了也能赢   | 安卓 | 三区     | 微信大区 | 钻石Ⅳ
  guoguo    | racing | 漂移不加辣   | 安卓 | 重庆     |          | 黄金
  zhizhi    | pets   | 吱吱的仓鼠   | 安卓 | 向日葵镇 |          | 8级小镇
  anan      | wolves | 画皮         | 苹果 |          |          | 黄金
  yifan     | racing | 一路顺风     | 苹果 | 上海     |          | 车神
  yuanyuan  | pets   | 橘子大王     | 安卓 | 薄荷镇   |          | 12级小镇
  beichen   | island | 夜里看得见   | 安卓 | 国服     | 微信大区 | 皇冠
  muqing    | island | 水下四分钟   | 苹果 | 亚服     | 手Q大区  | 钻石Ⅱ
  muzi      | chess  | 慢一步       | 安卓 | 国服     |          | 大师
  dapeng    | hoops  | 跑不动了     | 安卓 | 北京     | 微信大区 | 主力
  xiayu     | battle | 雨停了再打   | 苹果 | 二区     | 微信大区 | 王牌
  nannan    | wolves | 今夜无诗     | 安卓 |          |          | 黄金
`

/**
 * No id is given, so the order of the rows decides it. Reordering `sampleGames` is harmless only
 * on an empty table.
 */
export function seedGames({ db }: Work) {
  for (const { picture, title, group } of sampleGames)
    db.insert(games)
      .values({
        title,
        group_title: group,
        cate_logo: `/assets/games/${picture}.svg`,
        card_bj: `/assets/games/${picture}-card.svg`,
      })
      .run()
}

/**
 * `battle` is 1 and `racing`, the fourth, is 4. An unknown name gives -1 + 1 = 0, which belongs to
 * no sample game.
 */
const idOf = (game: string) => sampleGames.findIndex(({ picture }) => picture === game) + 1

export function seedGameValues({ db }: Work) {
  for (const { picture } of sampleGames) {
    const game_id = idOf(picture)
    // The rows of `choices` for this game, one for each column.
    const asked = choices.filter(({ game }) => game === picture)
    // Filtering `cardColumns` keeps its order, whatever the order in `choices`, and drops columns
    // it does not know.
    const use_column = cardColumns.filter((column) => asked.some((choice) => choice.column === column))
    db.update(games).set({ use_column }).where(eq(games.id, game_id)).run()
    // One row for each title: `wolves` has 2 platforms, 3 levels and 2 requirements, so 7 rows.
    // Only the first line for a game and column is read, so all titles belong on that one line.
    for (const column of use_column)
      for (const title of asked.find((choice) => choice.column === column)!.titles.split(' '))
        db.insert(game_values).values({ game_id, column, title }).run()
  }
}

export function seedGameCards({ db }: Work) {
  const players = peopleByName(db)
  // Read once before the loop, so the values must all be in the table by now.
  const known = db.select().from(game_values).all()

  // `chosen` keeps the remaining cells: platform, server, area and level.
  for (const { player, game, nickname, ...chosen } of cards) {
    // Title alone is not enough, as 黄金 is a level in several games; game and column must match
    // too. A blank cell matches nothing and gives undefined.
    const valueOf = (column: string, title: string) =>
      known.find((value) => value.game_id === idOf(game) && value.column === column && value.title === title)
        ?.id
    // Stores both the id of each value and its title.
    db.insert(game_cards)
      .values({
        user_id: players.get(player)!.id,
        category_id: idOf(game),
        game_nickname: nickname,
        game_platform: valueOf('game_platform', chosen.platform),
        game_platform_name: chosen.platform,
        game_server: valueOf('game_server', chosen.server),
        game_server_name: chosen.server,
        game_area: valueOf('game_area', chosen.area),
        game_area_name: chosen.area,
        game_level: valueOf('game_level', chosen.level),
        game_level_name: chosen.level,
      })
      .run()
  }
}

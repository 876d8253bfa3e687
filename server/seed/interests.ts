/*
 * Fills the interest groups and the interests with ids set by hand, so that they follow from the
 * order of the lists alone.
 */
import type { Work } from '../database'
import { interest_groups, interests } from '../tables/interests'
import { rowsOf } from '../textTable'

/** The first groups get their icons from the app. */
const groups = rowsOf('title interests remark icon')`
  生活 | 手工 园艺 早起 熬夜 宅家 逛街 穿搭 收纳 美妆 数码 汽车 做公益
  娱乐 | 音乐 电影 追剧 动漫 唱歌 跳舞 综艺 剧本杀 密室逃脱 桌游 演唱会 话剧 脱口秀
  美食 | 美食 喝茶 咖啡 火锅 烧烤 甜品 烘焙 做饭 探店 小酌
  游戏 | 游戏 手机游戏 电脑游戏 主机游戏 电竞 棋牌 解谜 怀旧游戏
  运动 | 篮球 帆船 骑行 潜水 健身 跑步 羽毛球 足球 乒乓球 网球 台球 游泳 瑜伽 滑雪 滑板 攀岩
  宠物 | 猫咪 狗狗 兔子 仓鼠 鹦鹉 养鱼 爬宠 | 云养也算
  文艺 | 摄影 读书 写作 画画 书法 诗歌 历史 科幻 乐器 学外语 逛展
  户外 | 旅行 露营 钓鱼 观星 徒步 爬山 自驾 看海 放风筝 | | ☀️
`

/** Users have had these from before there were groups, under the numbers of their places. */
const first =
  '旅行 摄影 读书 露营 美食 手工 猫咪 音乐 电影 追剧 喝茶 钓鱼 篮球 游戏 写作 帆船 骑行 狗狗 动漫 潜水 健身 画画 观星 园艺'

/**
 * The old titles go first and may occur again in the groups.
 */
const titles = [first, ...groups.map(({ interests }) => interests)].flatMap((titles) => titles.split(' '))

export function seedInterests({ db }: Work) {
  for (const [place, { title, remark, icon }] of groups.entries())
    db.insert(interest_groups)
      .values({ id: place + 1, title, remark, icon })
      .run()
  // A set keeps the first occurrence, so the 24 titles of `first` hold ids 1 to 24 and new ones
  // follow. Adding to `first` would shift all later ids.
  for (const [place, title] of [...new Set(titles)].entries()) {
    // 摄影 has id 2 but belongs to the seventh group. A title in no group would get 0.
    const group_id = groups.findIndex((group) => group.interests.split(' ').includes(title)) + 1
    db.insert(interests)
      .values({ id: place + 1, group_id, title })
      .run()
  }
}

/*
 * Gives some of the sample people a matchmaking profile. A text table holds what is particular to
 * the profile, while portrait and place come from the account of the same user name, so the
 * accounts must be there first. Each row is turned into numbers and JSON and goes through
 * `saveMatchmaking`, the rule function, instead of a direct insert.
 */
import { educationArray, marriageArray } from '#contract/matchmakingProfile'
import type { Work } from '../database'
import { saveMatchmaking } from '../rules/matchmaking/matchmaking'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'
import { soundOf } from './sounds'

/** The income is a place in the list of incomes. */
const profiles = rowsOf('username name duties marriage height education income voice bio describe')`
  linxiaoxi | 小溪   | 插画师     | 未婚 | 165 | 本科 | 3 | morning  | 想找个一起看海的人。       | 周末不是在拍照，就是在去拍照的路上。喜欢安静，也喜欢热闹之后的安静。
  azhou     | 阿舟   | 户外领队   | 未婚 | 181 | 本科 | 4 | campfire | 你负责选路，我负责背包。   | 走过川西的每一条线。会做饭，会搭帐篷，还不太会聊天，正在学。
  nannan    | 喃喃   | 图书编辑   | 未婚 | 162 | 硕士 | 3 | morning  | 愿意听你读完一整首诗。     | 家里书比衣服多。希望你也有一件做起来会忘记时间的事。
  laowu     | 老吴   | 茶馆老板   | 离异 | 174 | 大专 | 5 | rain     | 人到中年，茶要慢慢喝。     | 开茶馆八年，脾气随和。有过一段婚姻，更知道好好说话有多重要。
  yifan     | 一帆   | 船舶工程师 | 未婚 | 178 | 硕士 | 5 | seaside  | 风向对了，就出发。         | 平时画图，周末出海。晕船没关系，岸上也有好吃的。
  muqing    | 沐晴   | 潜水教练   | 未婚 | 168 | 本科 | 4 | seaside  | 水下四十米，见过真的安静。 | 常年在三亚，皮肤晒不白，心态很好。想认识真诚、爱动的你。
  beichen   | 北辰   | 公路工程师 | 未婚 | 176 | 本科 | 3 | campfire | 银河很近，想指给你看。     | 工地在高原，信号不太好，但回消息很认真。
  yuanyuan  | 圆圆   | 宠物医生   | 未婚 | 160 | 硕士 | 3 | stroll   | 先过橘子这一关。           | 有一只叫橘子的猫。喜欢手工和追剧，希望你对小动物有耐心。
  muzi      | 木子   | 相机维修师 | 未婚 | 172 | 大专 | 4 | stroll   | 慢慢来，比较快。           | 修了十二年相机，手稳话少。想找个愿意一起走老街的人。
  xiaoman   | 小满   | 园艺师     | 未婚 | 163 | 本科 | 2 | morning  | 花会开的，不着急。         | 阳台上有三十二盆植物。不求大富大贵，但求饭点有人一起吃饭。
`

export function seedMatchmaking({ db }: Work) {
  const people = peopleByName(db)
  for (const profile of profiles) {
    // The `!` only quiets the type checker. If a user name in the table has no account, `user` is
    // undefined and reading `user.avatar` throws, which ends the loop at that row.
    const user = people.get(profile.username)!
    // Marriage and education are stored as places in the contract's arrays, so a word has to be
    // spelt exactly as it is there: `indexOf` answers -1 for any other, without an error. Height
    // and income are plain numbers in text, so for laowu '174' becomes 174 and '5' becomes 5.
    saveMatchmaking(db, user, {
      delisting_portrait: user.avatar,
      delisting_name: profile.name,
      delisting_duties: profile.duties,
      delisting_bio: profile.bio,
      delisting_describe: profile.describe,
      delisting_marriage: marriageArray.indexOf(profile.marriage),
      delisting_height: Number(profile.height),
      delisting_education: educationArray.indexOf(profile.education),
      delisting_income: Number(profile.income),
      delisting_sound: JSON.stringify(soundOf(profile.voice)),
      delisting_area_code: user.area_code,
      delisting_address: user.address,
      delisting_province_name: user.province_name,
      delisting_city_name: user.city_name,
      delisting_area_name: user.area_name,
    })
  }
}

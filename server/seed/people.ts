/*
 * Creates the sample accounts and offers the lookup by user name that the other seeds start from.
 * Every row of the table is joined with its district and its interests and handed to `createUser`;
 * a last update then links those whom one user has brought. Interests must be seeded before, and
 * seeds that need a person after. One password hash, made when the module loads, serves all
 * accounts.
 */
import { areaList } from '@vant/area-data'
import { inArray } from 'drizzle-orm'
import { regionOf } from '#contract/regions'
import type { Database, Work } from '../database'
import { createUser } from '../rules/account/accounts'
import { hashPassword } from '../rules/account/passwords'
import { interests } from '../tables/interests'
import { users } from '../tables/users'
import { rowsOf } from '../textTable'
import { soundOf } from './sounds'

/** The hash of the password that all sample accounts have. Their user names are in the first column. */
export const password_hash = await hashPassword('wenlo2026')

/** The tag comes with its colour. */
const people = rowsOf(
  'username nickname gender picture place birthday university bio tag interests points voice',
)`
  linxiaoxi | 林小溪     | 女 | 1  | 浙江省杭州市西湖区         | 1999-03-26 | 浙江大学     | 溪水往前走，我也是。           | 想去看海 2fa8a0   | 旅行 摄影 读书 | 1820 | morning
  azhou     | 阿舟在路上 | 男 | 4  | 四川省成都市武侯区         | 1996-08-09 | 四川大学     | 下一站还没想好，先出发。       | 周末徒步 4f8dff   | 旅行 露营 摄影 | 5300 | campfire
  miantuan  | 棉花团子   | 女 | 11 | 江苏省苏州市姑苏区         | 2001-06-15 | 苏州大学     | 甜食治百病，除了牙疼。         | 求推荐甜品 ff8fa3 | 美食 手工 猫咪 | 640  |
  chenmo    | 沉默的鼓手 | 男 | 8  | 北京市东城区               | 1993-11-30 | 北京大学     | 话都在鼓点里。                 | 乐队缺贝斯 6b4fd8 | 音乐 电影      | 2100 | rain
  tangtang  | 糖糖爱唱歌 | 女 | 7  | 湖南省长沙市岳麓区         | 2000-12-24 | 湖南大学     | 跑调也是一种风格。             | 求合唱 f2a03c     | 音乐 美食 追剧 | 8800 | stroll
  laowu     | 老吴的茶馆 | 男 | 34 | 福建省福州市鼓楼区         | 1986-01-18 | 福州大学     | 来都来了，喝杯茶再走。         | 聊聊人生 3fa06f   | 喝茶 读书 钓鱼 | 3100 | rain
  xiayu     | 夏天下雨了 | 女 | 31 | 广东省广州市越秀区         | 2002-07-07 | 中山大学     | 雨停之前，先听完这首歌。       | 今天有点丧 7c8ba1 | 音乐 读书 猫咪 | 420  | seaside
  dalei     | 大雷打篮球 | 男 | 18 | 山东省青岛市崂山区         | 1998-04-12 | 中国海洋大学 | 三分不准，但是敢投。           | 周六约球 e5533d   | 篮球 游戏 美食 | 960  |
  nannan    | 喃喃读诗   | 女 | 29 | 陕西省西安市雁塔区         | 1997-10-05 | 西北大学     | 把日子过成一行一行的。         | 睡前读一首 b06bd8 | 读书 写作 电影 | 2600 | morning
  yifan     | 一帆风顺   | 男 | 26 | 福建省厦门市思明区         | 1994-05-28 | 厦门大学     | 有风的日子，我一般不在岸上。   | 帆船新手 2979ff   | 帆船 旅行 摄影 | 1500 | seaside
  guoguo    | 果果不吃辣 | 女 | 19 | 重庆市渝中区               | 2003-02-09 | 重庆大学     | 在重庆点微辣，是我最后的倔强。 | 火锅搭子 f5483b   | 美食 追剧 游戏 | 310  | stroll
  muzi      | 木子修相机 | 男 | 36 | 上海市徐汇区               | 1990-09-17 | 同济大学     | 快门声是我听过最好的白噪音。   | 胶片还没洗 8a6d3b | 摄影 手工 电影 | 4200 |
  aqi       | 阿七不加班 | 女 | 3  | 浙江省杭州市滨江区         | 1998-11-11 |              | 六点一到，人就不见。           | 下班去骑车 21b66f | 骑行 美食 旅行 | 730  | stroll
  shanfeng  | 山风       | 男 | 2  | 云南省大理白族自治州大理市 | 1989-07-30 |              | 民宿有空房，院子有狗。         | 来大理发呆 5fa8d3 | 旅行 喝茶 狗狗 | 1700 | campfire
  yuanyuan  | 圆圆和橘子 | 女 | 5  | 四川省成都市锦江区         | 1999-09-02 | 四川大学     | 橘子是猫，我也很圆。           | 云吸猫 ff9f43     | 猫咪 追剧 手工 | 2300 |
  kaikai    | 凯凯写代码 | 男 | 6  | 广东省深圳市南山区         | 1997-01-24 | 深圳大学     | 程序能跑就先别动它。           | 求开黑 5b5fef     | 游戏 动漫 骑行 | 190  |
  muqing    | 沐晴       | 女 | 13 | 海南省三亚市吉阳区         | 1995-06-21 |              | 教人潜水，也教人不怕。         | 海里见 12a5c4     | 潜水 旅行 摄影 | 6100 | seaside
  dapeng    | 大鹏展翅中 | 男 | 10 | 辽宁省大连市沙河口区       | 1996-12-03 | 大连理工大学 | 减肥第三天，还剩一个愿望。     | 健身打卡 e67e22   | 健身 美食 篮球 | 540  |
  zhizhi    | 吱吱       | 女 | 15 | 湖北省武汉市江汉区         | 2001-04-25 | 武汉大学     | 早起是为了热干面。             | 过早了没 c9952b   | 美食 音乐 动漫 | 820  | morning
  haoran    | 浩然有点困 | 男 | 12 | 江苏省南京市玄武区         | 2000-08-19 | 南京大学     | 明天一定早睡，这次是真的。     | 失眠互助 34495e   | 电影 游戏 音乐 | 260  |
  anan      | 安安画画   | 女 | 17 | 上海市静安区               | 1999-02-14 |              | 画不好手，所以人物都揣着兜。   | 接头像稿 e84393   | 画画 动漫 猫咪 | 3600 |
  beichen   | 北辰       | 男 | 14 | 青海省西宁市城西区         | 1994-10-27 |              | 白天修路，晚上看星星。         | 今晚银河 2c3e80   | 观星 摄影 露营 | 1300 | campfire
  xiaoman   | 小满未满   | 女 | 21 | 安徽省合肥市蜀山区         | 1998-05-20 | 安徽大学     | 花未全开，月未全圆，刚刚好。   | 阳台种菜 6ab04c   | 园艺 喝茶 读书 | 480  |
  jiangnan  | 江南皮革匠 | 男 | 16 | 浙江省温州市鹿城区         | 1992-03-08 |              | 做包的，真的会做包。           | 手工课招人 9c6644 | 手工 喝茶 钓鱼 | 1100 |
`

/** All districts by their full names. */
export const regions = new Map(
  Object.keys(areaList.county_list).map((code) => [regionOf(code)!.address, regionOf(code)!]),
)

/** Whom 林小溪 has brought here. */
const brought = 'miantuan tangtang xiayu nannan guoguo aqi yuanyuan muqing zhizhi anan xiaoman haoran'

/**
 * The place in this list is what gets stored: '女' is 1 and '男' is 2. The order must therefore
 * stay, and a word that isn't here would be stored as -1.
 */
const genders = ['保密', '女', '男']

export function seedPeople(work: Work) {
  // Read once for all people. It has to be filled already, because interests are matched by title
  // below.
  const known = work.db.select({ id: interests.id, title: interests.title }).from(interests).all()

  // The position `i` also makes the numbers of the account: the first person gets waste_id 100001
  // and mobile 13700000001, the next one 100002 and 13700000002. Add new people at the end, since
  // a row in between shifts the numbers of everyone after it.
  for (const [i, person] of people.entries()) {
    const { username, nickname, bio, birthday, voice } = person
    // The place must equal a district's full address to the letter. A miss raises no error:
    // spreading undefined adds no fields, and the user would be created without a region.
    const region = regions.get(person.place)!
    // The space parts words from colour, so the words can't contain one: '想去看海 2fa8a0' gives the
    // title '想去看海' and the colour '2fa8a0', kept without a leading '#'.
    const [title, label_bg] = person.tag.split(' ')
    // An interest that isn't in the table comes out as undefined, which `JSON.stringify` writes as
    // null inside the array.
    const chosen = person.interests.split(' ').map((title) => known.find((one) => one.title === title))
    // Two more values follow from the points. With 5300 the task ratio is 1.2 and the noble score
    // 3800; with 640 they are 1 and 0. The ratio rises only above 3000, so exactly 3000 still
    // gives 1.
    const points = Number(person.points)
    createUser(work, {
      username,
      nickname,
      bio,
      birthday,
      password_hash,
      ...region,
      university_name: person.university,
      waste_id: 100_001 + i,
      mobile: String(13_700_000_001 + i),
      gender: genders.indexOf(person.gender),
      avatar: `avatar/${person.picture}.jpg`,
      use_label: JSON.stringify({ title, label_bg }),
      interest_arr: JSON.stringify(chosen),
      common_score: points,
      // Whoever is here often earns more by tasks.
      task_ratio: points > 3000 ? 1.2 : 1,
      chatroom_noble_score: Math.max(0, points - 1500),
      sound_video: voice && JSON.stringify(soundOf(voice)),
    })
  }

  // Done after the loop, since the referrer's id is known only once the account exists. A single
  // update then covers everyone named in `brought`; names without an account are passed over.
  const { id: referrer_id } = peopleByName(work.db).get('linxiaoxi')!
  work.db
    .update(users)
    .set({ referrer_id })
    .where(inArray(users.username, brought.split(' ')))
    .run()
}

/** The sample people by user name. */
export function peopleByName(db: Database) {
  // Reads the whole table on each call and so includes every user, not just those from the list
  // above. The map is a snapshot: later changes to a user don't show in it, and whoever needs them
  // has to read the row again. A name that isn't there gives undefined.
  const people = db.select().from(users).all()
  return new Map(people.map((user) => [user.username, user]))
}

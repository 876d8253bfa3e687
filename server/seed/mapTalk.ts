/*
 * Places the sample users on the map and publishes their messages there. Positions are parsed once
 * into `at`, which serves both loops: the first saves where each user is, the second derives the
 * place of the message from it. Users and moods must be seeded before, since names and labels are
 * looked up in them.
 */
import { mapCategories, type MapPicture } from '#contract/mapTalk'
import type { Work } from '../database'
import { cellOf, placeShown, savePosition } from '../rules/people/positions'
import { map_messages } from '../tables/mapTalk'
import { moods } from '../tables/moods'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'

/** Where people are today: many of them in Hangzhou, some in Chengdu and Shanghai, and some at home. */
const places = rowsOf('username longitude latitude')`
  linxiaoxi | 120.1489 | 30.2525
  aqi       | 120.2103 | 30.2084
  nannan    | 120.1612 | 30.2790
  muzi      | 120.1329 | 30.2431
  miantuan  | 120.1701 | 30.2466
  xiaoman   | 120.1204 | 30.2712
  jiangnan  | 120.1868 | 30.2621
  haoran    | 120.1550 | 30.2303
  dapeng    | 120.1405 | 30.2897
  kaikai    | 120.1985 | 30.2411
  azhou     | 104.0557 | 30.6420
  yuanyuan  | 104.0817 | 30.6571
  guoguo    | 104.0665 | 30.6302
  shanfeng  | 104.0421 | 30.6664
  beichen   | 104.0956 | 30.6409
  anan      | 121.4585 | 31.2252
  tangtang  | 121.4737 | 31.2304
  zhizhi    | 121.4411 | 31.2017
  yifan     | 121.4903 | 31.2411
  chenmo    | 116.4103 | 39.9289
  dalei     | 116.3972 | 39.9087
  laowu     | 119.2965 | 26.0745
  xiayu     | 113.2644 | 23.1291
  muqing    | 109.5119 | 18.2528
`

/** Published so many `hours` ago: the latest show on the map at once. */
const messages = rowsOf('username hours category title labels picture describe')`
  linxiaoxi | .1 | 活动   | 西湖边看日落       | 找搭子 摄影 | sunset-together | 六点在断桥集合，带一件外套，风有点大。
  aqi       | .3 | 运动   | 下班骑行二十公里   | 运动 同城   | city-evening    | 沿江绿道，均速二十，新手也能跟上。
  nannan    | 5  | 学习   | 旧书换旧书         | 读书        |                 | 我带三本诗集，你带什么都行。
  muzi      | 9  | 二手   | 胶片机免费检查     | 摄影 好玩的 |                 | 家里有老相机的拿来，我帮你听听快门。
  miantuan  | .2 | 美食   | 桂花米糕试吃       | 美食        | mid-autumn      | 刚出锅，先到先得，只收一句真话。
  xiaoman   | 20 | 心情   | 番茄红了           | 闲聊        | summer-fruit    | 阳台上的第一颗，想找个人炫耀一下。
  haoran    | 30 | 闲聊   | 睡不着的来聊聊     | 树洞        |                 | 凌晨两点以后我都在，不劝睡。
  kaikai    | .4 | 找搭子 | 五排缺两个         | 开黑        | game-on         | 不骂人，输了我请奶茶。
  azhou     | 4  | 出行   | 周末徒步缺一人     | 旅行 运动   | morning-hills   | 青城后山，强度不大，包里有热咖啡。
  yuanyuan  | .3 | 宠物   | 橘猫求干妈         | 宠物        | my-cat          | 它叫橘子，会开抽屉，脾气很好。
  guoguo    | 6  | 美食   | 火锅四缺一         | 美食 找搭子 | hot-pot         | 观音桥附近，晚上七点，AA
  anan      | 8  | 活动   | 周末看展一起       | 同城 娱乐   |                 | 免费的优先，看完去吃面。
  tangtang  | .2 | 活动   | 江边唱三首歌       | 唱歌        | city-night      | 八点开始，唱完就走，来不来随你。
  chenmo    | 15 | 找搭子 | 乐队缺贝斯         | 唱歌 求助   |                 | 每周三排练，没琴我借你
  muqing    | 10 | 运动   | 海边浮潜体验       | 运动 旅行   | rose-sea        | 不会游泳也可以，我在旁边。
`

export function seedMapTalk(work: Work) {
  const { db, now } = work
  const people = peopleByName(db)
  // Id and title together, because this is the form in which a message stores its labels.
  const labels = db.select({ id: moods.id, title: moods.title }).from(moods).all()
  // The cells are text; the map turns them into numbers.
  const at = new Map(
    places.map(({ username, longitude, latitude }) => [
      username,
      { longitude: Number(longitude), latitude: Number(latitude) },
    ]),
  )
  for (const [username, place] of at) {
    const user = people.get(username)
    // Names without a user are skipped, here as well as among the messages.
    if (user) savePosition(work, user, place)
  }
  for (const { username, hours, category, title, describe, ...row } of messages) {
    const user = people.get(username)
    if (!user) continue
    // The message gets the place that `placeShown` returns, not the raw position. Everybody who
    // writes must also be listed in `places`, since the lookup is not checked.
    const place = placeShown(user, at.get(username)!)
    // The cell's titles, not to be confused with the outer `labels` from the database.
    const chosen = row.labels.split(' ')
    const picture: MapPicture = {
      type: 'img',
      value: `pictures/${row.picture}.jpg`,
      toppic: '',
      original: '',
    }
    // Hours may be fractions: .1 is 360 seconds ago. An unknown category throws, while an unknown
    // label is silently left out, and the labels keep the order of the moods. `cell` is computed
    // from the same place that is stored, so the two agree. Address and city code come from the
    // user's profile and not from the coordinates, so they can name another city.
    db.insert(map_messages)
      .values({
        user_id: user.id,
        title,
        describe,
        createtime: now - Number(hours) * 3600,
        cate_id: mapCategories.find(({ text }) => text === category)!.value,
        label_ids: labels.filter((label) => chosen.includes(label.title)),
        pic: row.picture ? [picture] : [],
        ...place,
        cell: cellOf(place),
        address: user.address,
        city_code: user.area_code,
      })
      .run()
  }
}

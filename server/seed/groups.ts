/*
 * Builds the history of the sample groups as a list of timed steps, from tables of groups and of
 * letters. Each group gives one step for its opening and one for each further member; each letter
 * gives one step, and an invitation and a shared order are added at the end. Groups are known by
 * name until their opening step stores the created row in `opened`, from where the joining,
 * writing and inviting steps take it. The steps therefore depend on being run from the oldest to
 * the latest.
 */
import { desc, eq } from 'drizzle-orm'
import type { LetterMedia } from '#contract/letter'
import type { Database, Work } from '../database'
import { membership } from '../rules/chat/conversations'
import { createGroup, inviteToGroup, joinGroup } from '../rules/groups'
import { markRead, storeLetter, type Writing } from '../rules/chat/letters'
import type { Crowd } from '../tables/groups'
import { mentor_orders } from '../tables/mentors'
import { rowsOf } from '../textTable'
import type { Happening } from './past'
import { peopleByName, regions } from './people'

/** Opened so many `minutes` ago by the first of the members; the others have joined one by one. */
const groups = rowsOf('name minutes logo labels place members describe')`
  周六看银河   | 9000 | northern-lights | 旅行 摄影   | 青海省西宁市城西区 | beichen shanfeng yifan muqing muzi xiaoman aqi haoran laowu      | 每逢没有月亮的周六，一起去山里看星星。不追求装备，带够衣服就行。
  今晚开黑吗   | 7800 | game-on         | 开黑 娱乐   | 广东省深圳市南山区 | kaikai dalei anan haoran chenmo linxiaoxi guoguo                 | 八点集合，输了不怪队友。
  好吃不贵     | 6600 | hot-pot         | 美食 同城   | 四川省成都市锦江区 | miantuan guoguo zhizhi linxiaoxi azhou xiayu yuanyuan dapeng aqi | 只推荐自己花钱吃过的，人均不过百。
  喝茶下棋     | 6100 | mid-autumn      | 闲聊 好玩的 | 福建省福州市鼓楼区 | laowu jiangnan muzi shanfeng                                     | 茶自己泡，棋慢慢下。
  周六球场见   | 5900 | match-day       | 运动 找搭子 | 山东省青岛市崂山区 | dalei dapeng jiangnan                                            | 缺后卫，会传球就行。
  胶片别过期   | 5600 | sunset-together | 摄影 求助   | 上海市徐汇区       | muzi muqing yifan anan beichen                                   | 晒照片，也修相机。
  阳台种菜     | 5200 | flowers-for-you | 学习 好玩的 | 安徽省合肥市蜀山区 | xiaoman laowu miantuan                                           | 番茄红了的，请举手。
  一周一本书   | 4900 | quiet-evening   | 读书 学习   | 陕西省西安市雁塔区 | nannan xiaoman laowu xiayu                                       | 读不完也没关系，周日晚上聊聊。
  跑调不怕     | 4600 | my-music        | 唱歌 娱乐   | 湖南省长沙市岳麓区 | tangtang xiayu guoguo dapeng zhizhi                              | 每晚接龙一首，跑调加分。
  今晚追什么   | 4200 | red-lake        | 追剧 吐槽   | 重庆市渝中区       | guoguo yuanyuan tangtang                                         | 剧透的人请大家喝奶茶。
  画画打卡     | 3900 | lilac-hills     | 二次元 学习 | 上海市静安区       | anan yuanyuan zhizhi                                             | 每天一张，画不好手也交。
  下雨天树洞   | 3500 | winter-lake     | 树洞 闲聊   | 广东省广州市越秀区 | xiayu nannan muqing xiaoman                                      | 只听，不劝。
  猫奴收容所   | 3300 | my-cat          | 宠物 吐槽   | 四川省成都市锦江区 | yuanyuan anan miantuan zhizhi xiayu tangtang                     | 交一张猫片，就算入群。
  武汉过早团   | 2900 | ramen-night     | 美食 找搭子 | 湖北省武汉市江汉区 | zhizhi dapeng miantuan                                           | 早上七点，热干面店门口见。
  新人报到处   | 2700 | air-balloons    | 交友 同城   | 浙江省杭州市滨江区 | aqi tangtang yifan nannan jiangnan laowu dalei xiaoman shanfeng muqing zhizhi                               | 第一次来？先打个招呼。
`

/** Written so many `minutes` ago: a text, or a picture by its name. Whoever writes has read what came before. */
const letters = rowsOf('group writer minutes memo picture')`
  周六看银河 | beichen   | 4300 | 周六没有月亮，云量两成，能去。
  周六看银河 | muzi      | 4290 | 我带三脚架，谁带热水？
  周六看银河 | aqi       | 4288 | 我带。六点一到准时出发。
  周六看银河 | shanfeng  | 4100 | 上个月拍的，给没去过的看看。 | northern-lights
  周六看银河 | yifan     | 4095 | 这也太好看了[喜欢]
  周六看银河 | haoran    | 2900 | 我这次一定不睡着。
  周六看银河 | laowu     | 2890 | 上次你也是这么说的。

  喝茶下棋   | jiangnan  | 4400 | 上次那盘，你悔了三步。
  喝茶下棋   | laowu     | 4390 | 茶凉了，手抖。
  周六球场见 | dapeng    | 4010 | 我减肥，多跑动少投篮。
  胶片别过期 | muqing    | 3800 | 水下拍的，居然没进水。 | blue-sea
  一周一本书 | nannan    | 3600 | 这周读诗，短，不许说没时间。
  跑调不怕   | tangtang  | 3400 | 今晚的接龙从副歌开始！
  跑调不怕   | guoguo    | 3390 | 那我跑得更快了。
  猫奴收容所 | yuanyuan  | 2500 | 橘子今天也没有减肥。 | my-cat
  猫奴收容所 | anan      | 2490 | 画下来了！
  猫奴收容所 | zhizhi    | 2480 | 吸到了[喜欢]
  武汉过早团 | zhizhi    | 2400 | 明天去万松园那家，谁来？
  新人报到处 | aqi       | 2300 | 欢迎新来的，六点以后我都在。

  今晚开黑吗 | kaikai    | 1510 | 八点，老地方，差两个。
  今晚开黑吗 | chenmo    | 1505 | 排练完来。
  今晚开黑吗 | dalei     | 1500 | 每次都说排练完来，每次都十一点。
  今晚开黑吗 | chenmo    | 1499 | 鼓手不讲时间，讲节奏。
  今晚开黑吗 | linxiaoxi | 1490 | 我只会辅助，可以吗？
  今晚开黑吗 | kaikai    | 1488 | 可以，辅助不背锅[偷笑]
  今晚开黑吗 | guoguo    | 120  | 昨晚那局谁把塔拆了一半就走了？
  今晚开黑吗 | haoran    | 118  | 我。太困了。
  今晚开黑吗 | anan      | 115  | 困了就来玩狼人杀，闭眼的时间长。

  好吃不贵   | miantuan  | 3100 | 平江路新开的糖水铺，十八块一大碗。 | summer-fruit
  好吃不贵   | yuanyuan  | 3090 | 橘子也想吃，被我拦住了。
  好吃不贵   | zhizhi    | 1720 | 早上七点的热干面，排队十分钟，值。
  好吃不贵   | guoguo    | 1712 | 辣吗？
  好吃不贵   | zhizhi    | 1711 | 又来了[笑哭]
  好吃不贵   | azhou     | 300  | 在成都，求一家不用排队的火锅。
  好吃不贵   | yuanyuan  | 290  | 玉林那家，报我名字没用，但是好吃。 | hot-pot
  好吃不贵   | linxiaoxi | 285  | 看饿了。
  好吃不贵   | dapeng    | 60   | 减肥第三天，为什么要让我看到这个群？
`

/**
 * Call it when the users are in the table, for they are read here and not again. Some steps use
 * this `db` and not the one in their `work`, so the list must be run on the database it was made
 * for.
 */
export function crowds(db: Database): Happening[] {
  const people = peopleByName(db)
  // Filled by the opening steps while the timeline runs, and shared by all functions below.
  const opened = new Map<string, Crowd>()

  function write(work: Work, username: string, group: string, writing: Writing) {
    // The names come from the tables, so a new letter needs a writer who exists and a group
    // spelled as in `groups`.
    const [from, crowd] = [people.get(username)!, opened.get(group)!]
    // The letter is stored first, so that marking as read covers it along with everything before
    // it.
    storeLetter(work, from, crowd, writing)
    markRead(db, membership(db, from, crowd.session_code))
  }

  // `flatMap`, because a single line of the table yields several steps.
  const begun = groups.flatMap(({ name, minutes, logo, labels, describe, place, members }) => {
    // A name that is no user becomes undefined here and causes trouble only when the step runs.
    const [creator, ...others] = members.split(' ').map((username) => people.get(username)!)
    // Labels are stored as JSON objects: `旅行 摄影` becomes two entries with a `title` each. The
    // place must be a key of `regions`, letter for letter, or reading its `area_code` throws when
    // the group is opened.
    const open = (work: Work) =>
      opened.set(
        name,
        createGroup(work, creator!, {
          crowd_name: name,
          crowd_logo: `pictures/${logo}.jpg`,
          crowd_labels: JSON.stringify(labels.split(' ').map((title) => ({ title }))),
          crowd_describe: describe,
          area_code: regions.get(place)!.area_code,
        }),
      )
    // Here `place` is the member's position, counted from 0, and hides the region's name of the
    // outer `place`. The ten who join the group opened 2700 minutes ago do so from 2697 down to
    // 2670. Letters should be later than their writer's joining, as they are in the table.
    const join = others.map((user, place) => ({
      minutes: Number(minutes) - 3 * (place + 1),
      // Looked up late on purpose: at the time of building, the map has no group in it.
      happen: (work: Work) => joinGroup(work, user, opened.get(name)!),
    }))
    // The cells are text, so the minutes are made numbers here.
    return [{ minutes: Number(minutes), happen: open }, ...join]
  })

  const written = letters.map(({ group, writer, minutes, memo, picture }) => {
    // Made for every letter, even where `picture` is missing; the next line decides whether it is
    // used.
    const media: LetterMedia = { type: 'img', value: `pictures/${picture}.jpg`, toppic: '', original: '' }
    // Stored as JSON text. A letter without a picture passes its empty cell on, so no path to a
    // missing file is written.
    const pic = picture && JSON.stringify(media)
    // Nothing is written yet; the closure keeps the row's values until its time comes.
    return { minutes: Number(minutes), happen: (work: Work) => write(work, writer, group, { memo, pic }) }
  })

  // Needs the group to be open, which happens 9000 minutes ago, well before this step at 2765.
  // `azhou` is not in its list of members.
  const invite = (work: Work) =>
    inviteToGroup(work, people.get('beichen')!, opened.get('周六看银河')!, people.get('azhou')!)

  /** Shows the others what has just been ordered of one of them. */
  function shareOrder(work: Work) {
    // Only orders bought by `haoran`, who is also the one writing below.
    const own = eq(mentor_orders.buyer_id, people.get('haoran')!.id)
    // Descending by id, so the first row is the newest order. The order has to be placed earlier
    // in the timeline than 34 minutes ago; with none, this line throws.
    const { id: order_id } = db.select().from(mentor_orders).where(own).orderBy(desc(mentor_orders.id)).get()!
    // The letter carries the order's id beside its text. `haoran` joined this group at 7800 - 3 ×
    // 3 = 7791 minutes.
    write(work, 'haoran', '今晚开黑吗', { memo: '安安，走起！', order_id })
  }

  // The parts follow one another by kind, so `minutes` and not the place in the list tells when a
  // step is due.
  return [...begun, ...written, { minutes: 2765, happen: invite }, { minutes: 34, happen: shareOrder }]
}

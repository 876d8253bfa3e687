/*
 * Turns two text tables into a timeline of group chats: opening, joining, writing, one invitation
 * and one shared order. Building the list writes nothing; the work is done when the `happen`
 * functions run. They share the map `opened`, which the opening step fills and the later steps
 * read, so a group must be opened before anybody joins it or writes in it. The users are looked up
 * right away and must exist when `crowds` is called.
 */
import { desc, eq } from 'drizzle-orm'
import type { LetterMedia } from '#contract/letter'
import type { Database, Work } from '../database'
import { membership } from '../rules/conversations'
import { createCrowd, inviteToCrowd, joinCrowd } from '../rules/crowds'
import { markRead, storeLetter, type Writing } from '../rules/letters'
import type { Crowd } from '../tables/crowds'
import { mentor_orders } from '../tables/mentors'
import type { Happening } from './past'
import { peopleByName } from './people'
import { rowsOf } from './table'

/** Opened so many `minutes` ago by the first of the members; the others have joined one by one. */
const groups = rowsOf('name minutes logo labels members describe')`
  周六看银河 | 9000 | northern-lights | 徒步 露营 | beichen shanfeng yifan muqing muzi xiaoman aqi haoran laowu      | 每逢没有月亮的周六，一起去山里看星星。不追求装备，带够衣服就行。
  今晚开黑吗 | 7800 | game-on         | 游戏 熬夜 | kaikai dalei anan haoran chenmo linxiaoxi guoguo                  | 八点集合，输了不怪队友。
  好吃不贵   | 6600 | hot-pot         | 美食 探店 | miantuan guoguo zhizhi linxiaoxi azhou xiayu yuanyuan dapeng aqi  | 只推荐自己花钱吃过的，人均不过百。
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

export function crowds(db: Database): Happening[] {
  const people = peopleByName(db)
  // By group name. It is still empty while the list is being built.
  const opened = new Map<string, Crowd>()

  function write(work: Work, username: string, group: string, writing: Writing) {
    // Both names must match the tables exactly; a misspelled group would throw at
    // `crowd.session_code`.
    const [from, crowd] = [people.get(username)!, opened.get(group)!]
    storeLetter(work, from, crowd, writing)
    // Comes after storing, so the writer's own letter is already there when the conversation is
    // marked as read.
    markRead(db, membership(db, from, crowd.session_code))
  }

  const begun = groups.flatMap(({ name, minutes, logo, labels, describe, members }) => {
    // The order in `members` matters: the first one opens the group and the rest join in turn.
    const [creator, ...others] = members.split(' ').map((username) => people.get(username)!)
    const open = (work: Work) =>
      opened.set(
        name,
        createCrowd(work, creator!, {
          crowd_name: name,
          crowd_logo: `pictures/${logo}.jpg`,
          crowd_labels: JSON.stringify(labels.split(' ').map((title) => ({ title }))),
          crowd_describe: describe,
        }),
      )
    // Three minutes apart: in a group opened 9000 minutes ago the first joins at 8997 and the
    // eighth at 8976.
    const join = others.map((user, place) => ({
      minutes: Number(minutes) - 3 * (place + 1),
      // The group is looked up inside the function, because it exists only once `open` has run.
      happen: (work: Work) => joinCrowd(work, user, opened.get(name)!),
    }))
    return [{ minutes: Number(minutes), happen: open }, ...join]
  })

  const written = letters.map(({ group, writer, minutes, memo, picture }) => {
    const media: LetterMedia = { type: 'img', value: `pictures/${picture}.jpg`, toppic: '', original: '' }
    // Without a picture the empty cell is passed on, and the `media` built above goes unused.
    const pic = picture && JSON.stringify(media)
    return { minutes: Number(minutes), happen: (work: Work) => write(work, writer, group, { memo, pic }) }
  })

  // `azhou` is not among the listed members of this group and comes in this way instead, long
  // after its opening.
  const invite = (work: Work) =>
    inviteToCrowd(work, people.get('beichen')!, opened.get('周六看银河')!, people.get('azhou')!)

  /** Shows the others what has just been ordered of one of them. */
  function shareOrder(work: Work) {
    const own = eq(mentor_orders.buyer_id, people.get('haoran')!.id)
    // The highest id is the latest order. There must be one by the time this runs, or taking `id`
    // from the result throws.
    const { id: order_id } = db.select().from(mentor_orders).where(own).orderBy(desc(mentor_orders.id)).get()!
    write(work, 'haoran', '今晚开黑吗', { memo: '安安，走起！', order_id })
  }

  // Sorted by kind, not by time: a letter from 115 minutes ago stands before one from 3100.
  // Whoever runs these has to go by `minutes`.
  return [...begun, ...written, { minutes: 2765, happen: invite }, { minutes: 34, happen: shareOrder }]
}

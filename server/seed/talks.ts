import type { Database, Work } from '../database'
import { membership, openConversation, settle } from '../rules/conversations'
import { markRead, storeLetter } from '../rules/letters'
import type { Happening } from './past'
import { peopleByName } from './people'
import { rowsOf } from './table'

/** Written so many `minutes` ago. Whoever answers has read what came before. */
const talks = rowsOf('writer reader minutes memo')`
  laowu     | linxiaoxi | 11540 | 新茶到了，给你留了二两。
  linxiaoxi | laowu     | 11512 | 谢谢吴叔！下次去福州一定上门喝。
  laowu     | linxiaoxi | 11505 | 水一直开着。

  anan      | linxiaoxi | 7300  | 你那张湖边的照片，我可以拿来画吗？
  linxiaoxi | anan      | 7288  | 当然可以，画好了给我看。
  anan      | linxiaoxi | 4460  | 画好啦，头发飘起来那部分我改了三遍。
  linxiaoxi | anan      | 4452  | 天哪，比我本人好看。

  dapeng    | linxiaoxi | 3010  | 你说人为什么要健身？
  linxiaoxi | dapeng    | 3002  | 为了可以安心吃蛋糕。
  dapeng    | linxiaoxi | 2998  | 悟了，我先去吃。

  muqing    | linxiaoxi | 1630  | 三亚这几天水清得能看见脚趾，来不来？
  linxiaoxi | muqing    | 1615  | 我连憋气都只会十秒……
  muqing    | linxiaoxi | 1611  | 十秒够看见第一条鱼了。

  nannan    | linxiaoxi | 330   | 今晚读哪一首？
  linxiaoxi | nannan    | 322   | 短一点的，明天要早起。
  nannan    | linxiaoxi | 318   | 那就读四行的。晚安。
  linxiaoxi | nannan    | 317   | 晚安。

  miantuan  | linxiaoxi | 96    | 桂花米糕又试了一版，这次少放糖。
  linxiaoxi | miantuan  | 90    | 少放糖的甜品还叫甜品吗？
  miantuan  | linxiaoxi | 88    | 叫良心。
  miantuan  | linxiaoxi | 87    | 地址发我，给你寄一盒。

  tangtang  | linxiaoxi | 24    | 江边那首歌有歌词了！
  tangtang  | linxiaoxi | 23    | 第一句用了你写的那句「溪水往前走」，可以吗？
  tangtang  | linxiaoxi | 22    | 周五晚上来听，我给你留前排的台阶。

  shanfeng  | azhou     | 5900  | 院子里的狗又在等你，每天往村口看。
  azhou     | shanfeng  | 5850  | 告诉它，月底就到。
  beichen   | azhou     | 2770  | 周六没有月亮，适合看银河。
  azhou     | beichen   | 2760  | 我带锅，你带厚裤子。
  yifan     | azhou     | 410   | 下周的风不错，船上还有一个位子。
  azhou     | yifan     | 395   | 留给我，这次保证不晕。

  tangtang  | chenmo    | 700   | 听说你们还缺贝斯？
  chenmo    | tangtang  | 690   | 缺。准时就行。
  tangtang  | chenmo    | 688   | 那我介绍一个从来不迟到的朋友。
  dalei     | kaikai    | 520   | 今晚开黑吗？
  kaikai    | dalei     | 515   | 八点，我写完这个函数就来。
  dalei     | kaikai    | 200   | 兄弟，十点了。
  guoguo    | zhizhi    | 140   | 武汉的热干面算辣吗？
  zhizhi    | guoguo    | 130   | 对你来说，算。
`

/** What people have written to each other, and whom the first of them keeps on top. */
export function talkedAbout(db: Database): Happening[] {
  const people = peopleByName(db)
  const written = talks.map(({ writer, reader, minutes, memo }) => ({
    minutes: Number(minutes),
    happen(work: Work) {
      const [from, to] = [people.get(writer)!, people.get(reader)!]
      const { session_code } = storeLetter(work, from, openConversation(work, from, to), { memo })
      markRead(db, membership(db, from, session_code))
    },
  }))
  const [reader, poet] = [people.get('linxiaoxi')!, people.get('nannan')!]
  const pin = (work: Work) =>
    settle(db, membership(db, reader, openConversation(work, reader, poet).session_code), { pinned: true })
  return [...written, { minutes: 0, happen: pin }]
}

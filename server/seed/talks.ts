import type { Database, Work } from '../database'
import { changeMember, membership, openConversation } from '../rules/chat/conversations'
import { markRead, storeLetter } from '../rules/chat/letters'
import { rowsOf } from '../textTable'
import type { Happening } from './past'
import { peopleByName } from './people'

/** Written so many `minutes` ago. Whoever answers has read what came before. */
const talks = rowsOf('writer reader minutes memo')`
  laowu     | linxiaoxi | 11540 | 新茶到了，给你留了二两
  linxiaoxi | laowu     | 11512 | 谢谢吴叔！！下次去福州找你喝
  laowu     | linxiaoxi | 11505 | 水一直开着

  anan      | linxiaoxi | 7300  | 你那张湖边的照片，我可以拿来画吗？
  linxiaoxi | anan      | 7288  | 可以呀 画好了给我看看
  anan      | linxiaoxi | 4460  | 画好啦，头发那块改了三遍
  linxiaoxi | anan      | 4452  | 天哪 比我本人好看

  dapeng    | linxiaoxi | 3010  | 你说人为啥要健身
  linxiaoxi | dapeng    | 3002  | 为了安心吃蛋糕
  dapeng    | linxiaoxi | 2998  | 悟了，我先去吃

  muqing    | linxiaoxi | 1630  | 三亚这几天水特别清，来不来？
  linxiaoxi | muqing    | 1615  | 我憋气只会十秒……
  muqing    | linxiaoxi | 1611  | 够了，能看见鱼了

  nannan    | linxiaoxi | 330   | 今晚读哪首
  linxiaoxi | nannan    | 322   | 短点的吧 明天要早起
  nannan    | linxiaoxi | 318   | 那就四行的，晚安
  linxiaoxi | nannan    | 317   | 晚安

  miantuan  | linxiaoxi | 96    | 桂花米糕又试了一版，少放了糖
  linxiaoxi | miantuan  | 90    | 少糖的还叫甜品吗哈哈
  miantuan  | linxiaoxi | 88    | 叫良心
  miantuan  | linxiaoxi | 87    | 地址发我，给你寄一盒

  tangtang  | linxiaoxi | 24    | 江边那首歌有歌词了！
  tangtang  | linxiaoxi | 23    | 第一句用了你那句“溪水往前走”，行不行
  tangtang  | linxiaoxi | 22    | 周五晚上来听！给你占座

  shanfeng  | azhou     | 5900  | 狗又在等你，天天往村口看
  azhou     | shanfeng  | 5850  | 跟它说月底就到
  beichen   | azhou     | 2770  | 周六没月亮，看银河去？
  azhou     | beichen   | 2760  | 走，我带锅
  yifan     | azhou     | 410   | 下周风不错，船上还有个位子
  azhou     | yifan     | 395   | 给我留着，这次吃晕船药

  tangtang  | chenmo    | 700   | 你们还缺贝斯不
  chenmo    | tangtang  | 690   | 缺
  tangtang  | chenmo    | 688   | 我有个朋友会弹，推给你
  dalei     | kaikai    | 520   | 今晚开黑吗
  kaikai    | dalei     | 515   | 八点，改完这个bug就来
  dalei     | kaikai    | 200   | 兄弟，十点了
  guoguo    | zhizhi    | 140   | 热干面辣吗
  zhizhi    | guoguo    | 130   | 对你来说，算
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
    changeMember(db, membership(db, reader, openConversation(work, reader, poet).session_code), {
      pinned: true,
    })
  return [...written, { minutes: 0, happen: pin }]
}

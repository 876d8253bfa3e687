import { Commented } from '#contract/comment'
import type { Work } from '../database'
import { articles } from '../tables/posts'
import { comment_likes, comments } from '../tables/comments'
import { videos } from '../tables/videos'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'

/**
 * Written so many `minutes` after the post or video, which the first row names by words of its text or title. `to` is
 * whose comment is answered, and `likes` counts who likes it.
 */
const said = rowsOf('about writer minutes to likes words')`
  橘子刚刚对着镜子 | miantuan  | 4   |           | 6 | 它不是知道，它是确认。
                   | yuanyuan  | 9   | miantuan  | 3 | 确认完还回头看了我一眼，好像在说“你也还行”[笑哭]
                   | xiayu     | 13  | miantuan  | 1 | 猫：今天也是被自己美到的一天
                   | anan      | 21  |           | 4 | 求高清正脸，我要画进头像里！[求求]
                   | yuanyuan  | 26  | anan      | 2 | 橘子说可以，出场费两个罐头。
                   | haoran    | 48  |           | 0 | 我早上照镜子只用了十秒，就不敢看了。

  体重没飘起来     | dalei     | 12  |           | 5 | 兄弟，篮子下面写了限重吗？
                   | dapeng    | 15  | dalei     | 7 | 写了，所以我没带午饭。
                   | guoguo    | 40  |           | 2 | 哪里可以坐！恐高但是想去[流泪]
                   | azhou     | 66  | guoguo    | 1 | 起飞那一下最怕，升上去反而很安静。

  今天的海很平     | yifan     | 18  |           | 3 | 这个海况，新手帆船也能睡着。
                   | muqing    | 25  | yifan     | 2 | 你上次真的睡着了。
                   | linxiaoxi | 52  |           | 4 | 适合第一次见面，也适合什么都不说。
                   | beichen   | 130 |           | 0 | 在高原看海，看得有点缺氧[捂脸]

  背包收拾好了     | linxiaoxi | 10  |           | 2 | 要明信片！上次那张还在我书桌上。
                   | azhou     | 16  | linxiaoxi | 1 | 地址没换吧？这次寄张有雪的。
                   | linxiaoxi | 19  | azhou     | 1 | 没换，门口那棵桂花都认识邮递员了。
                   | shanfeng  | 74  |           | 3 | 路过大理记得拐进来，狗给你留了位置。
                   | xiaoman   | 120 |           | 0 | 一路平安，多喝水，少逞强。

  攒了一周的晚霞   | nannan    | 8   |           | 5 | 第二张像一句没写完的诗。
                   | linxiaoxi | 14  | nannan    | 2 | 那后半句归你。
                   | nannan    | 31  | linxiaoxi | 6 | “天色替人红了脸”，可以吗？[害羞]
                   | miantuan  | 20  |           | 4 | 这个颜色，我现在就去调一款奶冻！
                   | muzi      | 95  |           | 3 | 没开滤镜吧？这天空的宽容度真好。
                   | linxiaoxi | 99  | muzi      | 1 | 没有，连手都是抖的。
                   | aqi       | 160 |           | 1 | 周三那天我也看到了！骑着车差点撞树。
                   | tangtang  | 300 |           | 2 | 存了，下一首歌的封面有了[爱心]

  还是缺一个贝斯   | tangtang  | 22  |           | 2 | 我认识一个从来不迟到的，就是不太会弹。
                   | chenmo    | 30  | tangtang  | 5 | 来。
                   | kaikai    | 61  |           | 1 | 会写代码算不算？我可以写一个准时的程序。

  零下十五度       | azhou     | 9   |           | 3 | 还有睡袋里的相机电池，比我睡得暖和。
                   | guoguo    | 44  |           | 4 | 什么口味的？这很重要！
                   | beichen   | 50  | guoguo    | 2 | 红烧牛肉，不辣的。给你留着。
                   | haoran    | 210 |           | 0 | 银河好亮……反正我也睡不着，多看两眼。

  新到一批白茶     | jiangnan  | 35  |           | 2 | 周末到福州，带两个杯子套给你。
                   | laowu     | 58  | jiangnan  | 1 | 人到就好，水一直开着。
                   | xiaoman   | 90  |           | 1 | 白茶第一泡要等多久呀？我总是泡苦。
                   | laowu     | 101 | xiaoman   | 4 | 数到十就出水。心急的时候，数到七。

  今晚八点         | zhizhi    | 6   |           | 2 | 第二首能点《晚风》吗？
                   | tangtang  | 11  | zhizhi    | 1 | 安排！你站前面一点，我一抬头就能看见你。
                   | chenmo    | 70  |           | 3 | 鼓太重了，只能带一双手来。
                   | linxiaoxi | 400 |           | 2 | 在杭州听见了，真的[闪亮]

  今天来了一位客人 | nannan    | 27  |           | 6 | 有些安静是要专门去住一晚的。
                   | azhou     | 55  |           | 2 | 那位客人不会就是我吧。
                   | shanfeng  | 63  | azhou     | 5 | 你走的时候问了三遍狗能不能带走。

  帆船俱乐部招新   | muqing    | 33  |           | 1 | 会潜水的算会游泳吗？
                   | yifan     | 41  | muqing    | 3 | 算会游泳里比较低调的那种。
                   | dapeng    | 200 |           | 2 | 救生衣有加大码吗？帮朋友问的。

  广州又下雨了     | haoran    | 15  |           | 1 | 南京也下了，你是不是来过？
                   | xiayu     | 22  | haoran    | 3 | 路过，只是路过[偷笑]

  第十二张头像     | linxiaoxi | 30  |           | 4 | 台灯也要署名。
                   | yuanyuan  | 77  |           | 1 | 排队等橘子的那张！
                   | anan      | 80  | yuanyuan  | 1 | 第十三张就是它，胡子已经画好了。

  火锅局缺一个人   | zhizhi    | 12  |           | 2 | 我！我会涮毛肚，七上八下！
                   | guoguo    | 15  | zhizhi    | 1 | 武汉到重庆，锅给你留着火。
                   | dapeng    | 90  |           | 5 | 脑花我不抢，我抢红糖糍粑。

  背影也是合影     | nannan    | 14  |           | 6 | 原来海边的风也会替人保密。
                   | muzi      | 25  | nannan    | 3 | 所以我只拍了背影。
                   | linxiaoxi | 60  |           | 2 | 左边那个人的裙子我也有一条……等等[脸红]
                   | haoran    | 200 |           | 1 | 循环放了五遍，越看越困，越困越看。

  体重没飘，人飘了 | guoguo    | 20  |           | 3 | 三遍！哈哈哈哈工作人员怎么说的？
                   | dapeng    | 28  | guoguo    | 8 | 他说“先生，篮子很结实”。

  三亚今天的风     | yifan     | 45  |           | 1 | 这个风，不出海可惜了。
                   | xiaoman   | 130 |           | 2 | 合肥下雪了，借我一棵椰子树看看[冷]

  甜食治百病       | guoguo    | 9   |           | 4 | 不辣！我爱这个视频。
                   | dapeng    | 16  |           | 5 | 减肥第四天，我是来受刑的[流口水]
                   | miantuan  | 22  | dapeng    | 3 | 看不长胖，多看几遍。

  橘子的新朋友     | shanfeng  | 18  |           | 4 | 我家那只问，什么时候轮到它。
                   | yuanyuan  | 31  | shanfeng  | 2 | 让它先交一张自拍。
                   | anan      | 75  |           | 2 | 一分钟之后呢？？
                   | yuanyuan  | 80  | anan      | 7 | 橘子走了，狗哭了。

  极光只来了九秒   | azhou     | 33  |           | 5 | 九秒值三个晚上。
                   | linxiaoxi | 90  |           | 3 | 手抖也好看，像天空在呼吸。
                   | beichen   | 101 | linxiaoxi | 1 | 下次带你来，记得穿厚裤子。
`

/** What people have said below one another's posts and videos. */
export function seedComments({ db }: Work) {
  const people = peopleByName(db)
  const fans = [...people.values()]
  const things = [
    ...db
      .select()
      .from(articles)
      .all()
      .map((post) => ({ ...post, use_type: Commented.post, text: post.describe })),
    ...db
      .select()
      .from(videos)
      .all()
      .map((video) => ({ ...video, use_type: Commented.video, text: video.title })),
  ]
  let thing: (typeof things)[number] | undefined
  /** The latest comment of each writer on it; a reply stands for the comment that it belongs to. */
  const latest = new Map<string, number>()

  for (const [place, { about, writer, minutes, to, likes, words }] of said.entries()) {
    if (about) {
      thing = things.find(({ text }) => text.includes(about))
      latest.clear()
    }
    const author = people.get(writer)
    // In a world that people have lived in, some of it may be gone.
    if (!thing || !author) continue
    const createtime = thing.createtime + Number(minutes) * 60
    const { id, parent_id } = db
      .insert(comments)
      .values({
        use_type: thing.use_type,
        target_id: thing.id,
        parent_id: latest.get(to),
        user_id: author.id,
        describe: words,
        createtime,
      })
      .returning()
      .get()
    latest.set(writer, parent_id ?? id)
    for (let fan = 0; fan < Number(likes); fan++)
      db.insert(comment_likes)
        .values({ comment_id: id, user_id: fans[(place + fan) % fans.length]!.id, created_at: createtime })
        .onConflictDoNothing()
        .run()
  }
}

/*
 * Fills the sample feed with posts, their topics and the links between the two. Topics aren't
 * listed anywhere: they are gathered from the marks between two '#' in the texts, and their order
 * of appearance decides their ids. These ids are used three times, in the topic rows, in the links
 * inside the posts and in `article_topics`, and must agree. Media words are turned into pictures,
 * videos or sounds by `mediaOf`. The authors' accounts have to exist first.
 */
import type { Media } from '#contract/posts'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { Visibility } from '#contract/visibility'
import type { Work } from '../database'
import { articles, article_topics, topics } from '../tables/posts'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'
import { soundOf } from './sounds'

/** Written so many `hours` ago, at the place behind the "@". Whom `visibility` does not name may see it: everybody. */
const posts = rowsOf('author hours media text visibility')`
  linxiaoxi | 820 | autumn-lake              | 秋天的湖像一杯放凉的茶，颜色刚好。 @杭州市
  linxiaoxi | 740 | quiet-evening            | 停电的晚上，点了蜡烛，听完了一整张唱片。
  linxiaoxi | 590 | city-night               | 加完班走回家，桥上的风替我说了晚安。 @杭州市
  linxiaoxi | 430 | flowers-for-you          | 路过花店，给自己买了一束。理由是今天星期三。 @杭州市
  linxiaoxi | 270 | lilac-hills              | 春天第一次爬山，花开得比我早。#周末去哪儿#
  linxiaoxi | 190 | coffee-break             | 下午三点的咖啡馆，邻桌在求婚，全店都屏住了呼吸。她答应了。 @杭州市
  linxiaoxi | 60  | moon-over-the-sea        | 给妈妈打电话，她说她那边也看得到这个月亮。#今晚的天空#
  beichen   | 900 | northern-lights camp     | 在漠河等了三个晚上，终于等到了！相机冻关机了#今晚的天空# @大兴安岭地区
  muqing    | 880 | blue-sea                 | 带的第十个学员今天第一次自己下水，上来的时候哭了，说海底好安静。 @三亚市
  azhou     | 860 | dunes                    | 沙漠里没有信号，也没有闹钟。住了三天，觉得自己变慢了。#周末去哪儿#
  anan      | 840 |                          | 给自己定的目标：今年画完一百张头像。现在是第七张，问题不大。
  laowu     | 800 |                          | 有人问我茶怎么泡才好喝。水开了，人来了，就好喝。
  muzi      | 780 | city-evening             | 这台相机比我大两岁，修好以后拍的第一张。#老物件#
  nannan    | 760 |                          | “行到水穷处，坐看云起时”，在公交车上读到这句，坐过了两站。
  yifan     | 700 | sunset-sail blue-sea     | 第一次自己掌舵回港。教练在旁边睡着了，我当这是表扬。 @厦门市
  chenmo    | 690 | sound:rain               | 昨晚排练录的一小段，没有鼓，难得安静。
  shanfeng  | 660 | good-dog morning-hills   | 院子里的狗每天六点叫我看日出，叫了三年，没有一次迟到。#周末去哪儿#
  linxiaoxi | 640 | evening-lake             | 西湖边坐到路灯亮起来。旁边的爷爷说，他每天都来，还是看不够。 @杭州市
  tangtang  | 600 | sound:stroll             | 写了一小段旋律，还缺歌词，评论区征集！#原创音乐#
  yuanyuan  | 580 | my-cat                   | 橘子今天学会了开抽屉，并且选择睡在我的白毛衣上。 @成都市
  jiangnan  | 560 |                          | 一个包缝了十一个小时，客人说像机器做的。我就当是夸我。#老物件#
  beichen   | 520 | camp                     | 工地停电的晚上，大家都在抬头看。#今晚的天空#
  xiaoman   | 500 | summer-fruit             | 阳台的番茄红了第一颗，舍不得吃，先拍了二十张照片。
  zhizhi    | 480 | ramen-night              | 热干面要趁热拌，感情也是。
  azhou     | 470 | snow-peaks               | 四千八，喘死我了，先坐会儿
  muqing    | 450 | rose-sea                 | 收工，拍一张海 @三亚市
  dalei     | 430 | match-day                | 周六下午三点，老地方，三缺七。 @青岛市
  haoran    | 410 | quiet-evening            | 两点了还是睡不着，下楼买了个饭团
  aqi       | 400 | city-evening             | 下班骑了二十公里，腿不是我的了#周末去哪儿# @杭州市
  dapeng    | 395 | birthday                 | 今天生日，愿望是这块蛋糕不算热量。
  guoguo    | 390 |                          | 在重庆生活的第五年，我对“微辣”两个字仍然没有信任。 @重庆市
  kaikai    | 380 |                          | 修了一下午bug，一看提交记录，三年前我自己写的
  muzi      | 360 | sunset-together          | 胶片洗出来才发现，那天海边还有两个人。希望他们也有一张。
  anan      | 350 |                          | 画了一下午的手，最后让她把手背到身后。
  linxiaoxi | 330 | rose-lake mountain-lake  | 收到一张明信片，上面写着：这里的水和你的名字很配。
  dapeng    | 300 | burger-time              | 健身房的阿姨说我进步很大，从“不来”变成了“偶尔来”。
  laowu     | 290 | morning-hills            | 上山看茶，今年雨水好
  xiayu     | 280 | sound:seaside            | 录了段海浪，睡不着的可以听
  yifan     | 260 | video:sunset-sail        | 今天的风是七级，夕阳是满分。 @厦门市
  nannan    | 250 | coffee-break             | 朋友问我读诗有什么用。我说没有用，所以才喜欢。
  chenmo    | 240 | red-lake my-music        | 演出结束，开了四个小时的车，停下来看了十分钟湖。
  shanfeng  | 230 | morning-hills            | 早上的云，拍得一般，真的比照片好看
  miantuan  | 220 | mid-autumn bubble-tea    | 试了新的桂花米糕，甜得刚刚好。想吃的举手，先到先得。#今天吃什么# @苏州市
  tangtang  | 210 | friday-night             | 长沙的夜宵摊老板认识我了，今天多送了一串。#今天吃什么# @长沙市
  beichen   | 200 | northern-lights          | 有人问拍星空最重要的是什么。是厚裤子。#今晚的天空#
  yuanyuan  | 190 |                          | 给橘子做了体检，很健康，就是见了罐头不太冷静
  zhizhi    | 180 | sound:morning            | 早上六点的江边，录给赖床的你。 @武汉市
  jiangnan  | 170 | evening-lake             | 钓了一天鱼，鱼没有意见，我也没有。
  xiaoman   | 160 | morning-hills            | 回老家帮外婆摘豆角，城里买的豆角没有豆角味
  azhou     | 150 | video:mountain-lake      | 走了两天，就为了这个湖。不用说话，听一会儿。#周末去哪儿#
  linxiaoxi | 140 |                          | 今天在书店遇到一个人，和我拿了同一本书。他说你先，我说你先，最后店员收走了。 @杭州市
  muqing    | 130 | blue-sea rose-sea        | 三亚今天28度，有人来玩吗 @三亚市
  guoguo    | 120 | hot-pot                  | 火锅局缺一个人，要求：会涮毛肚，不抢脑花。#今天吃什么# @重庆市
  aqi       | 110 | city-night               | 下班！ @杭州市
  dalei     | 100 | sunset-together          | 输了，1比4，去海边吹吹风
  haoran    | 96  |                          | 求推荐催眠的电影，在线等
  kaikai    | 90  | game-on                  | 周末想组队，我可以辅助，也可以负责说“没事没事”。
  anan      | 80  |                          | 第十二张头像交稿！甲方说眼睛里有光，那是我的台灯。
  miantuan  | 72  | rose-lake                | 给奶奶看我拍的晚霞，她说这个颜色做成糕一定好吃。
  muzi      | 60  | dunes snow-peaks         | 整理硬盘，翻到前年一个人开车去西北的照片。
  xiayu     | 52  |                          | 广州又下雨了。我的名字要负一点责任。 @广州市
  nannan    | 47  | morning-hills            | 爬了一座小山，在山顶给风念了一首诗。风没说好，也没说不好。
  yifan     | 40  | sunset-sail              | 帆船俱乐部招新，会游泳就行，不会也行，我们有救生衣。 @厦门市
  shanfeng  | 33  |                          | 今天来了一位客人，坐了一下午，走的时候说谢谢你什么都没问。
  tangtang  | 28  | city-evening             | 今晚八点，江边唱三首歌就走。来不来随你，风很大，声音会飘过去。 @长沙市
  jiangnan  | 30  | flowers-for-you          | 给太太做了个新包
  laowu     | 24  |                          | 新到一批白茶，来喝 @福州市
  beichen   | 20  | camp northern-lights     | 零下十五度，泡面要抱着吃。
  chenmo    | 15  |                          | 还是缺一个贝斯。会不会弹不要紧，准时就行。
  linxiaoxi | 9   | sunset-together rose-sea | 攒了一周的晚霞，一次发给你们。#今晚的天空# @杭州市
  azhou     | 6   | packed                   | 背包收拾好了，明天出发。有想要明信片的，私信我地址。 @成都市
  muqing    | 4   | rose-sea                 | 今天的海很平，适合第一次见面。 @三亚市
  dapeng    | 3   | air-balloons             | 体重没飘起来，人飘起来了。
  yuanyuan  | 2   | my-cat                   | 橘子刚刚对着镜子看了十分钟，我怀疑它知道自己好看。

  linxiaoxi | 500 | mountain-lake            | 其实那次旅行，我是一个人去的。只想让熟悉的人知道。 | related
  linxiaoxi | 320 |                          | 还不认识的你，你好呀。我喜欢散步、热牛奶和不催人的聊天。 | strangers
  linxiaoxi | 210 |                          | 今天有点累，写给自己：已经很好了。 | author
  azhou     | 300 |                          | 和老朋友约好，明年还来这里扎营。 | related
  azhou     | 120 |                          | 第一次看到我主页的朋友，打个招呼吧，我不咬人。 | strangers
  tangtang  | 330 | sound:campfire           | 没写完的歌，先存在这里。 | author
  muqing    | 90  |                          | 下个月想办一次只有朋友的海边聚会，先到先得。 | related
  miantuan  | 400 |                          | 新店地址还没定，先自己记一下：老街转角，有桂花树那间。 | home
`

/**
 * Goes inline into each topic link and is stored with the post, so a change here reaches only
 * posts that are seeded afterwards.
 */
const topicStyle = 'color:#25d1d0;width:auto;display:inline-block;'

export function seedPosts({ db, now }: Work) {
  const authors = peopleByName(db)
  // Holds one match for every mark, repeats included, because the views are counted from it. The
  // first group of a match is the title without its '#'.
  const marked = posts.flatMap(({ text }) => [...text.matchAll(/#([^#]+)#/g)])
  // A Set keeps the order of first appearance, so the ids follow the table from top to bottom:
  // '周末去哪儿' comes first and gets 1, '今晚的天空' gets 2. Moving rows can change them.
  const titles = [...new Set(marked.map(([, title]) => title!))]
  // Each mark counts for 37 views. '今天吃什么' stands in three posts and gets 111, '原创音乐' in one and
  // gets 37.
  const viewsOf = (title: string) => 37 * marked.filter(([, other]) => other === title).length
  // The ids are given here and not left to the database, because the links and `article_topics`
  // work them out again as place in `titles` plus one.
  db.insert(topics)
    .values(titles.map((title, i) => ({ id: i + 1, title, click_number: viewsOf(title) })))
    .run()

  // The table isn't in order of time. Inserting the oldest first lets the ids of new rows rise
  // with the time of writing.
  const byAge = posts.toSorted((one, other) => Number(other.hours) - Number(one.hours))
  for (const { author, hours, media, text: written, visibility } of byAge) {
    const [text = '', city] = written.split(' @')
    // Topic links are put in before the encoding, so their markup is encoded together with the
    // paragraph. The share number is the length of the text modulo 9: it lies between 0 and 8 and
    // is the same on every run, for instance 3 for '下班！'. `for_minors` needs three things at once:
    // no restricted visibility, one of the listed characters in the text and at least one medium.
    // '收工，拍一张海' with its picture passes, while a post about drawing without a picture doesn't.
    const { id } = db
      .insert(articles)
      .values({
        user_id: authors.get(author)!.id,
        createtime: now - Number(hours) * 3600,
        describe: htmlEncodeByRegExp(`<p>${text.replace(/#([^#]+)#/g, linkTopic)}</p>`),
        pic: media.split(' ').filter(Boolean).map(mediaOf),
        city,
        share_number: text.length % 9,
        is_all: Visibility[(visibility || 'everybody') as keyof typeof Visibility],
        for_minors: !visibility && /星|猫|狗|湖|海|山|画|修|花/.test(text) && media.trim() !== '',
      })
      .returning()
      .get()
    // Goes through the topics and not through the marks, so a topic marked twice in one post would
    // still be linked once. The '#' on both sides keeps a title from matching as an ordinary word.
    for (const [i, title] of titles.entries())
      if (text.includes(`#${title}#`))
        db.insert(article_topics)
          .values({ article_id: id, topic_id: i + 1 })
          .run()
  }

  // Called by `replace` for each mark, with the whole mark and the title inside it. The link shows
  // the mark with its '#', while the address carries the bare title.
  function linkTopic(mark: string, title: string) {
    // The title is sure to be found, since `titles` was gathered from the same texts with the same
    // pattern.
    const id = titles.indexOf(title) + 1
    // Encoding keeps Chinese characters, or an '&' in a title, from breaking the query.
    const address = `/pages/publish/topic?id=${id}&title=${encodeURIComponent(title)}`
    return `<a id="talk${id}" href="${address}" style="${topicStyle}">${mark}</a>`
  }
}

/** "evening-lake", "video:sunset-sail" or "sound:rain". */
function mediaOf(word: string): Media {
  // Reversed so that the name comes first whether or not there is a kind: 'video:sunset-sail'
  // gives 'sunset-sail' and 'video', while 'evening-lake' leaves `kind` undefined.
  const [name = '', kind] = word.split(':').toReversed()
  const picture = `pictures/${name}.jpg`
  // A video needs two files of the same name, the clip and a picture, which serves as both
  // `toppic` and `original`. The length is fixed at eight seconds, so it doesn't follow the clip.
  if (kind === 'video')
    return {
      type: 'video',
      value: `videos/${name}.mp4`,
      toppic: picture,
      original: picture,
      seconds: '00:00:08',
    }
  // Here the name is that of a sound, not of a picture; `soundOf` supplies the other fields.
  if (kind === 'sound') return { ...soundOf(name), toppic: '', original: '' }
  // Everything else ends up here, so a misspelt kind turns into a picture with the name after the
  // colon.
  return { type: 'img', value: picture, toppic: '', original: '', seconds: '' }
}

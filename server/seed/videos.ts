import { Mark } from '#contract/marks'
import type { Work } from '../database'
import { marks } from '../tables/marks'
import { keywords_of_videos, video_keywords, video_series, videos } from '../tables/videos'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'

/** Uploaded so many `hours` ago. `likes` and `saves` count who likes and who has collected it. */
const films = rowsOf('uploader hours film shape likes saves title keywords series describe')`
  yifan     | 720 | sunset-sail     | upright | 9  | 2 | 自己掌舵的傍晚   | 帆船 日落      |              | 七级风，满分夕阳。教练在旁边睡着了。
  azhou     | 610 | mountain-lake   | upright | 12 | 5 | 走了两天到的湖   | 徒步 旅行      |              | 不用说话，看一会儿就好。
  beichen   | 500 | night-sky       | upright | 14 | 8 | 零下十五度的银河 | 星空 露营      | 追星星的人   | 第一集：帐篷、极光和海上的月亮。
  zhizhi    | 410 | night-market    | square  | 7  | 3 | 今晚先吃哪一摊   | 美食 夜市      |              | 热干面之后，还有四家。
  beichen   | 330 | aurora          | upright | 16 | 9 | 极光只来了九秒   | 星空 旅行      | 追星星的人   | 第二集：等了三个晚上，手抖是因为冷。
  yuanyuan  | 290 | cat-and-dog     | square  | 18 | 4 | 橘子的新朋友     | 猫咪 狗狗      |              | 它们已经友好地互相看了一分钟，没有打架。
  azhou     | 240 | going-west      | wide    | 8  | 2 | 一路向西         | 旅行 公路      |              | 早上还在沙漠，晚上就见到了雪山。
  linxiaoxi | 190 | four-seasons    | upright | 15 | 7 | 同一片湖的四季   | 旅行 摄影      |              | 攒了一年的四张照片，连起来只有十几秒。
  beichen   | 150 | moonrise        | upright | 10 | 4 | 月亮从海上来     | 星空 大海      | 追星星的人   | 第三集：云走得很快，月亮不着急。
  aqi       | 110 | city-lights     | upright | 6  | 1 | 下班路上的天黑   | 城市 骑行      |              | 六点零一分出发，到家时灯全亮了。
  miantuan  | 80  | afternoon-tea   | square  | 13 | 6 | 甜食治百病       | 甜品 美食      |              | 奶茶、水果、蛋糕，顺序不能错。
  muqing    | 52  | palm-beach      | wide    | 9  | 3 | 三亚今天的风     | 大海 旅行      |              | 椰子树替我挥手，有人来找我玩吗？
  dapeng    | 27  | air-balloons    | upright | 11 | 2 | 体重没飘，人飘了 | 热气球 旅行    |              | 起飞前问了三遍限重。
  muzi      | 8   | sunset-together | upright | 17 | 9 | 背影也是合影     | 日落 摄影      |              | 洗照片那天，我在暗房里笑出了声
`

const shapes: Record<string, [width: number, height: number]> = {
  upright: [540, 960],
  wide: [720, 404],
  square: [640, 640],
}

/** The first has episodes already. */
const series = ['追星星的人', '一个人的厨房']

export function seedVideos({ db, now }: Work) {
  const people = peopleByName(db)
  const fans = [...people.values()]
  const shelves = series.map((name) => db.insert(video_series).values({ name }).returning().get())
  const names = [...new Set(films.flatMap(({ keywords }) => keywords.split(' ')))]
  const known = names.map((name) => db.insert(video_keywords).values({ name }).returning().get())
  const episodes = new Map<number, number>()

  for (const [i, { uploader, film, title, describe, ...row }] of films.entries()) {
    // Whoever has taken a sample account's name away has left the video to somebody else.
    const { id: user_id } = people.get(uploader) ?? fans[0]!
    const [video_width, video_height] = shapes[row.shape]!
    const shelf = shelves.find(({ name }) => name === row.series)
    if (shelf) episodes.set(shelf.id, (episodes.get(shelf.id) ?? 0) + 1)
    const { id: video_id } = db
      .insert(videos)
      .values({
        user_id,
        title,
        describe,
        video_width,
        video_height,
        approved: true,
        video_url: `videos/${film}.mp4`,
        video_image_url: `videos/${film}.jpg`,
        video_series_id: shelf?.id,
        sort_num: shelf ? episodes.get(shelf.id) : 0,
        createtime: now - Number(row.hours) * 3600,
      })
      .returning()
      .get()
    for (const [position, name] of row.keywords.split(' ').entries()) {
      const { id: keyword_id } = known.find((keyword) => keyword.name === name)!
      db.insert(keywords_of_videos).values({ video_id, keyword_id, position }).run()
    }
    for (const [classify, count] of [
      [Mark.likeVideo, row.likes],
      [Mark.collectVideo, row.saves],
    ] as const)
      for (const { id: user_id } of [...fans.slice(i), ...fans.slice(0, i)].slice(0, Number(count)))
        db.insert(marks).values({ user_id, classify, target_id: video_id, created_at: now }).run()
  }
}

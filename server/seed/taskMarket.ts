import { and, eq, inArray, notExists } from 'drizzle-orm'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { taskCategories, TaskOrderState, TaskState } from '#contract/taskMarket'
import { now as currentTime, startOfWeek } from '../clock'
import type { Database, Work } from '../database'
import { countOf } from '../queries'
import { userById } from '../rules/account/accounts'
import { hold } from '../rules/money/ledger'
import { holds } from '../tables/ledger'
import { task_earnings, task_orders, tasks } from '../tables/taskMarket'
import { rowsOf } from '../textTable'
import { recharge } from './money'
import type { Happening } from './past'
import { peopleByName } from './people'

/**
 * Published so many `hours` ago. Takers stand behind what has become of their orders: "+" done, "?" waits for the
 * publisher, "-" refused, and nothing while they are at it.
 */
const listed = rowsOf('publisher hours state category title number price people memo text takers')`
  muzi      | 700 | settled   | 其他任务 | 老相机故事征集 | 3   | 12   | 0 | 三百字以上       | 写一段家里老相机的故事，附一张照片，我会认真读完。     | +azhou +anan +nannan
  laowu     | 620 | closed    | 其他任务 | 给新茶取名     | 5   | 6    | 0 | 两到四个字       | 今年的白茶还没有名字，说出名字和理由。                 | +linxiaoxi +xiayu
  tangtang  | 540 | settled   | 分享转发 | 听歌写一句话   | 10  | 3    | 0 | 认真听完         | 听完我的新歌小样，写下第一句想到的话。                 | +xiayu +haoran +zhizhi +anan
  dapeng    | 500 | refused   | 高价任务 | 陪我减肥一年   | 1   | 900  | 0 | 长期             | 每天监督我晚饭只吃七分饱。                             |
  guoguo    | 460 | settled   | 其他任务 | 推荐重庆火锅   | 8   | 5    | 0 | 本地人优先       | 推荐一家不排队的火锅店，写清楚地址和必点的菜。         | +azhou +yuanyuan +tangtang
  azhou     | 300 | published | 多天任务 | 七天早起打卡   | 30  | 8    | 0 | 连续七天         | 连续七天六点半前起床，每天拍一张窗外。中间断了也可以说明原因。 | +aqi +xiaoman ?zhizhi haoran
  linxiaoxi | 280 | published | 其他任务 | 拍一张你的桌子 | 50  | 2    | 0 | 不用收拾         | 拍下现在的书桌，不用收拾，越真实越好。图片和一句话就行。 | +kaikai +anan ?muzi -haoran nannan
  anan      | 260 | published | 关注投票 | 帮头像选颜色   | 40  | 1    | 0 | 一分钟           | 三张配色选一张，告诉我为什么。选完截图。               | +linxiaoxi ?xiayu miantuan
  yifan     | 240 | published | 电商     | 防晒衣真实评价 | 10  | 15   | 0 | 买过的来         | 最近买过防晒衣的朋友，说说袖口和透气，附实物图。       | muqing
  miantuan  | 220 | published | 其他任务 | 甜品名字二选一 | 60  | 1    | 0 | 十秒钟           | 桂花云朵，还是云朵桂花？选一个，说一个理由。           | +yuanyuan +zhizhi +guoguo
  nannan    | 210 | published | 分享转发 | 读一首诗给我听 | 12  | 10   | 0 | 有声音           | 录一首短诗，不用标准，用你自己的口音。                 | +xiayu ?tangtang
  shanfeng  | 200 | published | 高价任务 | 院子改造方案   | 2   | 300  | 0 | 附草图           | 大理的小院，想加一处能躲雨的地方。要草图和大概预算。   | jiangnan
  xiaoman   | 190 | published | 多天任务 | 种一盆薄荷     | 20  | 18   | 0 | 十四天           | 从种子开始，第三天、第七天、第十四天各拍一张。         | aqi miantuan
  beichen   | 180 | published | 其他任务 | 找银河照片     | 6   | 20   | 0 | 本人拍摄         | 想收集不同城市能看到的银河，请附时间和地点。           | +shanfeng
  chenmo    | 170 | published | 高价任务 | 贝斯线试奏     | 3   | 120  | 0 | 会弹就行         | 给八小节的鼓写一段贝斯，录音发我，采用另有感谢。       |
  dalei     | 160 | published | 其他任务 | 球场灯光调查   | 25  | 3    | 0 | 青岛             | 你家附近的球场晚上几点关灯？写球场名字和时间。         | +yifan
  zhizhi    | 150 | published | 关注投票 | 热干面加不加醋 | 100 | 1    | 0 | 武汉人请冷静     | 投一票，再说说你是哪里人。                             | +guoguo +dapeng +laowu
  jiangnan  | 140 | published | 电商     | 钱包走线挑错   | 10  | 12   | 0 | 眼神好           | 放大看图，找出三处走线不直的地方。                     | ?muzi
  kaikai    | 135 | waiting   | 下载注册 | 小程序内测     | 20  | 5    | 0 | 安卓优先         | 打开记账小程序，记三笔账，把卡住的地方截图给我。       |
  yuanyuan  | 130 | published | 其他任务 | 猫咪表情包配字 | 30  | 2    | 1 | 可以多接         | 给橘子的照片配一句话，好笑的我会收进表情包。           | +anan +haoran +kaikai
  haoran    | 120 | published | 其他任务 | 失眠时做什么   | 40  | 2    | 0 | 说真话           | 写下你睡不着时会做的一件事，我想做一张清单。           | +xiayu +laowu
  aqi       | 110 | published | 多天任务 | 骑行上班五天   | 15  | 25   | 0 | 工作日           | 连续五个工作日骑车上班，附每天的路线截图。             | kaikai
  xiayu     | 100 | published | 分享转发 | 雨声录音交换   | 20  | 4    | 2 | 每天一次         | 录十秒你那里的雨声，写上城市。                         | +nannan
  muqing    | 96  | published | 其他任务 | 潜水问题收集   | 30  | 3    | 0 | 没潜过也行       | 写一个你一直想问但没问的潜水问题。                     | +linxiaoxi ?yifan
  laowu     | 90  | published | 其他任务 | 茶馆背景音乐   | 10  | 8    | 0 | 三首             | 推荐三首适合下午三点的曲子。                           | +tangtang
  muzi      | 84  | published | 其他任务 | 胶卷品牌回忆   | 15  | 5    | 0 | 八零九零         | 还记得家里用过什么胶卷吗？画下包装颜色也算。           |
  guoguo    | 78  | published | 高价任务 | 火锅底料盲测   | 4   | 60   | 0 | 会寄样品         | 四种底料，按辣度排序，写下感受。                       | zhizhi
  tangtang  | 72  | published | 分享转发 | 给副歌填词     | 8   | 30   | 0 | 四句             | 旋律在我的说说里，填四句，押不押韵都行。               | ?nannan
  kaikai    | 66  | published | 下载注册 | 网页兼容测试   | 20  | 6    | 0 | 旧手机           | 用三年以上的旧手机打开网页，截图首页。                 | +dapeng
  anan      | 60  | published | 高价任务 | 当一次模特     | 3   | 88   | 0 | 侧脸             | 拍一张自然光下的侧脸，我会画成头像送你。               | linxiaoxi
  miantuan  | 54  | published | 其他任务 | 试吃员日记     | 6   | 16   | 0 | 苏州             | 到店试吃两款新品，写一百字，不许只写好吃。             |
  azhou     | 48  | published | 其他任务 | 徒步装备避坑   | 20  | 4    | 0 | 踩过坑           | 写一件买了后悔的装备和原因。                           | +beichen +shanfeng
  nannan    | 42  | published | 其他任务 | 书店地图       | 50  | 3    | 0 | 小店优先         | 推荐一家你城市的小书店，附门口照片。                   | +xiaoman
  dapeng    | 36  | published | 多天任务 | 陪跑三公里     | 10  | 9    | 2 | 每天一次         | 跑三公里，截图配速，慢也没关系。                       | dalei
  yifan     | 30  | published | 其他任务 | 帆船起名       | 30  | 2    | 0 | 中文             | 给一条六米的小帆船起名字。                             | +muqing
  xiaoman   | 24  | published | 其他任务 | 阳台朝向调查   | 60  | 1    | 0 | 十秒             | 你家阳台朝哪边，种了什么？                             |
  beichen   | 18  | published | 其他任务 | 高原零食推荐   | 12  | 5    | 0 | 包装不胀袋       | 推荐一种带上高原不会爆开的零食。                       |
  linxiaoxi | 12  | published | 关注投票 | 插画封面二选一 | 80  | 1    | 0 | 凭直觉           | 左边安静，右边热闹，选一张。                           | +azhou
  jiangnan  | 6   | waiting   | 其他任务 | 皮具课体验官   | 4   | 50   | 0 | 温州             | 来工作室上一节课，做一个卡包带走，写下哪一步最难。     |
  dalei     | 3   | waiting   | 其他任务 | 周六约球       | 7   | 2    | 0 | 三缺七           | 下午三点，老地方，打满一小时就算完成。                 |
`

const orderStates: Record<string, number> = {
  '+': TaskOrderState.done,
  '?': TaskOrderState.proven,
  '-': TaskOrderState.refused,
}
/** What people say to what they have done. */
const photographed = ['拍好了，光线有点暗', '拍了三张，挑了张清楚的', '图在上面', '拍好啦，不行我再拍']
const finished = ['写完了，有点长', '弄好了，你看看', '好了', '做完啦，有问题喊我']
const written = (text: string) => htmlEncodeByRegExp(`<p>${text}</p>`)

export function seedTaskMarket({ db, now }: Work) {
  const people = peopleByName(db)
  for (const [i, row] of listed.entries()) {
    const publisher = people.get(row.publisher)
    if (!publisher) continue
    const takers = row.takers.split(' ').flatMap((word) => people.get(word.replace(/^\W/, '')) ?? [])
    const marks = row.takers.split(' ').filter((word) => people.has(word.replace(/^\W/, '')))
    const createtime = now - Number(row.hours) * 3600
    const [price, task_number] = [Math.round(Number(row.price) * 100), Number(row.number)]
    const state = TaskState[row.state as keyof typeof TaskState]
    const settlement_time = state > TaskState.published ? createtime + 86_400 * 3 : now + 86_400 * (10 + i)
    const task_code = `${createtime}${100_000_000 + i}`
    const task = db
      .insert(tasks)
      .values({
        task_code,
        user_id: publisher.id,
        price,
        task_number,
        state,
        createtime,
        settlement_time,
        task_title: row.title,
        category_memo: row.memo,
        grant_number: takers.length,
        category_id: taskCategories.find(({ name }) => name === row.category)!.id,
        use_devices: 0,
        people_type: Number(row.people),
        task_direction: written(row.text),
        due_at: state === TaskState.published ? settlement_time : 0,
      })
      .returning()
      .get()
    const proofs = /[拍照图]/.test(row.text) ? photographed : finished
    for (const [j, taker] of takers.entries()) {
      const order_state = orderStates[marks[j]![0]!] ?? TaskOrderState.taken
      db.insert(task_orders)
        .values({
          order_sn: `${createtime + 3600}${200_000_000 + i * 100 + j}`,
          task_id: task.id,
          user_id: taker.id,
          state: order_state,
          sort_num: j + 1,
          taken_at: createtime + 3600,
          apply_number: order_state === TaskOrderState.taken ? 3 : 2,
          illustrate: order_state === TaskOrderState.taken ? '' : written(proofs[(i + j) % proofs.length]!),
          reasons: order_state === TaskOrderState.refused ? written('图片有点模糊，麻烦重新拍一张。') : '',
        })
        .run()
    }
  }

  // The week has already begun for some.
  const best = [1260, 880, 640, 420, 300, 250, 180, 120, 90, 60, 30, 20]
  const earners = 'azhou xiayu anan zhizhi linxiaoxi nannan muqing kaikai xiaoman haoran guoguo tangtang'
  for (const [i, name] of earners.split(' ').entries()) {
    const user = people.get(name)
    if (user)
      db.insert(task_earnings)
        .values({ week: startOfWeek(now), user_id: user.id, cents: best[i]! * 10, orders: 12 - i })
        .run()
  }
}

/** Lets people pay for what their tasks may still cost them. */
export function taskMoney(db: Database): Happening[] {
  const paid = db
    .select()
    .from(holds)
    .where(and(eq(holds.reason, 'task'), eq(holds.subject, tasks.task_code)))
  const isOpen = inArray(tasks.state, [TaskState.waiting, TaskState.published])
  return db
    .select()
    .from(tasks)
    .where(and(isOpen, notExists(paid)))
    .all()
    .map((task) => ({
      minutes: (currentTime() - task.createtime) / 60,
      happen(work) {
        const done = and(eq(task_orders.task_id, task.id), eq(task_orders.state, TaskOrderState.done))
        const cents = task.price * (task.task_number - countOf(db, task_orders, done))
        const from = userById(db, task.user_id)
        recharge(work, from, cents)
        hold(work, {
          from,
          cents,
          reason: 'task',
          subject: task.task_code,
          memo: `发布任务：${task.task_title}`,
        })
      },
    }))
}

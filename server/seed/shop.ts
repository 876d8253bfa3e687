import { rewardTaskCost } from '#contract/shop/rewardTasks'
import type { Work } from '../database'
import { newTradeNumber } from '../rules/money/ledger'
import { applyForPayout, placeShopOrder, savePaymentCode } from '../rules/shop/rebates'
import { proveRewardTask, publishRewardTask, takeRewardTask } from '../rules/shop/rewardTasks'
import { shops } from '../shop/catalogue'
import type { ShopKey } from '../shop/goods'
import type { User } from '../tables/users'
import { rowsOf } from '../textTable'
import { answer, recharge } from './money'
import { type Happening, relive } from './past'
import { peopleByName } from './people'

/** Bought so many `days` ago. The `steps` are what the operator has said since: yes, or why not. */
const orders = rowsOf('buyer shop goods days steps')`
  linxiaoxi | pdd | headphones-1       | 40 | yes yes
  linxiaoxi | tb  | summer-dress-1     | 33 | yes yes
  linxiaoxi | jtt | suitcase-1         | 27 | yes yes
  linxiaoxi | tb  | camera-1           | 22 | yes yes
  linxiaoxi | pdd | strawberries-1     | 12 | 买家退货
  linxiaoxi | jtt | coffee-1           | 9  | 订单已取消
  linxiaoxi | tb  | lipstick-1         | 6  | yes
  linxiaoxi | pdd | potted-plant-1     | 4  | yes
  linxiaoxi | jtt | books-1            | 1  |
  azhou     | jtt | tent-1             | 24 | yes yes
  azhou     | pdd | hiking-boots-1     | 15 | yes yes
  miantuan  | tb  | cookies-1          | 14 | yes yes
`

const payouts = rowsOf('earner money days accept')`
  linxiaoxi | 20 | 14 | yes
  linxiaoxi | 25 | 7  | 收款码不清晰
`

const tasks = rowsOf('publisher category price places days period picture title steps proof message')`
  laowu     | 1 | 0.8 | 30  | 9 | 3 | coffee-break  | 关注老吴的茶馆   | 在“推荐朋友”里搜索“老吴的茶馆”，点关注。            | 截图里能看到“已关注”。         |
  anan      | 4 | 0.5 | 100 | 8 | 2 | snow-peaks    | 说说第一印象     | 看看我的主页，说说第一印象。                         | 截图里能看到我的主页。         | 你的第一印象
  muzi      | 3 | 2   | 20  | 7 | 4 | city-evening  | 胶片相机小调查   | 回答三个问题：你用过胶片吗？拍过什么？还想拍什么？   | 三个问题都要回答。             | 三个回答
  jiangnan  | 5 | 3   | 10  | 6 | 5 | packed        | 给主页写评价     | 看看我的主页，说说第一印象，好坏都行。               | 至少三十个字，截图留言。       | 你的评价
  kaikai    | 2 | 5   | 15  | 5 | 4 | game-on       | 试玩三消小游戏   | 在首页点“休闲玩”，玩一局，记下分数。                 | 结算页面的截图，能看到分数。   | 你的分数
  xiaoman   | 6 | 1.5 | 12  | 4 | 3 | summer-fruit  | 晒晒你的阳台     | 拍一张阳台或窗台的照片，有植物就更好。               | 照片清楚，是自己拍的。         |
  tangtang  | 4 | 0.6 | 50  | 3 | 2 | my-music      | 帮我选下一首歌   | 听听我的声音介绍，从海边、老街、夏夜里选一个主题。   | 写出你选的主题。               | 你选的主题
  shanfeng  | 3 | 2.5 | 8   | 2 | 6 | mountain-lake | 大理旅行问卷     | 写下你最想去的季节，想住几天，最在意住处的哪一点。   | 三点都要写到。                 | 三个回答
  nannan    | 6 | 1   | 20  | 1 | 3 | quiet-evening | 读一首诗给我听   | 选一首短诗，大声读一遍，把诗名告诉我。               | 写出诗名和最喜欢的一句。       | 诗名和一句诗
`

const takers = rowsOf('taker task days proof accept')`
  linxiaoxi | 关注老吴的茶馆 | 8 | 已经关注啦，茶馆的照片真好看。 | yes
  linxiaoxi | 胶片相机小调查 | 6 | 用过，拍过海，还想拍雪。       | yes
  linxiaoxi | 晒晒你的阳台   | 3 | 只有一盆快枯的薄荷。           | 照片里看不到阳台
  linxiaoxi | 大理旅行问卷   | 1 |
  haoran    | 关注老吴的茶馆 | 7 | 关注了。                       | yes
  guoguo    | 说说第一印象   | 7 | 感觉很会画猫                   | yes
`

/** What the sample people have bought by their own links, and the small tasks that they have offered one another. */
export function seedShopping(work: Work) {
  const people = peopleByName(work.db)
  /** Whoever has taken a sample account's name away does nothing here. */
  const by = (username: string, days: string, happen: (work: Work, user: User) => void): Happening[] => {
    const user = people.get(username)
    return user ? [{ minutes: Number(days) * 24 * 60, happen: (work) => happen(work, user) }] : []
  }
  /** "yes", or why not. */
  const hear = (work: Work, verdict: string) =>
    answer(work, verdict === 'yes', verdict === 'yes' ? '' : verdict)
  const published = new Map<string, number>()

  relive(work, [
    ...orders.flatMap(({ buyer, shop, goods, days, steps }) =>
      by(buyer, days, (work, { id }) => {
        const key = shop as ShopKey
        placeShopOrder(work, id, key, shops[key].find(goods)!, newTradeNumber(work))
        for (const step of steps.split(' ').filter(Boolean)) hear(work, step)
      }),
    ),
    ...payouts.flatMap(({ earner, money, days, accept }) =>
      by(earner, days, (work, user) => {
        const code = { wechat: earner, mobile: user.mobile ?? '', picture: 'pictures/payment-code.jpg' }
        savePaymentCode(work.db, user, code)
        applyForPayout(work, user, money)
        if (accept) hear(work, accept)
      }),
    ),
    ...tasks.flatMap(({ publisher, places, picture, days, ...task }) =>
      by(publisher, days, (work, user) => {
        const [price, number] = [Number(task.price), Number(places)]
        recharge(work, user, rewardTaskCost({ price, number }))
        const pictures = [`pictures/${picture}.jpg`]
        const id = publishRewardTask(work, user, {
          title: task.title,
          type_id: task.category,
          price,
          number,
          message: task.message,
          task_remark: task.steps,
          task_pics: pictures,
          checkout_remark: task.proof,
          checkout_pics: pictures,
          date_type: task.period,
          task_link: '',
          percent_type: 1,
          device_type: ['1', '2'],
        })
        published.set(task.title, id)
      }),
    ),
    ...takers.flatMap(({ taker, task, days, proof, accept }) =>
      by(taker, days, (work, user) => {
        const id = published.get(task)
        if (!id) return
        takeRewardTask(work, user, id)
        if (proof) proveRewardTask(work, user, id, { message: proof, pictures: [] })
        if (accept) hear(work, accept)
      }),
    ),
  ])
}

/*
 * Replays orders between buyers and mentors from a table, each as a chain of happenings half an
 * hour apart. The steps go through the same rule functions for ordering, paying, answering and
 * rating, so their effects follow from the rules. The functions of one row share the variable
 * `order`, which the first of them fills. Mentors with an offered card and the rating tags must be
 * in place before the happenings run.
 */
import { and, eq, inArray } from 'drizzle-orm'
import { MentorState } from '#contract/mentors'
import type { Database, Work } from '../database'
import { cardsWithGames } from '../rules/gameCards'
import { membership, openConversation } from '../rules/chat/conversations'
import { markRead } from '../rules/chat/letters'
import { orderByCode, takeStep } from '../rules/mentors/mentorOrders'
import { orderService } from '../rules/mentors/ordering'
import { rate } from '../rules/mentors/ratings'
import { confirmPayment } from '../rules/money/payments'
import { game_cards } from '../tables/games'
import { type MentorOrder, mentors, rating_tags } from '../tables/mentors'
import { rowsOf } from '../textTable'
import type { Happening } from './past'
import { peopleByName } from './people'

/** Ordered so many `minutes` ago, with half an hour between the steps since. */
const orders = rowsOf('buyer mentor minutes number remark steps skill service voice tags')`
  linxiaoxi | dalei  | 17300 | 2 | 我连运球都不会，请温柔一点。 | accept complete rate | 4.5 | 5   | 4   | 有耐心 准时
  haoran    | kaikai | 12900 | 2 | 困了就挂机，先说好。         | accept complete rate | 5   | 4   | 4.5 | 技术好 不甩锅
  kaikai    | dalei  | 11600 | 3 |                              | accept complete rate | 4   | 4.5 | 4.5 | 有耐心
  linxiaoxi | anan   | 8700  | 2 | 想学怎么当预言家。           | accept complete rate | 4   | 5   | 5   | 声音好听 有耐心
  linxiaoxi | kaikai | 6100  | 1 | 临时加班，下次再约。         | cancel
  dapeng    | dalei  | 4400  | 1 | 输了算减肥。                 | accept complete rate | 5   | 5   | 4   | 技术好 有耐心
  dalei     | kaikai | 2900  | 2 |                              | accept complete rate | 4.5 | 4   | 4   | 不甩锅
  azhou     | kaikai | 2600  | 1 | 山里信号不好，随缘。         | refuse
  guoguo    | anan   | 1500  | 2 |                              | cancel
  linxiaoxi | kaikai | 1300  | 2 | 带我上一次黄金就行。         | accept complete
  xiaoman   | guoguo   | 5800 | 1 | 我开车很慢。                 | accept complete rate | 5   | 4.5 | 5   | 有耐心
  jiangnan  | yifan    | 5500 | 2 |                              | accept complete rate | 4.5 | 5   | 4.5 | 技术好
  tangtang  | zhizhi   | 5300 | 1 | 想养一只会唱歌的。           | accept complete rate | 5   | 5   | 5   | 声音好听 有耐心
  miantuan  | yuanyuan | 5100 | 1 |                              | accept complete rate | 4   | 5   | 4.5 | 准时
  shanfeng  | beichen  | 4800 | 2 | 晚上信号好一点。             | accept complete rate | 5   | 4.5 | 4.5 | 技术好 不甩锅
  laowu     | muzi     | 4500 | 1 | 年纪大了，下慢点。           | accept complete rate | 4.5 | 5   | 4   | 有耐心
  jiangnan  | xiayu    | 4100 | 1 |                              | accept complete rate | 5   | 4   | 5   | 声音好听
  xiaoman   | nannan   | 3700 | 1 | 我不会说谎，怎么办。         | accept complete rate | 4.5 | 5   | 5   | 声音好听 有耐心
  azhou     | dalei  | 190   | 3 | 练一下三分。                 | accept
  haoran    | anan   | 35    | 1 | 今晚不困，来一局。
`

/** What people have ordered of the mentors, and what has become of it. */
export function mentorOrders(db: Database): Happening[] {
  const people = peopleByName(db)
  return orders.flatMap(({ minutes, remark, steps, tags, ...row }) => {
    const [buyer, mentor] = [people.get(row.buyer)!, people.get(row.mentor)!]
    // Says who takes which step: the mentor accepts or refuses, the buyer completes or cancels.
    const actors = { accept: mentor, refuse: mentor, complete: buyer, cancel: buyer }
    // Filled by `begin` and read by `goOn` and `end`. That holds because `relive` runs the oldest
    // happening first and `begin` has the greatest age of its row. It stays a snapshot from just
    // after the payment, so later steps use only its code and category, not its state.
    let order: MentorOrder

    function begin(work: Work) {
      // Takes the first offered card of the mentor. The seeded offers name each mentor once, so
      // there the choice is clear; a mentor without an offer makes this throw.
      const { card } = cardsWithGames(db)
        .where(and(eq(game_cards.user_id, mentor.id), eq(mentors.state, MentorState.offered)))
        .get()!
      const wish = { card_id: card.id, type: 0, number: Number(row.number), remark, pay_type: 1 }
      const order_code = orderService(work, buyer, wish)
      // The order is paid before it is read back, so `order` shows it as it is after payment.
      confirmPayment(work, order_code)
      order = orderByCode(db, order_code)!
    }

    // Once the step is taken, whoever took it has the chat marked as read, including what the step
    // itself may have posted. The other side's unread letters are left alone.
    function goOn(work: Work, step: keyof typeof actors) {
      takeStep(work, actors[step], order.order_code, step)
      const { session_code } = openConversation(work, buyer, mentor)
      markRead(db, membership(db, actors[step], session_code))
    }

    function end(work: Work) {
      // The category is needed because every game has tags with the same titles: '有耐心' alone would
      // match one row for each game. Titles that match nothing are left out. Rows without 'rate'
      // lack these cells, which does no harm as `end` is not scheduled for them.
      const chosen = and(
        eq(rating_tags.category_id, order.category_id),
        inArray(rating_tags.title, tags.split(' ')),
      )
      rate(work, buyer, order.order_code, {
        tags: db
          .select()
          .from(rating_tags)
          .where(chosen)
          .all()
          .map(({ id }) => id),
        technical_average_score: Number(row.skill),
        service_average_score: Number(row.service),
        sound_average_score: Number(row.voice),
      })
    }

    // Splitting an empty cell gives one empty string; the filter removes it, so the row without
    // steps consists of `begin` alone. The cast checks nothing, so a step must be spelt like a key
    // of `actors`, or 'rate'.
    const since = steps.split(' ').filter(Boolean) as (keyof typeof actors | 'rate')[]
    // The place in the chain sets the time. The first row starts at 17300 minutes, is accepted at
    // 17270, completed at 17240 and rated at 17210. A row's `minutes` must be at least 30 times
    // its number of steps, or the last ones fall in the future.
    return [begin, ...since.map((step) => (step === 'rate' ? end : (work: Work) => goOn(work, step)))].map(
      (happen, place) => ({ minutes: Number(minutes) - 30 * place, happen }),
    )
  })
}

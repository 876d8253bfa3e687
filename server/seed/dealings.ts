/*
 * Replays a table of payments, gifts and withdrawals through the same rules that the rest of the
 * server offers, instead of inserting rows by hand. Each row becomes a timeline entry; when it
 * runs, the names are turned into users and the word in the `deed` column picks a function from
 * `ways`. Spending by anybody but `linxiaoxi` is covered by a recharge just before it. For
 * `linxiaoxi` the rows themselves must bring in enough before they spend, so their hours and
 * amounts depend on one another.
 */
import { asc, eq } from 'drizzle-orm'
import { PayoutType } from '#contract/withdrawals'
import type { Work } from '../database'
import { giftScenes, giveGift } from '../rules/gifts'
import { submitIdentity } from '../rules/account/identities'
import { book } from '../rules/money/ledger'
import { encipher } from '../rules/account/passwords'
import { collectStars } from '../rules/stars/dailyTasks'
import { addPayoutAccount, payoutAccounts, withdraw } from '../rules/money/withdrawals'
import { articles } from '../tables/posts'
import { gifts } from '../tables/gifts'
import type { Reason } from '../tables/ledger'
import type { User } from '../tables/users'
import { rowsOf } from '../textTable'
import { answer, recharge } from './money'
import type { Happening } from './past'
import { peopleByName } from './people'

/** Done so many `hours` ago. `number` counts star coins, or gifts; `other` gets them, if anybody does. */
const deeds = rowsOf('hours who deed number other words')`
  840 | linxiaoxi | prove      |      |           |
  830 | linxiaoxi | recharge   | 100  | linxiaoxi |
  812 | linxiaoxi | gift       | 1    | nannan    | heart
  764 | linxiaoxi | task       | 15   | muzi      | 完成任务：修一张逆光的照片
  741 | azhou     | red_packet | 8.88 | linxiaoxi | 红包：恭喜发财，大吉大利
  700 | linxiaoxi | gift       | 1    | azhou     | beer
  700 | linxiaoxi | collect    | 4    |           |
  655 | linxiaoxi | call       | 6    | yifan     | 语音通话
  610 | yuanyuan  | gift       | 2    | linxiaoxi | balloon
  566 | xiaoman   | task       | 20   | linxiaoxi | 完成任务：写一段阳台番茄的故事
  520 | linxiaoxi | withdraw   | 30   |           |
  470 | linxiaoxi | red_packet | 6.66 | yuanyuan  | 红包：给橘子买罐头
  430 | linxiaoxi | recharge   | 50   | linxiaoxi |
  402 | shanfeng  | gift       | 5    | linxiaoxi | lollipop
  377 | linxiaoxi | gift       | 1    | anan      | cake
  377 | linxiaoxi | collect    | 4    |           |
  311 | aqi       | task       | 12   | linxiaoxi | 完成任务：推荐三家安静的咖啡馆
  286 | linxiaoxi | recharge   | 20   | tangtang  |
  240 | laowu     | red_packet | 5.2  | linxiaoxi | 红包：请你喝茶
  215 | linxiaoxi | call       | 3    | nannan    | 语音通话
  190 | azhou     | gift       | 1    | linxiaoxi | bear
  166 | linxiaoxi | refused    | 10   |           | 收款账户姓名不一致
  140 | linxiaoxi | task       | 10   | aqi       | 完成任务：周末帮忙取一束花
  98  | miantuan  | gift       | 9    | linxiaoxi | rose
  61  | muqing    | gift       | 1    | linxiaoxi | balloon
  44  | anan      | gift       | 2    | linxiaoxi | heart
  33  | laowu     | gift       | 9    | linxiaoxi | rose
  27  | linxiaoxi | gift       | 1    | miantuan  | bear
  27  | linxiaoxi | collect    | 4    |           |
  20  | miantuan  | recharge   | 100  | miantuan  |
  19  | dapeng    | gift       | 1    | linxiaoxi | cake
  8   | tangtang  | gift       | 1    | linxiaoxi | fireworks
`

/**
 * What `number` and `words` mean depends on the deed: coins and a memo for a red packet, a count
 * and a gift id for a gift, a task's number for `collect`. Rows without a second person have no
 * user in `other`, in spite of its type, so `prove`, `collect` and the withdrawals leave it alone.
 */
interface Deed {
  who: User
  other: User
  number: number
  words: string
}

/** The one whose history this is has star coins. All others buy just those that they need. */
function afford(work: Work, who: User, cents: number) {
  // Exactly the amount about to be spent, so it has to run before the booking.
  if (who.username !== 'linxiaoxi') recharge(work, who, cents)
}

/** Several at once are for the receiver's first post. */
function give(work: Work, { who: from, other: to, number, words: gift_id }: Deed) {
  const { db } = work
  // For gifts `words` holds the gift's id, so the gifts must be seeded first. The price is in
  // cents.
  const { price } = db.select().from(gifts).where(eq(gifts.gift_id, gift_id)).get()!
  // Without any post this is undefined, which matters only for several gifts at once, where its id
  // is needed.
  const post = db
    .select()
    .from(articles)
    .where(eq(articles.user_id, to.id))
    .orderBy(asc(articles.createtime))
    .limit(1)
    .get()
  // The 5 lollipops from `shanfeng` go to the first post of `linxiaoxi` and cost 5 × 200 = 1000
  // cents; a single gift goes to the profile.
  const place =
    number > 1 ? { scene: giftScenes.post, scene_id: String(post!.id) } : { scene: giftScenes.profile }
  afford(work, from, price * number)
  giveGift(work, { from, to, gift_id, number, ...place })
}

/**
 * Fixes the reason first and returns the function for the rows, so tasks and red packets share one
 * way of booking.
 */
const pay =
  (reason: Reason) =>
  (work: Work, { who: from, other: to, number, words: memo }: Deed) => {
    // Decimal fractions are not exact in floating point, so the product is rounded to whole cents:
    // 8.88 becomes 888.
    const cents = Math.round(number * 100)
    afford(work, from, cents)
    book(work, { from, to, cents, reason, memo })
  }

const withdrawal =
  (accept: boolean) =>
  (work: Work, { who, number: money, words }: Deed) => {
    // Uses the nickname that `prove` handed in as the name on the card.
    const account = { type: PayoutType.alipay, wechat_name: who.nickname, account_number: who.openid }
    addPayoutAccount(work, who, account)
    // `money` goes in as it stands in the table, 30 for 30 coins, while the other deeds are turned
    // into cents.
    withdraw(work, who, { oid: payoutAccounts(work.db, who)[0]!.id, money })
    // Decided at once. For a refusal `words` carries the reason.
    answer(work, accept, words)
  }

/**
 * The keys are the words of the `deed` column, so a new word there needs an entry here. A call is
 * booked with `other` but without `to`: 6 coins leave the caller as 600 cents and nobody receives
 * them.
 */
const ways = {
  prove(work: Work, { who }: Deed) {
    const photos = { front_card: who.avatar, back_card: who.avatar }
    // Name and number are enciphered before they are handed in; the avatar stands in for both
    // sides of the card.
    const card = { card_name: encipher(who.nickname), card_number: encipher('330106200001011234') }
    submitIdentity(work, who, { ...card, ...photos })
    answer(work, true)
  },
  // `who` pays and `other` receives: 20 coins from `linxiaoxi` for `tangtang` are 2000 cents.
  recharge: (work: Work, { who, other, number }: Deed) => recharge(work, who, number * 100, other),
  gift: give,
  /** The stars for a daily task, by its number. */
  collect: (work: Work, { who, number }: Deed) => collectStars(work, who, number),
  /** The service keeps it. */
  call: (work: Work, { who: from, other, number, words: memo }: Deed) =>
    book(work, { from, other, cents: number * 100, reason: 'call', memo }),
  task: pay('task'),
  red_packet: pay('red_packet'),
  withdraw: withdrawal(true),
  refused: withdrawal(false),
}

/** How one of the sample people has earned and spent star coins. */
export const dealings = (): Happening[] =>
  deeds.map(({ hours, who, deed, number, other, words }) => ({
    minutes: Number(hours) * 60,
    // Users are read anew for each deed. The cast hides typing mistakes: an unknown deed fails
    // only here, when it runs.
    happen(work) {
      const people = peopleByName(work.db)
      ways[deed as keyof typeof ways](work, {
        who: people.get(who)!,
        other: people.get(other)!,
        number: Number(number),
        words,
      })
    },
  }))

/*
 * Makes mentors out of sample players and gives every game its rating tags. For each offer it
 * finds the player's card for that game, credits the player, pays the fee for the card and then
 * fills in the mentor row. Users, games and game cards must exist beforehand. The orders of the
 * sample world build on both results: they look for an offered card and find tags by title.
 */
import { and, eq } from 'drizzle-orm'
import { MentorState } from '#contract/mentors'
import type { Work } from '../database'
import { book } from '../rules/money/ledger'
import { payFee } from '../rules/mentors/mentors'
import { game_cards, games } from '../tables/games'
import { mentors, rating_tags } from '../tables/mentors'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'
import { soundOf } from './sounds'

/** Prices are whole star coins; pictures are those of the sample world. */
const offers = rowsOf('player game price day_price picture voice describe')`
  dalei    | 街头扣篮 | 10 | 120 | match-day       | stroll   | 全明星带练，三分不准但会教。
  kaikai   | 星海对决 | 15 | 160 | game-on         | rain     | 辅助位，不背锅也不甩锅。
  anan     | 月夜狼人 | 8  | 90  | friday-night    | morning  | 盘逻辑不伤和气，新手友好。
  guoguo   | 极速弯道 | 6  | 70  | city-evening    | stroll   | 漂移教学，弯道不减速，火锅不加辣。
  zhizhi   | 萌宠小镇 | 5  | 50  | good-dog        | morning  | 陪你种菜喂仓鼠，早起收菜我最行。
  yifan    | 极速弯道 | 9  | 100 | sunset-sail     | seaside  | 看风向，也看路线，带你跑进前三。
  yuanyuan | 萌宠小镇 | 6  | 60  | my-cat          | campfire | 橘子监工，十二级小镇抄作业。
  beichen  | 荒岛求生 | 12 | 130 | camp            | campfire | 夜里也能看见人，跟着我别乱跑。
  muqing   | 荒岛求生 | 10 | 110 | blue-sea        | seaside  | 不慌不抢，先教你活下来。
  muzi     | 自走棋盘 | 8  | 80  | coffee-break    | rain     | 慢慢下，每一步都讲清楚。
  dapeng   | 街头扣篮 | 5  | 60  | burger-time     | stroll   | 篮板归我，投篮归你。
  xiayu    | 星海对决 | 12 | 130 | rose-sea        | seaside  | 中路法师，说话小声，打得很凶。
  nannan   | 月夜狼人 | 7  | 80  | quiet-evening   | morning  | 发言像念诗，票型记得很清楚。
`

/**
 * Titles are parted by single spaces, so a title can't contain one. The sample orders name these
 * same words in their ratings; a title changed here must be changed there too, or it silently
 * drops out of the rating.
 */
const tags = rowsOf('type titles')`
  0 | 有耐心 技术好 声音好听 准时 不甩锅
  1 | 中规中矩 话有点少
  2 | 迟到了 不太认真
`

/**
 * Repeats the whole list for each game, nine rows apiece, because a tag belongs to one category.
 * Without games it inserts nothing.
 */
export function seedRatingTags({ db }: Work) {
  for (const { id: category_id } of db.select().from(games).all())
    for (const { type, titles } of tags)
      for (const title of titles.split(' '))
        db.insert(rating_tags)
          .values({ category_id, type: Number(type), title })
          .run()
}

export function seedMentors(work: Work) {
  const { db, now } = work
  const people = peopleByName(db)
  const categories = new Map(
    db
      .select()
      .from(games)
      .all()
      .map(({ id, title }) => [title, id]),
  )
  // Finds the one card that joins this player to this game. With no such card the result is
  // undefined, and taking `id` from it below throws.
  const cardOf = (player: string, game: string) =>
    db
      .select()
      .from(game_cards)
      .where(
        and(
          eq(game_cards.user_id, people.get(player)!.id),
          eq(game_cards.category_id, categories.get(game)!),
        ),
      )
      .get()!

  // `offer` keeps the remaining cells, which are still text: price, day price and description.
  for (const { player, game, picture, voice, ...offer } of offers) {
    const place = `pictures/${picture}.jpg`
    const mentor = people.get(player)!
    const { id: card_id } = cardOf(player, game)
    // Their deposits come back when they delete their cards.
    const then = { ...work, now: now - 20 * 86_400 }
    // The credit of 30000 cents is booked before `payFee` runs, so the money is in the ledger by
    // then. Both carry the time of 20 days ago, 1,728,000 seconds before `now`.
    book(then, { to: mentor, cents: 300_00, reason: 'recharge', memo: '用户充值!' })
    payFee(then, mentor, card_id)
    // This is an update, so it relies on a mentor row for the card being there after `payFee`; if
    // none matched, nothing would change and no error would tell. Prices go from whole coins to
    // hundredths: dalei's 10 and 120 become 1000 and 12000.
    db.update(mentors)
      .set({
        state: MentorState.offered,
        price: Number(offer.price) * 100,
        day_price: Number(offer.day_price) * 100,
        mentor_logo: place,
        mentor_describe: offer.describe,
        mentor_phone: mentor.mobile!,
        mentor_sound: JSON.stringify(soundOf(voice)),
        mentor_skill_image: JSON.stringify([place]),
      })
      .where(eq(mentors.card_id, card_id))
      .run()
  }
}

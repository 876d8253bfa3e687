import { desc, eq, gt } from 'drizzle-orm'
import { matchThreeCalls } from '#contract/matchThree'
import { accepted, Refusal } from '../answer'
import type { Database } from '../database'
import { pageOf } from '../queries'
import { userById } from '../rules/account/accounts'
import { book } from '../rules/money/ledger'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'
import { match_three } from '../tables/matchThree'
import type { User } from '../tables/users'

/** The seconds of a game without any that are bought. */
const GAME = 60
/** A unit that can be bought, and its price in cents. */
const UNIT = 30
const PRICE = 100
/** More than anybody needs at once. */
const MOST_UNITS = 100

/**
 * Nobody reaches more points a second: a program that always finds the best move at once gets 10, and 15 in its
 * luckiest short games.
 */
const FASTEST = 20

export const matchThree = serve(matchThreeCalls, {
  'games/xxlhistory': ({ db, user }) => playerOf(db, user).score,

  'games/xxlgameover': (work, { purchase_id, score, use_time }) => {
    once(work, purchase_id, () => {
      const { db, user, now } = work
      const player = playerOf(db, user)
      const bought = player.bought - Math.max(0, use_time - GAME)
      if (use_time <= 0 || bought < 0) throw new Refusal('游戏时间不正确')
      if (score < 0 || score > use_time * FASTEST) throw new Refusal('游戏得分不正确')
      const best = score > player.score ? { score, scored_at: now } : {}
      save(db, { ...player, bought, ...best })
      return score
    })
  },

  'games/xxlranklist': ({ db }, paging) => {
    const ranked = db
      .select()
      .from(match_three)
      .where(gt(match_three.score, 0))
      .orderBy(desc(match_three.score), match_three.scored_at, match_three.user_id)
    const page = pageOf(db, ranked, paging)
    const data = page.data.map(({ user_id, score }) => {
      const { waste_id, avatar, nickname, nickname_wechat } = userById(db, user_id)
      return { puser: { waste_id, avatar, nickname, nickname_wechat }, score }
    })
    return { ...page, data }
  },

  'games/xxlbuytime': (work, { purchase_id, number }) => {
    if (number < 1 || number > MOST_UNITS) throw new Refusal('请选择要购买的时间')
    once(work, purchase_id, () => {
      const { db, user } = work
      const memo = `星星我最多：增加${number * UNIT}秒`
      book(work, { from: user, cents: number * PRICE, reason: 'match_three', memo })
      const player = playerOf(db, user)
      save(db, { ...player, bought: player.bought + number * UNIT })
      return number
    })
    return accepted('购买成功!')
  },
})

type Player = typeof match_three.$inferSelect

const playerOf = (db: Database, { id }: User): Player =>
  db.select().from(match_three).where(eq(match_three.user_id, id)).get() ?? {
    user_id: id,
    score: 0,
    scored_at: 0,
    bought: 0,
  }

const save = (db: Database, player: Player) =>
  db.insert(match_three).values(player).onConflictDoUpdate({ target: match_three.user_id, set: player }).run()

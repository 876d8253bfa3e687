import { and, eq, inArray } from 'drizzle-orm'
import { type CardChoices, gameCardCalls, cardColumns, type GameGroup } from '#contract/gameCards'
import { MentorState } from '#contract/mentors'
import { accepted, Refusal } from '../answer'
import type { Database } from '../database'
import { pageOf } from '../queries'
import { cardsWithGames, expectMentorCard, gameCard, gameCards, ownGameCards } from '../rules/gameCards'
import { deleteCard } from '../rules/mentors/mentors'
import { serve } from '../serve'
import { game_cards, game_values, games } from '../tables/games'
import { mentors } from '../tables/mentors'

/** Every profile carries all cards of its user. */
const MOST_CARDS = 30

export const cards = serve(gameCardCalls, {
  'ucenter/cardlist': ({ db, user }) => ownGameCards(db, user),

  'ucenter/delcard': (context, { card_id }) => {
    deleteCard(context, context.user, card_id)
    return accepted('删除成功')
  },

  'ucenter/cardinfo': (context, { card_id }) => {
    const card = expectMentorCard(context, card_id)
    const isOwn = card.userinfo.waste_id === context.user.waste_id
    // Nobody else sees what an operator has not approved of.
    if (!isOwn && card.state !== MentorState.offered) throw new Refusal('该用户还不是这个游戏的认证导师')
    return card
  },

  'zuser/mymentor': ({ db, user }, paging) => {
    const states = inArray(mentors.state, [MentorState.applied, MentorState.offered])
    const own = cardsWithGames(db).where(and(eq(game_cards.user_id, user.id), states))
    const page = pageOf(db, own.orderBy(game_cards.id), paging)
    return { ...page, data: page.data.map(gameCard) }
  },

  'soundroom/catelist': ({ db }) => {
    const groups = new Map<string, GameGroup['childs']>()
    for (const { group_title, id, title, cate_logo } of db.select().from(games).orderBy(games.id).all())
      groups.set(group_title, [...(groups.get(group_title) ?? []), { id, title, cate_logo }])
    return Array.from(groups, ([title, childs]) => ({ title, childs }))
  },

  'ucenter/getcardcolumn': ({ db }, { id }) => {
    const { title, cate_logo, use_column } = expectGame(db, id)
    return { id, title, cate_logo, use_column: JSON.stringify(use_column) }
  },

  'ucenter/getcardattr': ({ db }, { cate_id, column }) => {
    const asked = and(eq(game_values.game_id, cate_id), inArray(game_values.column, column))
    const choices: CardChoices = {}
    for (const { id, title, column } of db
      .select()
      .from(game_values)
      .where(asked)
      .orderBy(game_values.id)
      .all())
      (choices[column] ??= []).push({ id, title })
    return choices
  },

  'ucenter/addcard': ({ db, user }, { category_id, game_nickname, ...chosen }) => {
    expectGame(db, category_id)
    const cards = gameCards(db, user)
    // The phone asks again when the answer was lost.
    const isThere = cards.some(
      (card) =>
        card.category_id === category_id &&
        card.game_nickname === game_nickname &&
        cardColumns.every((column) => card[column] === (chosen[column] ?? 0)),
    )
    if (isThere) return accepted('创建成功')
    if (cards.length >= MOST_CARDS) throw new Refusal(`最多创建${MOST_CARDS}张游戏卡片`)

    const values = cardColumns.flatMap((column) => {
      const id = chosen[column]
      if (!id) return []
      const own = and(eq(game_values.game_id, category_id), eq(game_values.column, column))
      const value = db
        .select()
        .from(game_values)
        .where(and(eq(game_values.id, id), own))
        .get()
      if (!value) throw new Refusal('游戏资料已更新，请重新选择')
      return [
        [column, id],
        [`${column}_name`, value.title],
      ] as const
    })
    db.insert(game_cards)
      .values({ user_id: user.id, category_id, game_nickname, ...Object.fromEntries(values) })
      .run()
    return accepted('创建成功')
  },
})

function expectGame(db: Database, id: number) {
  const game = db.select().from(games).where(eq(games.id, id)).get()
  if (!game) throw new Refusal('游戏不存在')
  return game
}

import { and, avg, count, desc, eq, exists, getTableColumns, type SQL, sql } from 'drizzle-orm'
import type { GameCard, MentorCard, OwnGameCard } from '#contract/gameCards'
import { OrderState } from '#contract/orderStates'
import { MentorState } from '#contract/mentors'
import { Refusal } from '../answer'
import type { Database } from '../database'
import { addressOf, jsonOf } from '../media/addresses'
import { type Paging, prepared, uncountedPage } from '../queries'
import type { Context } from '../serve'
import { game_cards, games } from '../tables/games'
import { mentor_orders, mentors, order_tags } from '../tables/mentors'
import { type User, users } from '../tables/users'
import { nameOf, userById } from './account/accounts'
import { isWithinReach } from './people/blocks'

/** By the state of the service that a card offers. */
const standings: Record<number, number> = { [MentorState.applied]: 3, [MentorState.offered]: 1 }

const { id, title, cate_logo, card_bj } = getTableColumns(games)

/** Game cards with their game and their mentor's service, if there is one: a query to narrow down. */
export const cardsWithGames = (db: Database) =>
  db
    .select({ card: game_cards, category: { id, title, cate_logo, card_bj }, service: mentors })
    .from(game_cards)
    .innerJoin(games, eq(games.id, game_cards.category_id))
    .leftJoin(mentors, eq(mentors.card_id, game_cards.id))

type Row = ReturnType<ReturnType<typeof cardsWithGames>['all']>[number]

export function gameCard({ card: { user_id, ...card }, category, service }: Row): GameCard {
  return { ...card, category, is_mentor: (service && standings[service.state]) ?? 0 }
}

const cardsOf = (db: Database, user: User) =>
  cardsWithGames(db).where(eq(game_cards.user_id, user.id)).orderBy(game_cards.id).all()

/** The cards of a user, the oldest first. */
export const gameCards = (db: Database, user: User) => cardsOf(db, user).map(gameCard)

/** One of `MentorState`. */
export const stateOf = ({ service }: Row) => service?.state ?? MentorState.unpaid

/** The same as their owner sees them. */
export const ownGameCards = (db: Database, user: User): OwnGameCard[] =>
  cardsOf(db, user).map((row) => ({ ...gameCard(row), state: stateOf(row) }))

const pictures = (text: string) => JSON.parse(text) as string[]

/** A card with all that a buyer wants to know of its mentor. */
function mentorCard({ db, user: viewer, origin }: Context, row: Row): MentorCard {
  const { card, service } = row
  const owner = userById(db, card.user_id)
  return {
    ...gameCard(row),
    ...reputation(db, card.id),
    state: stateOf(row),
    price: (service?.price ?? 0) / 100,
    day_price: (service?.day_price ?? 0) / 100,
    mentor_logo: service?.mentor_logo ? addressOf(service.mentor_logo, origin) : '',
    mentor_describe: service?.mentor_describe ?? '',
    mentor_phone: owner.id === viewer.id ? (service?.mentor_phone ?? '') : '',
    mentor_sound: service?.mentor_sound ? jsonOf(JSON.parse(service.mentor_sound), addressOf, origin) : '',
    mentor_skill_image: service?.mentor_skill_image
      ? JSON.stringify(pictures(service.mentor_skill_image).map((place) => addressOf(place, origin)))
      : '',
    userinfo: {
      waste_id: owner.waste_id,
      nickname: nameOf(owner),
      avatar: owner.avatar,
      gender: owner.gender,
    },
  }
}

/** The services that the caller can order. */
function offered({ db, user }: Context, where: SQL) {
  const owner = db
    .select()
    .from(users)
    .where(and(eq(users.id, game_cards.user_id), isWithinReach(db, user.id)))
  return cardsWithGames(db)
    .where(and(eq(mentors.state, MentorState.offered), where, exists(owner)))
    .orderBy(desc(game_cards.id))
}

/** Those of one mentor. */
export const offeredServices = (context: Context, mentor: User) =>
  offered(context, eq(game_cards.user_id, mentor.id))
    .all()
    .map((row) => mentorCard(context, row))

/** The mentors of a game. */
export function mentorsOf(context: Context, game_id: number, paging: Paging) {
  const page = uncountedPage(offered(context, eq(game_cards.category_id, game_id)), paging)
  return { ...page, data: page.data.map((row) => mentorCard(context, row)) }
}

export function expectMentorCard(context: Context, card_id: number) {
  const card = cardsWithGames(context.db).where(eq(game_cards.id, card_id)).get()
  if (!card) throw new Refusal('游戏卡片不存在')
  return mentorCard(context, card)
}

const { technical_average_score, service_average_score, sound_average_score } = mentor_orders

/** Lists ask for each of their cards. */
const ratingsOf = prepared(['card_id'], (db, { card_id }) => {
  const rated = and(eq(mentor_orders.card_id, card_id), eq(mentor_orders.state, OrderState.rated))
  const chosen = db
    .select({ tags: sql`json_group_array(${order_tags.tag_id})` })
    .from(order_tags)
    .innerJoin(mentor_orders, eq(mentor_orders.id, order_tags.order_id))
    .where(rated)
  return db
    .select({
      score_count: count(),
      technical: avg(technical_average_score).mapWith(Number),
      service: avg(service_average_score).mapWith(Number),
      sound: avg(sound_average_score).mapWith(Number),
      tags: sql<string>`${chosen}`,
    })
    .from(mentor_orders)
    .where(rated)
})

const rounded = (score: number | null) => Math.round((score ?? 0) * 10) / 10

/** What buyers have said of the service of a card. */
function reputation(db: Database, card_id: number) {
  const { score_count, technical, service, sound, tags } = ratingsOf(db, { card_id })!
  return {
    score_count,
    technical_average_score: rounded(technical),
    service_average_score: rounded(service),
    sound_average_score: rounded(sound),
    average_score: rounded((technical + service + sound) / 3),
    evaluate: tags === '[]' ? '' : tags,
  }
}

/*
 * Leads the service of a game card from the first payment to an operator's verdict, and to its end
 * when the card is deleted. The stored state decides what comes next: unpaid or refused cards can
 * pay, paid ones can apply, and `mentorCheck.decide` turns an application into an offer or a
 * refusal. These steps write through `saveService`, while the deposit waits in the ledger until a
 * refusal or the deletion returns it.
 */
import { and, eq, inArray } from 'drizzle-orm'
import { openOrderStates } from '#contract/orderStates'
import { MentorState } from '#contract/mentors'
import { NoticeKind } from '#contract/notice'
import type { VoiceClip } from '#contract/upload'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countOf } from '../../queries'
import { decisions, type PendingDecision } from '../../tables/decisions'
import { game_cards } from '../../tables/games'
import { mentor_orders, mentors } from '../../tables/mentors'
import type { User } from '../../tables/users'
import { cardsWithGames, stateOf } from '../gameCards'
import { book, giveBack, hold } from '../money/ledger'
import { askOperator, because, namedLines, tellOutcome } from '../operator'
import { tellOfMatter } from '../push'

/** Cents. Looking at an application costs money whatever comes of it; the deposit comes back. */
const fee = { review: 100_00, deposit: 200_00 }
/** Cents, for a game or a day. */
const HIGHEST_PRICE = 99_999_00

/**
 * The ledger finds a deposit again by this pair alone, so `payFee`, `deleteCard` and
 * `mentorCheck.decide` must all build it here.
 */
const depositFor = (card_id: number) => ({ reason: 'mentor_fee', subject: card_id }) as const

/** A user's own card, with the service that it offers, if any. */
export function ownCard(db: Database, user: User, card_id: number) {
  const own = and(eq(game_cards.id, card_id), eq(game_cards.user_id, user.id))
  const found = cardsWithGames(db).where(own).get()
  if (!found) throw new Refusal('游戏卡片不存在')
  return { ...found, state: stateOf(found) }
}

/**
 * Inserts the row of a card or updates it. A new row starts as unpaid unless `changed` names a
 * state. In an existing one only the columns in `changed` are written, so `savePhone` leaves the
 * state alone.
 */
function saveService({ db }: Work, card_id: number, changed: Partial<typeof mentors.$inferInsert>) {
  db.insert(mentors)
    .values({ state: MentorState.unpaid, ...changed, card_id })
    .onConflictDoUpdate({ target: mentors.card_id, set: changed })
    .run()
}

/** Books the fee for a card once. Only a refused application has to be paid for anew. */
export function payFee(work: Work, from: User, card_id: number) {
  const { state } = ownCard(work.db, from, card_id)
  if (state !== MentorState.unpaid && state !== MentorState.refused) return
  const matter = depositFor(card_id)
  // The review fee names no receiver, so the service keeps it; the deposit is only held. With 250
  // coins the first 100 could be booked, but the hold of 200 is refused, which undoes both. Paying
  // anew after a refusal works because `giveBack` has emptied the old hold.
  book(work, { ...matter, from, cents: fee.review, memo: '导师认证审核费用' })
  hold(work, { ...matter, from, cents: fee.deposit, memo: '导师认证保证金' })
  saveService(work, card_id, { state: MentorState.paid })
  tellOfMatter(work, [from.id])
}

/** Only for a number that has been proved for this card. */
export const savePhone = (work: Work, card_id: number, mentor_phone: string) =>
  saveService(work, card_id, { mentor_phone })

/** What a mentor tells of a service. Files are named by their places in the bucket. */
interface Profile {
  mentor_logo: string
  mentor_describe: string
  mentor_sound: VoiceClip
  mentor_skill_image: string[]
}

const columnsOf = ({ mentor_sound, mentor_skill_image, ...texts }: Profile) => ({
  ...texts,
  mentor_sound: JSON.stringify(mentor_sound),
  mentor_skill_image: JSON.stringify(mentor_skill_image),
})

/** Lets an operator decide. Whoever applies again meanwhile changes what the operator sees. */
export function applyForMentor(work: Work, user: User, card_id: number, profile: Profile) {
  const { state, service } = ownCard(work.db, user, card_id)
  if (state === MentorState.offered) throw new Refusal('你已经是认证导师了')
  if (state !== MentorState.paid && state !== MentorState.applied) throw new Refusal('请先支付认证费用')
  if (!service?.mentor_phone) throw new Refusal('请先完成手机验证')

  saveService(work, card_id, { ...columnsOf(profile), state: MentorState.applied })
  // `state` was read before the save. An application that was waiting already has its request, and
  // another would ask the operator twice.
  if (state === MentorState.applied) return
  askOperator(work, { kind: 'mentor', user_id: user.id, target_id: card_id })
}

export function editMentor(work: Work, user: User, card_id: number, profile: Profile) {
  if (ownCard(work.db, user, card_id).state !== MentorState.offered)
    throw new Refusal('你还不是这个游戏的认证导师')
  // Neither the state nor the prices are among these columns, so the service stays on offer as it
  // was.
  saveService(work, card_id, columnsOf(profile))
}

/** Deletes a game card. What was deposited for its service comes back. */
export function deleteCard(work: Work, user: User, card_id: number) {
  const { db } = work
  const { state } = ownCard(db, user, card_id)
  const open = and(eq(mentor_orders.card_id, card_id), inArray(mentor_orders.state, openOrderStates))
  if (countOf(db, mentor_orders, open)) throw new Refusal('还有未完成的导师订单，暂时不能删除')

  // In the other states `payFee` has made a hold, without which `giveBack` would throw. After a
  // refusal that hold is empty and nothing is booked.
  if (state !== MentorState.unpaid) giveBack(work, depositFor(card_id), '导师认证保证金退还')
  // A request left waiting would fail in `applicationOf`, which relies on the card. The kind
  // matters too: for complaints `target_id` is the id of an order.
  db.delete(decisions)
    .where(
      and(eq(decisions.user_id, user.id), eq(decisions.kind, 'mentor'), eq(decisions.target_id, card_id)),
    )
    .run()
  db.delete(game_cards).where(eq(game_cards.id, card_id)).run()
}

/** Of a price as the operator types it. */
function centsOf(price: number) {
  // Rounding evens out binary fractions: 19.99 * 100 gives 1998.9999999999998 and becomes 1999.
  // Less than half a cent becomes 0 and is refused.
  const cents = Math.round(price * 100)
  if (cents <= 0 || cents > HIGHEST_PRICE) throw new Refusal('Name a price a game and a price a day.')
  return cents
}

const applicationOf = (db: Database, { target_id }: PendingDecision) =>
  cardsWithGames(db).where(eq(game_cards.id, target_id!)).get()!

/**
 * `decide` takes its numbers in the order of `amounts`: first the price a game, then the price a
 * day.
 */
export const mentorCheck = {
  title: 'Mentor application',
  accepting: 'let the user offer this service, at the prices you name',
  amounts: ['Coins a game', 'Coins a day'],

  show(db: Database, decision: PendingDecision) {
    const { card, category, service } = applicationOf(db, decision)
    const { mentor_logo, mentor_describe, mentor_phone, mentor_sound, mentor_skill_image } = service!
    const { game_nickname, game_level_name } = card
    return {
      lines: namedLines({
        游戏: category.title,
        昵称: game_nickname,
        段位: game_level_name,
        手机号: mentor_phone,
        描述: mentor_describe,
      }),
      pictures: [mentor_logo, ...(JSON.parse(mentor_skill_image) as string[])].filter(Boolean),
      sounds: [(JSON.parse(mentor_sound) as VoiceClip).value],
    }
  },

  decide(
    work: Work,
    decision: PendingDecision,
    accept: boolean,
    reason: string,
    [price = 0, day_price = 0]: number[],
  ) {
    const { card, category } = applicationOf(work.db, decision)
    if (accept) {
      // Both prices are checked before the save. A missing one counts as 0 and is refused, so the
      // card stays applied. The deposit remains held while the service is offered.
      const prices = { price: centsOf(price), day_price: centsOf(day_price) }
      saveService(work, card.id, { ...prices, state: MentorState.offered })
    } else {
      saveService(work, card.id, { state: MentorState.refused })
      giveBack(work, depositFor(card.id), '导师认证保证金退还')
    }
    const outcome = accept ? '已通过' : `未通过，保证金已退还。${because(reason)}`
    tellOutcome(work, card.user_id, {
      title: '导师认证',
      memo: `你的${category.title}导师认证${outcome}`,
      url: accept ? '/pages/user/mentor-list' : `/pages/user/apply-mentor?param=${card.id}&code=apply`,
      classify: NoticeKind.mentorApplication,
    })
  },
}

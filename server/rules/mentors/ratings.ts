/*
 * Handles what a buyer says about an order and what follows from it. A rating ends a completed
 * order, with tags that the buyers of a game share and extend. A complaint instead takes the order
 * through complained and examined to settled, and `complaintCheck.decide` then moves the money
 * according to whether the ledger still holds it or the mentor has been paid.
 */
import { and, eq, inArray } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { OrderState } from '#contract/orderStates'
import type { ComplaintMedia } from '#contract/mentorOrders'
import { isBlank } from '#contract/titles'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countOf } from '../../queries'
import type { PendingDecision } from '../../tables/decisions'
import { type MentorOrder, mentor_orders, order_tags, rating_tags } from '../../tables/mentors'
import type { User } from '../../tables/users'
import { nameOf, userById } from '../account/accounts'
import { book, coins, giveBack, heldFor, spendable } from '../money/ledger'
import { changeOrder, expectOrderOf, moneyOf, payMentor } from './mentorOrders'
import { askOperator, because, tellOutcome } from '../operator'

/** So many tags can one user add to a game. */
const OWN_TAGS = 20

/**
 * `rate` writes every field but `tags` straight into the order, so the names of the scores must be
 * those of its columns.
 */
interface Rating {
  technical_average_score: number
  service_average_score: number
  sound_average_score: number
  /** Their ids. */
  tags: number[]
}

/** Rates a completed order, for good. */
export function rate(work: Work, user: User, order_code: string, { tags, ...scores }: Rating) {
  const { db } = work
  const order = expectOrderOf('buyer_id', { db, user, order_code, states: [OrderState.completed] })
  // A score of 0 means that nothing was chosen. One such score refuses the whole rating before
  // anything is written.
  if (Object.values(scores).includes(0)) throw new Refusal('请给每一项打分！')
  // Without the set, tags 5 and 5 would count as two against one known row, and the rating would
  // be refused.
  const chosen = [...new Set(tags)]
  // Tags must belong to the game of this order. Deleted ones still count, so a tag that goes away
  // while the buyer is rating doesn't spoil the rating.
  const known = and(eq(rating_tags.category_id, order.category_id), inArray(rating_tags.id, chosen))
  if (countOf(db, rating_tags, known) < chosen.length) throw new Refusal('评价标签不存在')
  for (const tag_id of chosen) db.insert(order_tags).values({ order_id: order.id, tag_id }).run()
  changeOrder(work, order, { ...scores, state: OrderState.rated })
}

/** Adds a tag to those that all buyers of a game choose from, while its own buyer rates an order. */
export function addTag(db: Database, user: User, order_code: string, tag: { type: number; title: string }) {
  const { category_id } = expectOrderOf('buyer_id', { db, user, order_code, states: [OrderState.completed] })
  if (!tag.title) throw new Refusal('请输入评价内容！')
  const own = and(
    eq(rating_tags.category_id, category_id),
    eq(rating_tags.add_user_id, user.id),
    eq(rating_tags.deleted, false),
  )
  // Deleted tags aren't counted, so a user with 20 can delete one and add another.
  if (countOf(db, rating_tags, own) >= OWN_TAGS) throw new Refusal(`最多添加${OWN_TAGS}个评价标签`)
  // There are three outcomes. A new title is inserted. One that was deleted comes back and now
  // belongs to this user. One that is in use fails `setWhere`, changes no row and is refused
  // below.
  const { changes } = db
    .insert(rating_tags)
    .values({ ...tag, category_id, add_user_id: user.id })
    .onConflictDoUpdate({
      target: [rating_tags.category_id, rating_tags.type, rating_tags.title],
      set: { add_user_id: user.id, deleted: false },
      setWhere: eq(rating_tags.deleted, true),
    })
    .run()
  if (!changes) throw new Refusal('已经有这个评价标签了')
}

/**
 * Only marks the tag, so orders rated with it still find its row, and `addTag` can bring it back.
 */
export function deleteTag(db: Database, user: User, id: number) {
  const { changes } = db
    .update(rating_tags)
    .set({ deleted: true })
    .where(and(eq(rating_tags.id, id), eq(rating_tags.add_user_id, user.id)))
    .run()
  if (!changes) throw new Refusal('只能删除自己添加的评价标签')
}

interface Complaint {
  discribe: string
  /** JSON text, its files named by their places. */
  multi_media: string
}

/** Lets an operator decide who gets the money of an order. */
export function complain(work: Work, user: User, order_code: string, complaint: Complaint) {
  // For an accepted order the money may still be held; for a completed one the mentor may have it
  // already. `decide` looks which it is.
  const states = [OrderState.accepted, OrderState.completed]
  const order = expectOrderOf('buyer_id', { db: work.db, user, order_code, states })
  if (isBlank(complaint.discribe)) throw new Refusal('请填写投诉内容！')
  changeOrder(work, order, { ...complaint, state: OrderState.complained })
  askOperator(work, { kind: 'mentor_order', user_id: user.id, target_id: order.id })
}

/** Takes back what the mentor was paid already, as far as it is still there. The service repays the rest. */
function takeBack(work: Work, { order_code, buyer_id, mentor_id, pay_money }: MentorOrder, memo: string) {
  const [buyer, mentor] = [{ id: buyer_id }, { id: mentor_id }]
  // If the order cost 3000 cents and the mentor can spend 1000, the buyer gets 1000 from the
  // mentor and 2000 from the service. `owed` skips the checks on both people, such as youth mode.
  // `book` throws on 0 cents, hence the two conditions.
  const there = Math.min(pay_money, spendable(work, mentor))
  const repaid = { ...moneyOf({ order_code }), to: buyer, memo }
  if (there) book(work, { ...repaid, from: mentor, cents: there, owed: true })
  if (there < pay_money) book(work, { ...repaid, other: mentor, cents: pay_money - there })
}

function orderOf(db: Database, { target_id }: PendingDecision) {
  const order = db.select().from(mentor_orders).where(eq(mentor_orders.id, target_id!)).get()!
  const mentor = userById(db, order.mentor_id)
  return { order, mentor }
}

export const complaintCheck = {
  title: 'Complaint about a mentor',
  accepting: 'give the buyer the money back; refuse = pay the mentor',

  show(db: Database, decision: PendingDecision) {
    const { order, mentor } = orderOf(db, decision)
    const media = (order.multi_media ? JSON.parse(order.multi_media) : []) as ComplaintMedia
    // Media of another kind yield an empty list, which `flatMap` drops.
    const files = (kind: string) => media.flatMap(({ type, value }) => (type === kind ? value : []))
    return {
      lines: [
        `单号：${order.order_code}`,
        `导师：${nameOf(mentor)} (${mentor.waste_id})`,
        `金额：${coins(order.pay_money)}`,
        `投诉：${order.discribe}`,
      ],
      pictures: files('image'),
      videos: files('video'),
    }
  },

  takeUp(work: Work, decision: PendingDecision) {
    const { order } = orderOf(work.db, decision)
    // Taking it up again changes nothing, and an order that is settled isn't moved back.
    if (order.state === OrderState.complained) changeOrder(work, order, { state: OrderState.examined })
  },

  decide(work: Work, decision: PendingDecision, accept: boolean, reason: string) {
    const { order, mentor } = orderOf(work.db, decision)
    // Must be read before money moves, as paying out empties the hold. Held money goes back to the
    // buyer or on to the mentor. Once it is paid out, accepting takes it back, and refusing moves
    // nothing because the mentor has it.
    const isHeld = heldFor(work.db, moneyOf(order)) > 0
    const memo = '导师订单投诉成立，金额已退回'
    if (accept && isHeld) giveBack(work, moneyOf(order), memo)
    else if (accept) takeBack(work, order, memo)
    else if (isHeld) payMentor(work, order)
    changeOrder(work, order, { state: OrderState.settled })
    // A mentor with a closed account isn't said to have been paid: `settle` returns held money to
    // its payer in that case.
    const refused = mentor.closed_at ? '不成立' : '不成立，金额已付给导师'
    const outcome = accept ? '成立，金额已退回给用户' : refused
    const told = {
      title: '导师订单投诉',
      memo: `订单${order.order_code}的投诉${outcome}。${because(reason)}`,
      url: `/pages/orders/mentor-server-score?order_code=${order.order_code}`,
    }
    tellOutcome(work, order.buyer_id, { ...told, classify: NoticeKind.boughtService })
    tellOutcome(work, mentor.id, { ...told, classify: NoticeKind.soldService })
  },
}

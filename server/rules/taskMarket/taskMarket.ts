import { and, between, eq, gt, gte, inArray, lt, ne, or, type SQL, sql } from 'drizzle-orm'
import type { Received } from '#contract/call'
import { htmlEncodeByRegExp, markupOf } from '#contract/escaped'
import { NoticeKind } from '#contract/notice'
import {
  LATEST_SETTLEMENT,
  LONGEST_TASK_TEXT,
  taskCategories,
  type taskMarketCalls,
  TaskOrderState,
  taskRefusal,
  TaskState,
  textRefusal,
  USUAL_SETTLEMENT,
} from '#contract/taskMarket'
import { Refusal } from '../../answer'
import { startOfDay, startOfWeek } from '../../clock'
import { type Database, withEach, type Work } from '../../database'
import { countUse } from '../../limits'
import { keepFile } from '../../media/addresses'
import { countOf } from '../../queries'
import { decisions, type PendingDecision } from '../../tables/decisions'
import { task_bars, task_earnings, task_orders, tasks } from '../../tables/taskMarket'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { book, canPay, coins, giveBack, heldFor, hold, newTradeNumber, settle } from '../money/ledger'
import { notify } from '../notices'
import { askOperator, because, namedLines, tellOutcome } from '../operator'
import { tellOfMatter } from '../push'
import { cleanHtml } from '../richText'

// How tasks go on: published, taken, proven, paid and settled. What people see of them is in `taskLists.ts`.

type TaskRow = typeof tasks.$inferSelect
type OrderRow = typeof task_orders.$inferSelect

/** How often a proof may be handed in. */
const TRIES = 3
const DAY = 86_400
/** So long publishers can examine the last proofs. */
const EXAMINATION = 3 * DAY
/** So long a new task waits for an operator. */
const PATIENCE = 7 * DAY
const MOST_PICTURES = 50

const RETURNED = '任务结算，剩余金额已退回'

const moneyOf = ({ task_code }: TaskRow) => ({ reason: 'task', subject: task_code }) as const

/** The places of the pictures in a text. */
const picturesIn = (html: string) => [...html.matchAll(/src="\/oss\/([^"]+)"/g)].map(([, place]) => place!)

/** The written part of a task, a proof or a refusal, in the form in which it is stored. */
function writtenText(writer: User, sent: string, what: string) {
  const refused = textRefusal(sent, what)
  if (refused) throw new Refusal(refused)
  countUse({ formattedTexts: writer.id })
  const { html, text } = cleanHtml(markupOf(sent), MOST_PICTURES)
  if (text.length > LONGEST_TASK_TEXT) throw new Refusal(`${what}最多${LONGEST_TASK_TEXT}个字`)
  picturesIn(html).forEach(keepFile)
  return htmlEncodeByRegExp(html)
}

type Form = Omit<Received<(typeof taskMarketCalls)['task/addtask']>, 'purchase_id'>

/** A time that has passed counts as none. */
const settlementOf = (now: number, { settlement_time }: Pick<TaskRow, 'settlement_time'>) =>
  settlement_time > now ? settlement_time : now + USUAL_SETTLEMENT

/** Takes the money for all orders of a new task, which an operator looks at first. Answers its id. */
export function publishTask(work: Work, user: User, { task_unit_money, ...form }: Form) {
  const { db, now } = work
  const refused = taskRefusal({ ...form, task_unit_money })
  if (refused) throw new Refusal(refused)
  if (!taskCategories.some(({ id }) => id === form.category_id)) throw new Refusal('请选择任务分类')
  if (form.settlement_time > now + LATEST_SETTLEMENT) throw new Refusal('任务结算时间最晚为一年后')
  const task_direction = writtenText(user, form.task_direction, '任务说明')
  countUse({ posts: user.id })

  const task = db
    .insert(tasks)
    .values({
      ...form,
      task_direction,
      user_id: user.id,
      createtime: now,
      task_code: newTradeNumber(work),
      task_number: Number(form.task_number),
      price: Math.round(Number(task_unit_money) * 100),
      settlement_time: settlementOf(now, form),
    })
    .returning()
    .get()
  const cents = task.price * task.task_number
  hold(work, { ...moneyOf(task), from: user, cents, memo: `发布任务：${task.task_title}` })
  askOperator(work, { kind: 'task', user_id: user.id, target_id: task.id })
  return task.id
}

export const taskCheck = {
  title: 'New task',
  accepting: 'publish it',
  show(db: Database, { target_id }: PendingDecision) {
    const task = db.select().from(tasks).where(eq(tasks.id, target_id!)).get()!
    const { html, text } = cleanHtml(markupOf(task.task_direction), MOST_PICTURES)
    const lines = namedLines({
      标题: task.task_title,
      分类: taskCategories.find(({ id }) => id === task.category_id)!.name,
      概述: task.category_memo,
      数量: task.task_number,
      单价: coins(task.price),
      说明: text,
    })
    return { lines, pictures: picturesIn(html) }
  },

  decide(work: Work, { target_id }: Pick<PendingDecision, 'target_id'>, accept: boolean, reason: string) {
    const { db, now } = work
    const task = db.select().from(tasks).where(eq(tasks.id, target_id!)).get()!
    if (task.state !== TaskState.waiting) return
    if (!accept) giveBack(work, moneyOf(task), '任务未通过审核，金额已退回')
    // The operator may have taken longer than the publisher has thought.
    const settlement_time = settlementOf(now, task)
    db.update(tasks)
      .set(
        accept
          ? { state: TaskState.published, settlement_time, due_at: settlement_time }
          : { state: TaskState.refused },
      )
      .where(eq(tasks.id, task.id))
      .run()
    const memo = accept
      ? `你的任务“${task.task_title}”已通过审核。`
      : `你的任务“${task.task_title}”未通过审核，金额已退回。${because(reason)}`
    tellOutcome(work, task.user_id, { title: '任务审核', memo, url: '/pages/task/vq-task-record' })
  },
}

export const isBarred = (db: Database, { id }: User, publisher_id: number) =>
  countOf(db, task_bars, and(eq(task_bars.publisher_id, publisher_id), eq(task_bars.user_id, id))) > 0

/** In a query on `task_orders`: whether the taker may still earn something. */
const isUnderWay = or(
  inArray(task_orders.state, [TaskOrderState.taken, TaskOrderState.proven]),
  and(eq(task_orders.state, TaskOrderState.refused), gt(task_orders.apply_number, 0)),
)

/** The same: what keeps somebody from taking the task again, by its `people_type`. */
const keeps = (now: number) => [undefined, isUnderWay, gte(task_orders.taken_at, startOfDay(now))]

/** Whether somebody has taken a task, and can't take it again now. */
export function hasTaken({ db, now }: Work, { id }: User, task: TaskRow) {
  const isOpen = task.state === TaskState.published && task.grant_number < task.task_number
  const kept = isOpen ? keeps(now)[task.people_type] : undefined
  return (
    countOf(db, task_orders, and(eq(task_orders.task_id, task.id), eq(task_orders.user_id, id), kept)) > 0
  )
}

/** Answers the how manieth order of the task it is. */
export function takeTask(work: Work, user: User, task_code: string) {
  const { db, now } = work
  const task = db.select().from(tasks).where(eq(tasks.task_code, task_code)).get()
  if (task?.state !== TaskState.published) throw new Refusal('任务不存在或已结束')
  if (task.user_id === user.id) throw new Refusal('不能领取自己发布的任务')
  if (isBarred(db, user, task.user_id) || !canPay(db, { id: task.user_id }, user))
    throw new Refusal('您不能领取该任务!')
  if (hasTaken(work, user, task)) throw new Refusal('你已经领取过该任务')
  if (task.grant_number >= task.task_number) throw new Refusal('任务已被领完')
  countUse({ posts: user.id })
  const sort_num = task.grant_number + 1
  db.update(tasks).set({ grant_number: sort_num }).where(eq(tasks.id, task.id)).run()
  db.insert(task_orders)
    .values({
      order_sn: newTradeNumber(work),
      task_id: task.id,
      user_id: user.id,
      sort_num,
      apply_number: TRIES,
      taken_at: now,
    })
    .run()
  tellOfMatter(work, [task.user_id])
  return sort_num
}

/** Orders with their tasks. */
const ordersWhere = (db: Database, wanted: SQL | undefined) =>
  db
    .select({ order: task_orders, task: tasks })
    .from(task_orders)
    .innerJoin(tasks, eq(tasks.id, task_orders.task_id))
    .where(wanted)

export const findOrder = (db: Database, order_sn: string) =>
  ordersWhere(db, eq(task_orders.order_sn, order_sn)).get()

const change = (db: Database, { id }: OrderRow, changed: Partial<OrderRow>) =>
  db.update(task_orders).set(changed).where(eq(task_orders.id, id)).run()

/** The taker hands in a proof, again after a refusal. */
export function prove(work: Work, user: User, order_sn: string, illustrate: string) {
  const { db } = work
  const found = findOrder(db, order_sn)
  if (found?.order.user_id !== user.id) throw new Refusal('任务单不存在')
  const { order, task } = found
  if (isBarred(db, user, task.user_id)) throw new Refusal('已被发布者拉黑,多次被拉黑将取消领取任务权限!')
  if (task.state !== TaskState.published) throw new Refusal('任务已结算，不能再提交')
  // An answer may have been lost.
  if (order.state === TaskOrderState.proven) throw new Refusal('已提交，请等待发布者确认')
  if (order.state === TaskOrderState.done) throw new Refusal('任务已完成')
  if (!order.apply_number) throw new Refusal('提交次数已用完')
  const written = writtenText(user, illustrate, '完成说明')
  change(db, order, {
    state: TaskOrderState.proven,
    illustrate: written,
    apply_number: order.apply_number - 1,
  })
  // Nobody is left who could examine it.
  if (userById(db, task.user_id).closed_at) return pay(work, found)
  notify(work, task.user_id, {
    classify: NoticeKind.taskProof,
    by: user,
    memo: `提交了任务“${task.task_title}”的完成证明，请及时审核。`,
  })
}

/** A proof that waits for its publisher. */
function expectProof(db: Database, publisher: User, order_sn: string) {
  const found = findOrder(db, order_sn)
  if (found?.task.user_id !== publisher.id) throw new Refusal('任务单不存在')
  if (found.order.state !== TaskOrderState.proven) throw new Refusal('该任务单已处理')
  return found
}

export const approve = (work: Work, publisher: User, order_sn: string) =>
  pay(work, expectProof(work.db, publisher, order_sn))

const payOf = ({ price }: TaskRow, { task_ratio }: User) => Math.round(price * task_ratio)

interface Found {
  order: OrderRow
  task: TaskRow
}

/** Pays the taker for a proof, once: more or less than the publisher pays, by the taker's own ratio. */
function pay(work: Work, { order, task }: Found) {
  const { db, now } = work
  const taker = userById(db, order.user_id)
  const cents = payOf(task, taker)
  const memo = `完成任务：${task.task_title}`
  const fromTask = Math.min(cents, task.price)
  if (fromTask) settle(work, moneyOf(task), { to: taker, cents: fromTask, memo })
  if (cents < task.price) settle(work, moneyOf(task), { cents: task.price - fromTask })
  if (cents > task.price) book(work, { ...moneyOf(task), to: taker, cents: cents - task.price, memo })
  change(db, order, { state: TaskOrderState.done })
  notify(work, taker.id, {
    classify: NoticeKind.taskDone,
    memo: `你完成了任务“${task.task_title}”，已获得${coins(cents)}。`,
  })

  db.insert(task_earnings)
    .values({ week: startOfWeek(now), user_id: taker.id, cents, orders: 1 })
    .onConflictDoUpdate({
      target: [task_earnings.week, task_earnings.user_id],
      set: { cents: sql`${task_earnings.cents} + ${cents}`, orders: sql`${task_earnings.orders} + 1` },
    })
    .run()
  settleIfOver(work, task)
}

const ordersOf = ({ id }: TaskRow, wanted: SQL | undefined) => and(eq(task_orders.task_id, id), wanted)
const isProven = eq(task_orders.state, TaskOrderState.proven)

/** Settles a task before its time once nobody is at it and nobody else can take it. */
function settleIfOver(work: Work, { id }: TaskRow) {
  const { db } = work
  const task = db.select().from(tasks).where(eq(tasks.id, id)).get()!
  if (task.state >= TaskState.settled || task.grant_number < task.task_number) return
  if (!countOf(db, task_orders, ordersOf(task, isUnderWay))) settleTask(work, task)
}

export function refuse(work: Work, publisher: User, order_sn: string, reasons: string) {
  const { db } = work
  const found = expectProof(db, publisher, order_sn)
  const { order, task } = found
  change(db, order, {
    state: TaskOrderState.refused,
    reasons: writtenText(publisher, reasons, '完成说明'),
  })
  const mayTryAgain = order.apply_number > 0 && !isBarred(db, userById(db, order.user_id), publisher.id)
  if (task.state !== TaskState.published || !mayTryAgain) endOrder(work, found)
  notify(work, order.user_id, {
    classify: NoticeKind.taskRefused,
    memo: `任务“${task.task_title}”的完成证明未通过，请查看原因。`,
  })
}

/** Lets somebody else take the place of an order for which no further proof can come, or returns its money. */
function endOrder(work: Work, { order, task }: Found) {
  const { db } = work
  change(db, order, { state: TaskOrderState.refused, apply_number: 0 })
  if (task.state === TaskState.published) {
    // Orders keep their numbers, so the next one gets a new one.
    const task_number = sql`${tasks.task_number} + 1`
    if (!userById(db, task.user_id).closed_at)
      db.update(tasks).set({ task_number }).where(eq(tasks.id, task.id)).run()
    settleIfOver(work, task)
  } else if (order.state === TaskOrderState.proven) {
    settle(work, moneyOf(task), { to: { id: task.user_id }, cents: task.price, memo: RETURNED })
  }
  tellOfMatter(work, [task.user_id])
}

/** The publisher wants nothing more of a taker. The proof still waits for an answer. */
export function barTaker({ db }: Work, publisher: User, order_sn: string) {
  const { order } = expectProof(db, publisher, order_sn)
  db.insert(task_bars)
    .values({ publisher_id: publisher.id, user_id: order.user_id })
    .onConflictDoNothing()
    .run()
}

/**
 * Ends a task. The publisher gets back what no waiting proof may still earn, and whoever is at work on one hears that it
 * comes too late.
 */
function settleTask(work: Work, task: TaskRow) {
  const { db, now } = work
  const unproven = and(isUnderWay, ne(task_orders.state, TaskOrderState.proven))
  for (const { order } of ordersWhere(db, ordersOf(task, unproven)).all()) {
    const reasons = order.reasons || '任务已结算'
    change(db, order, { state: TaskOrderState.refused, apply_number: 0, reasons })
    notify(work, order.user_id, {
      classify: NoticeKind.taskSettled,
      memo: `你领取的任务“${task.task_title}”已结算，不能再提交。`,
    })
  }
  const waiting = countOf(db, task_orders, ordersOf(task, isProven))
  const cents = heldFor(db, moneyOf(task)) - task.price * waiting
  if (cents) settle(work, moneyOf(task), { to: { id: task.user_id }, cents, memo: RETURNED })
  db.update(tasks)
    .set({ state: TaskState.settled, due_at: waiting ? now + EXAMINATION : 0 })
    .where(eq(tasks.id, task.id))
    .run()
  notify(work, task.user_id, {
    classify: NoticeKind.taskSettled,
    memo: `你发布的任务“${task.task_title}”已结算${cents ? `，剩余${coins(cents)}已退回` : ''}。`,
  })
}

/** Settles tasks when their time has come, and approves what nobody has examined since. */
export function keepTasks(work: Work) {
  returnUnseen(work)
  const due = work.db
    .select()
    .from(tasks)
    .where(between(tasks.due_at, 1, work.now))
    .all()
  withEach(work, due, (work, task) => {
    if (task.state === TaskState.published) return settleTask(work, task)
    const { db } = work
    db.update(tasks).set({ due_at: 0 }).where(eq(tasks.id, task.id)).run()
    payUnexamined(work, task)
  })
}

/** Returns the money of tasks that no operator has looked at in time. */
function returnUnseen(work: Work) {
  const { db, now } = work
  // A code begins with the time. To read that behind the long texts each second would keep the server busy.
  const isOld = lt(tasks.task_code, String(now - PATIENCE + 1))
  const unseen = db
    .select({ id: tasks.id, user_id: tasks.user_id })
    .from(tasks)
    .where(and(eq(tasks.state, TaskState.waiting), isOld))
    .all()
  withEach(work, unseen, (work, { id, user_id }) => {
    const asked = and(eq(decisions.kind, 'task'), eq(decisions.target_id, id))
    db.delete(decisions)
      .where(and(eq(decisions.user_id, user_id), asked))
      .run()
    taskCheck.decide(work, { target_id: id }, false, `${PATIENCE / DAY}天内没有人审核`)
  })
}

function payUnexamined(work: Work, task: TaskRow) {
  for (const found of ordersWhere(work.db, ordersOf(task, isProven)).all()) pay(work, found)
}

/** What the proofs of somebody would bring that still wait for an answer, in cents. */
export const awaitedPay = (db: Database, user: User) =>
  ordersWhere(db, and(eq(task_orders.user_id, user.id), isProven))
    .all()
    .reduce((sum, { task }) => sum + payOf(task, user), 0)

/**
 * To be called when an account is closed. Whoever is at work on its tasks can finish, and is paid for each proof, since
 * nobody examines them any more. Others get the places that it has taken itself.
 */
export function endTasks(work: Work, { id }: User) {
  const { db } = work
  const open = inArray(tasks.state, [TaskState.waiting, TaskState.published])
  const own = and(eq(tasks.user_id, id), open)
  for (const task of db.select().from(tasks).where(own).all()) {
    db.update(tasks).set({ task_number: task.grant_number }).where(eq(tasks.id, task.id)).run()
    payUnexamined(work, task)
    settleIfOver(work, task)
  }
  for (const found of ordersWhere(db, and(eq(task_orders.user_id, id), isUnderWay)).all())
    endOrder(work, found)
}

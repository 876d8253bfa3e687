import { and, asc, desc, eq, gt, gte, inArray, or, type SQL } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import {
  type ExaminedOrder,
  type OwnRank,
  type PublishedTask,
  type RankedTaker,
  type TakenOrder,
  type Task,
  TaskState,
} from '#contract/taskMarket'
import { Refusal } from '../../answer'
import { startOfWeek } from '../../clock'
import { countOf, idsOf, matches, pageOf, type Paging, uncountedPage } from '../../queries'
import type { Context } from '../../serve'
import { task_earnings, task_orders, tasks } from '../../tables/taskMarket'
import { type User, users } from '../../tables/users'
import { nameOf, userById } from '../account/accounts'
import { ladders, levelOf } from '../people/levels'
import { findOrder, hasTaken, isBarred } from './taskMarket'

type TaskRow = typeof tasks.$inferSelect
type OrderRow = typeof task_orders.$inferSelect

/** A list that tells somebody only about themselves. */
const ifOwn = ({ waste_id }: User, isIn: boolean) => (isIn ? JSON.stringify([waste_id]) : '')

/** A task as somebody sees it; lists leave its long text out. */
function taskRecord(context: Context, task: TaskRow, withText = false): Task {
  const { db, user } = context
  const { id: _id, user_id, price, due_at: _due, task_direction, ...shown } = task
  return {
    ...shown,
    task_unit_money: price / 100,
    task_direction: withText ? task_direction : '',
    grant_waste_ids: ifOwn(user, hasTaken(context, user, task)),
    creator: {
      avatar: userById(db, user_id).avatar,
      task_blacklist: ifOwn(user, isBarred(db, user, user_id)),
    },
  }
}

const orderRecord = ({ order_sn, state, sort_num, apply_number }: OrderRow) => ({
  order_sn,
  state,
  sort_num,
  apply_number,
})

const orders: Record<string, SQL[]> = {
  /** Where places are left first. */
  default: [asc(gte(tasks.grant_number, tasks.task_number)), desc(tasks.id)],
  createtime: [desc(tasks.id)],
  money: [desc(tasks.price), desc(tasks.id)],
}

export function publishedTasks(
  context: Context,
  { category_id, orderby, ...paging }: Paging & { category_id: number; orderby: string },
): PagedData<Task> {
  const { db } = context
  const order = orders[orderby]!
  const published = and(
    eq(tasks.state, TaskState.published),
    matches(tasks.category_id, category_id || undefined),
  )
  const listed = db
    .select({ id: tasks.id })
    .from(tasks)
    .where(published)
    .orderBy(...order)
  const page = uncountedPage(listed, paging)
  const shown = db
    .select()
    .from(tasks)
    .where(inArray(tasks.id, idsOf(page.data)))
    .orderBy(...order)
    .all()
  return { ...page, data: shown.map((task) => taskRecord(context, task)) }
}

/** A task for its publisher, or for everybody once it is published. */
export function taskFor(context: Context, task_code: string) {
  const task = context.db.select().from(tasks).where(eq(tasks.task_code, task_code)).get()
  if (!task || (task.state < TaskState.published && task.user_id !== context.user.id))
    throw new Refusal('任务不存在或已结束')
  return taskRecord(context, task, true)
}

/** The orders that the user has taken, the latest first. */
export function ordersTaken(context: Context, state: number | undefined, paging: Paging) {
  const found = context.db
    .select({ order: task_orders, task: tasks })
    .from(task_orders)
    .innerJoin(tasks, eq(tasks.id, task_orders.task_id))
    .where(and(eq(task_orders.user_id, context.user.id), matches(task_orders.state, state)))
    .orderBy(desc(task_orders.id))
  const page = uncountedPage(found, paging)
  const data = page.data.map(({ order, task }): TakenOrder => ({
    ...orderRecord(order),
    task: taskRecord(context, task),
  }))
  return { ...page, data }
}

/** The tasks that the user has published, the latest first. */
export function tasksPublished(context: Context, state: number | undefined, paging: Paging) {
  const { db, user } = context
  const own = and(eq(tasks.user_id, user.id), matches(tasks.state, state))
  const page = uncountedPage(db.select().from(tasks).where(own).orderBy(desc(tasks.id)), paging)
  const taken = db
    .select({ task_id: task_orders.task_id, order_sn: task_orders.order_sn })
    .from(task_orders)
    .where(inArray(task_orders.task_id, idsOf(page.data)))
    .orderBy(task_orders.id)
    .all()
  const data = page.data.map((task): PublishedTask => ({
    ...taskRecord(context, task),
    orders: taken.filter(({ task_id }) => task_id === task.id).map(({ order_sn }) => ({ order_sn })),
  }))
  return { ...page, data }
}

/** The orders of an own task, in the order in which they were taken. */
export function ordersOf(
  { db, user }: Context,
  { task_code, state, ...paging }: Paging & { task_code: string; state?: number },
): PagedData<ExaminedOrder> {
  const found = db
    .select({ order: task_orders, taker: users })
    .from(tasks)
    .innerJoin(task_orders, eq(task_orders.task_id, tasks.id))
    .innerJoin(users, eq(users.id, task_orders.user_id))
    .where(and(eq(tasks.task_code, task_code), eq(tasks.user_id, user.id), matches(task_orders.state, state)))
    .orderBy(task_orders.id)
  const page = pageOf(db, found, paging)
  const data = page.data.map(({ order, taker }) => ({
    ...orderRecord(order),
    user: { avatar: taker.avatar, nickname: nameOf(taker) },
  }))
  return { ...page, data }
}

/** The proof of an order, or why it was refused: for its taker and its publisher. */
export function textOf({ db, user }: Context, order_sn: string, type: 'illustrate' | 'reason') {
  const found = findOrder(db, order_sn)
  if (!found || ![found.order.user_id, found.task.user_id].includes(user.id))
    throw new Refusal('任务单不存在')
  return type === 'reason' ? found.order.reasons : found.order.illustrate
}

/** Who has earned the most this week. */
export function weekRanking({ db, now }: Context, paging: Paging): PagedData<RankedTaker> {
  const best = db
    .select({ earned: task_earnings, taker: users })
    .from(task_earnings)
    .innerJoin(users, eq(users.id, task_earnings.user_id))
    .where(eq(task_earnings.week, startOfWeek(now)))
    .orderBy(desc(task_earnings.cents), desc(task_earnings.user_id))
  const page = uncountedPage(best, paging)
  const data = page.data.map(({ earned, taker }) => ({
    day_commission: earned.cents / 100,
    task_complete_number: earned.orders,
    user: {
      waste_id: taker.waste_id,
      avatar: taker.avatar,
      nickname: nameOf(taker),
      commonlevel: levelOf(ladders.common, taker.common_score)!,
    },
  }))
  return { ...page, data }
}

export function ownRank({ db, now, user: { id } }: Context): OwnRank {
  const week = eq(task_earnings.week, startOfWeek(now))
  const own = db
    .select()
    .from(task_earnings)
    .where(and(week, eq(task_earnings.user_id, id)))
    .get()
  if (!own) return { rank: 0, day_commission: 0, task_complete_number: 0 }
  const better = or(
    gt(task_earnings.cents, own.cents),
    and(eq(task_earnings.cents, own.cents), gt(task_earnings.user_id, id)),
  )
  return {
    rank: 1 + countOf(db, task_earnings, and(week, better)),
    day_commission: own.cents / 100,
    task_complete_number: own.orders,
  }
}

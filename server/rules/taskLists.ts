import { and, asc, desc, eq, gt, gte, inArray, lt, or, type SQL } from 'drizzle-orm'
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
import { Refusal } from '../answer'
import { startOfWeek } from '../clock'
import type { Database, Work } from '../database'
import { countOf, pageOf, type Paging } from '../queries'
import { task_earnings, task_orders, tasks } from '../tables/taskMarket'
import { type User, users } from '../tables/users'
import { nameOf, userById } from './accounts'
import { ladders, levelOf } from './levels'
import { findOrder, hasTaken, isBarred } from './taskMarket'

type TaskRow = typeof tasks.$inferSelect
type OrderRow = typeof task_orders.$inferSelect

/** A list that tells somebody only about themselves. */
const ifOwn = ({ waste_id }: User, isIn: boolean) => (isIn ? JSON.stringify([waste_id]) : '')

/** A task as somebody sees it; lists leave its long text out. */
function taskRecord(work: Pick<Work, 'db' | 'now'>, viewer: User, task: TaskRow, withText = false): Task {
  const { id: _id, user_id, price, due_at: _due, task_direction, ...shown } = task
  return {
    ...shown,
    task_unit_money: price / 100,
    task_direction: withText ? task_direction : '',
    grant_waste_ids: ifOwn(viewer, hasTaken(work, viewer, task)),
    creator: {
      avatar: userById(work.db, user_id).avatar,
      task_blacklist: ifOwn(viewer, isBarred(work.db, viewer, user_id)),
    },
  }
}

const orderRecord = ({ order_sn, state, sort_num, apply_number }: OrderRow) => ({
  ...{ order_sn, state, sort_num, apply_number },
})

const orders: Record<string, SQL[]> = {
  /** Where places are left first. */
  default: [asc(gte(tasks.grant_number, tasks.task_number)), desc(tasks.id)],
  createtime: [desc(tasks.id)],
  money: [desc(tasks.price), desc(tasks.id)],
}

export function publishedTasks(
  work: Pick<Work, 'db' | 'now'>,
  viewer: User,
  { category_id, orderby, ...paging }: Paging & { category_id: number; orderby: string },
): PagedData<Task> {
  const found = work.db
    .select()
    .from(tasks)
    .where(
      and(eq(tasks.state, TaskState.published), category_id ? eq(tasks.category_id, category_id) : undefined),
    )
    .orderBy(...orders[orderby]!)
  const page = pageOf(work.db, found, paging)
  return { ...page, data: page.data.map((task) => taskRecord(work, viewer, task)) }
}

/** A task for its publisher, or for everybody once it is published. */
export function taskFor(work: Pick<Work, 'db' | 'now'>, viewer: User, task_code: string) {
  const task = work.db.select().from(tasks).where(eq(tasks.task_code, task_code)).get()
  if (!task || (task.state < TaskState.published && task.user_id !== viewer.id))
    throw new Refusal('任务不存在或已结束')
  return taskRecord(work, viewer, task, true)
}

const stateOf = (state: number | '') => (state === '' ? undefined : state)

/** The orders that somebody has taken, the latest first. */
export function ordersTaken(
  work: Pick<Work, 'db' | 'now'>,
  user: User,
  order_state: number | '',
  paging: Paging,
): PagedData<TakenOrder> {
  const state = stateOf(order_state)
  const found = work.db
    .select({ order: task_orders, task: tasks })
    .from(task_orders)
    .innerJoin(tasks, eq(tasks.id, task_orders.task_id))
    .where(
      and(eq(task_orders.user_id, user.id), state === undefined ? undefined : eq(task_orders.state, state)),
    )
    .orderBy(desc(task_orders.id))
  const page = pageOf(work.db, found, paging)
  const data = page.data.map(({ order, task }) => ({
    ...orderRecord(order),
    task: taskRecord(work, user, task),
  }))
  return { ...page, data }
}

/** The tasks that somebody has published, the latest first. */
export function tasksPublished(
  work: Pick<Work, 'db' | 'now'>,
  user: User,
  order_state: number | '',
  paging: Paging,
): PagedData<PublishedTask> {
  const { db } = work
  const state = stateOf(order_state)
  const own = and(eq(tasks.user_id, user.id), state === undefined ? undefined : eq(tasks.state, state))
  const page = pageOf(db, db.select().from(tasks).where(own).orderBy(desc(tasks.id)), paging)
  const ids = page.data.map(({ id }) => id)
  const taken = db
    .select({ task_id: task_orders.task_id, order_sn: task_orders.order_sn, state: task_orders.state })
    .from(task_orders)
    .where(inArray(task_orders.task_id, ids))
    .orderBy(task_orders.id)
    .all()
  const data = page.data.map((task) => ({
    ...taskRecord(work, user, task),
    orders: taken
      .filter(({ task_id }) => task_id === task.id)
      .map(({ order_sn, state }) => ({ order_sn, state })),
  }))
  return { ...page, data }
}

/** The orders of an own task, in the order in which they were taken. */
export function ordersOf(
  db: Database,
  publisher: User,
  { task_code, state, ...paging }: Paging & { task_code: string; state?: number },
): PagedData<ExaminedOrder> {
  const found = db
    .select({ order: task_orders, taker: users })
    .from(tasks)
    .innerJoin(task_orders, eq(task_orders.task_id, tasks.id))
    .innerJoin(users, eq(users.id, task_orders.user_id))
    .where(
      and(
        eq(tasks.task_code, task_code),
        eq(tasks.user_id, publisher.id),
        state === undefined ? undefined : eq(task_orders.state, state),
      ),
    )
    .orderBy(task_orders.id)
  const page = pageOf(db, found, paging)
  const data = page.data.map(({ order, taker }) => ({
    ...orderRecord(order),
    user: { avatar: taker.avatar, nickname: nameOf(taker) },
  }))
  return { ...page, data }
}

/** The proof of an order, or why it was refused: for its taker and its publisher. */
export function textOf(db: Database, user: User, order_sn: string, type: 'illustrate' | 'reason') {
  const found = findOrder(db, order_sn)
  if (!found || ![found.order.user_id, found.task.user_id].includes(user.id))
    throw new Refusal('任务单不存在')
  return type === 'reason' ? found.order.reasons : found.order.illustrate
}

/** Who has earned the most this week. */
export function weekRanking({ db, now }: Pick<Work, 'db' | 'now'>, paging: Paging): PagedData<RankedTaker> {
  const best = db
    .select({ earned: task_earnings, taker: users })
    .from(task_earnings)
    .innerJoin(users, eq(users.id, task_earnings.user_id))
    .where(eq(task_earnings.week, startOfWeek(now)))
    .orderBy(desc(task_earnings.cents), task_earnings.user_id)
  const page = pageOf(db, best, paging)
  const data = page.data.map(({ earned, taker }) => ({
    day_commission: earned.cents / 100,
    task_complete_number: earned.orders,
    user: {
      ...{ waste_id: taker.waste_id, avatar: taker.avatar, nickname: nameOf(taker) },
      commonlevel: levelOf(ladders.common, taker.common_score)!,
    },
  }))
  return { ...page, data }
}

export function ownRank({ db, now }: Pick<Work, 'db' | 'now'>, { id }: User): OwnRank {
  const week = eq(task_earnings.week, startOfWeek(now))
  const own = db
    .select()
    .from(task_earnings)
    .where(and(week, eq(task_earnings.user_id, id)))
    .get()
  if (!own) return { rank: 0, day_commission: 0, task_complete_number: 0 }
  const better = or(
    gt(task_earnings.cents, own.cents),
    and(eq(task_earnings.cents, own.cents), lt(task_earnings.user_id, id)),
  )
  return {
    rank: 1 + countOf(db, task_earnings, and(week, better)),
    day_commission: own.cents / 100,
    task_complete_number: own.orders,
  }
}

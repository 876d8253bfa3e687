import { and, eq, gt, gte, inArray, lt, lte, sql } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import {
  type NewRewardTask,
  periods,
  TakenState,
  rewardTaskCost,
  rewardTaskRefusal,
} from '#contract/shop/rewardTasks'
import { isBlank } from '#contract/titles'
import { Refusal } from '../../answer'
import { startOfDay } from '../../clock'
import { type Database, withEach, type Work } from '../../database'
import { countUse } from '../../limits'
import { countOf } from '../../queries'
import { decisions, type PendingDecision } from '../../tables/decisions'
import { reward_tasks, type RewardTaskRow, taken_tasks, type TakenTaskRow } from '../../tables/rewardTasks'
import type { User } from '../../tables/users'
import { userById } from '../account/accounts'
import { coins, expectFunds, hold, settle, yuan } from '../money/ledger'
import { notify } from '../notices'
import { askOperator, because, namedLines, tellOutcome } from '../operator'
import { isBlocked } from '../people/blocks'
import { PAYOUTS_PAGE, stored } from './rebates'

export const rewardTaskCategories = ['关注互动', '下载体验', '问卷调查', '投票助力', '写评价', '其他'].map(
  (name, place) => ({ id: place + 1, name }),
)

/** So many seconds after its publication a task ends, or the money of places that nobody wants would wait for good. */
const LASTS = 30 * 86_400

const matterOf = ({ id }: RewardTaskRow) => ({ reason: 'reward_task', subject: id }) as const

/** People leave out how an address begins, without which no phone opens it. */
const webAddress = (link: string) => (/^[\w-]+(\.[\w-]+)+([/?#]\S*)?$/.test(link) ? `https://${link}` : link)

/** Offers a task and holds what all its places cost. Pictures are places in the bucket. */
export function publishRewardTask(work: Work, publisher: User, task: NewRewardTask) {
  const refusal = rewardTaskRefusal(task)
  if (refusal) throw new Refusal(refusal)
  const category = rewardTaskCategories.find(({ id }) => id === Number(task.type_id))
  if (!category) throw new Refusal('请选择任务类型！')
  countUse({ posts: publisher.id })
  const cents = rewardTaskCost(task)
  expectFunds(work, publisher, cents, `账户余额不足${yuan(cents)}，任务没有发布，请先充值！`)

  const row = work.db
    .insert(reward_tasks)
    .values({
      user_id: publisher.id,
      category_id: category.id,
      title: task.title,
      steps: task.task_remark,
      step_pictures: task.task_pics as string[],
      proof: task.checkout_remark,
      proof_pictures: task.checkout_pics as string[],
      message: task.message,
      link: webAddress(task.task_link),
      left: Number(task.number),
      price: cents / Number(task.number),
      period: Number(task.date_type),
      repeat: Number(task.percent_type),
      devices: task.device_type as string[],
      created_at: work.now,
    })
    .returning()
    .get()
  hold(work, { ...matterOf(row), from: publisher, cents, memo: `发布任务：${row.title}` })
  return row.id
}

export function expectRewardTask(db: Database, id: number) {
  const task = db.select().from(reward_tasks).where(eq(reward_tasks.id, id)).get()
  if (!task) throw new Refusal('任务不存在')
  return task
}

/** Whether the user has taken the task already, and may not do so again. */
export function hasTakenRewardTask({ db, now }: Work, { id }: User, task: RewardTaskRow) {
  const own = and(eq(taken_tasks.task_id, task.id), eq(taken_tasks.user_id, id))
  const counting = {
    1: own,
    2: and(own, gte(taken_tasks.created_at, startOfDay(now))),
    3: and(own, lt(taken_tasks.state, TakenState.accepted)),
  }[task.repeat]
  return countOf(db, taken_tasks, counting) > 0
}

const dueAt = (now: number, { period }: RewardTaskRow) => now + periods[period]![1]

export function takeRewardTask(work: Work, user: User, id: number) {
  const { db, now } = work
  const task = expectRewardTask(db, id)
  if (hasTakenRewardTask(work, user, task)) throw new Refusal('你已经参与过这个任务了')
  takePlace(db, task)
  db.insert(taken_tasks)
    .values({ task_id: id, user_id: user.id, created_at: now, due_at: dueAt(now, task) })
    .run()
}

function takePlace(db: Database, task: RewardTaskRow) {
  if (userById(db, task.user_id).closed_at) throw new Refusal('任务已停用')
  if (!task.left) throw new Refusal('任务已被领取完了')
  changePlaces(db, task.id, -1)
}

function changePlaces(db: Database, id: number, by: 1 | -1) {
  const left = sql`${reward_tasks.left} + ${by}`
  db.update(reward_tasks)
    .set({ left, open: sql`${left} > 0` })
    .where(eq(reward_tasks.id, id))
    .run()
}

interface Proof {
  message: string
  /** Places in the bucket. */
  pictures: string[]
}

/** Hands in the proof for the place that the user has taken. One that was refused takes a place again. */
export function proveRewardTask(work: Work, user: User, task_id: number, { message, pictures }: Proof) {
  const { db, now } = work
  const task = expectRewardTask(db, task_id)
  const taken = db
    .select()
    .from(taken_tasks)
    .where(and(eq(taken_tasks.task_id, task_id), eq(taken_tasks.user_id, user.id)))
    // A task for each day may wait for several: the one whose time runs out first. What is accepted needs nothing more.
    .orderBy(eq(taken_tasks.state, TakenState.accepted), taken_tasks.state, taken_tasks.id)
    .limit(1)
    .get()
  if (!taken) throw new Refusal('请先领取任务')
  if (taken.state === TakenState.submitted) throw new Refusal('已经提交过了，请等待审核')
  if (taken.state === TakenState.accepted) throw new Refusal('这个任务已经审核通过了')
  if (isBlank(message) && !pictures.length) throw new Refusal('请填写留言或上传截图')

  if (taken.state === TakenState.refused) takePlace(db, task)
  conclude(db, taken, TakenState.submitted, dueAt(now, task))
  askOperator(work, {
    kind: 'task_proof',
    user_id: user.id,
    target_id: taken.id,
    pictures,
    lines: namedLines({ 任务: task.title, 验收要求: task.proof, 需要留言: task.message, 用户留言: message }),
  })
  const publisher = userById(db, task.user_id)
  // Strangers' words don't reach somebody in youth mode, nor anybody those of whom they have blocked.
  const isReader = !publisher.young_type && !isBlocked(db, { by: publisher, other: user })
  notify(work, task.user_id, {
    classify: NoticeKind.taskProof,
    by: user,
    memo: `提交了任务“${task.title}”的完成证明${isReader && !isBlank(message) ? `：${message}` : '。'}`,
  })
}

const conclude = (db: Database, { id }: TakenTaskRow, state: number, due_at: number | null = null) =>
  db.update(taken_tasks).set({ state, due_at }).where(eq(taken_tasks.id, id)).run()

/** Pays for a proof, or gives its place to somebody else. */
function judge(work: Work, taken: TakenTaskRow, accept: boolean, reason = '') {
  const { db } = work
  const task = expectRewardTask(db, taken.task_id)
  conclude(db, taken, accept ? TakenState.accepted : TakenState.refused)
  const title = '任务审核'
  if (accept) {
    const reward = { to: { id: taken.user_id }, cents: task.price, memo: '任务奖励' }
    settle(work, matterOf(task), { ...reward, currency: 'rebates' })
    const memo = `任务“${task.title}”审核通过，${stored(task.price)}`
    tellOutcome(work, taken.user_id, { title, memo, url: PAYOUTS_PAGE, classify: NoticeKind.taskDone })
  } else {
    changePlaces(db, task.id, 1)
    const memo = `任务“${task.title}”没有通过审核。${because(reason)}`
    const url = '/pages/task/ts_apply'
    tellOutcome(work, taken.user_id, { title, memo, url, classify: NoticeKind.taskRefused })
  }
}

export const proofCheck = {
  title: 'Proof of a small task',
  accepting: 'pay the reward',

  decide(work: Work, { target_id }: PendingDecision, accept: boolean, reason: string) {
    const taken = work.db.select().from(taken_tasks).where(eq(taken_tasks.id, target_id!)).get()
    if (taken) judge(work, taken, accept, reason)
  },
}

/** What the proofs of somebody would bring that still wait for an answer, in cents. */
export const awaitedRewards = (db: Database, { id }: User) =>
  db
    .select({ price: reward_tasks.price })
    .from(taken_tasks)
    .innerJoin(reward_tasks, eq(reward_tasks.id, taken_tasks.task_id))
    .where(and(eq(taken_tasks.user_id, id), eq(taken_tasks.state, TakenState.submitted)))
    .all()
    .reduce((sum, { price }) => sum + price, 0)

/** To be called when an account is closed: others get the places that it has taken. */
export function leaveRewardTasks({ db }: Work, { id }: User) {
  const open = inArray(taken_tasks.state, [TakenState.taken, TakenState.submitted])
  const own = db
    .select()
    .from(taken_tasks)
    .where(and(eq(taken_tasks.user_id, id), open))
    .all()
  for (const taken of own) {
    conclude(db, taken, TakenState.refused)
    changePlaces(db, taken.task_id, 1)
  }
}

/** To be called as time passes. */
export function watchRewardTasks(work: Work) {
  concludeDue(work)
  endOldTasks(work)
}

/** Proofs that nobody has examined in time count as accepted; places without a proof are free again. */
function concludeDue(work: Work) {
  const { db, now } = work
  const due = db
    .select()
    .from(taken_tasks)
    .where(and(gt(taken_tasks.due_at, 0), lte(taken_tasks.due_at, now)))
    .all()
  withEach(work, due, (work, taken) => {
    const isProved = taken.state === TakenState.submitted
    const asked = and(eq(decisions.kind, 'task_proof'), eq(decisions.target_id, taken.id))
    if (isProved)
      db.delete(decisions)
        .where(and(eq(decisions.user_id, taken.user_id), asked))
        .run()
    judge(work, taken, isProved, '没有在规定时间内提交')
  })
}

/** Pays back the free places of old tasks. One that becomes free later opens its task again, and is paid back then. */
function endOldTasks(work: Work) {
  const { db, now } = work
  const isOver = and(eq(reward_tasks.open, 1), lte(reward_tasks.created_at, now - LASTS))
  withEach(work, db.select().from(reward_tasks).where(isOver).all(), (work, task) => {
    const cents = task.left * task.price
    settle(work, matterOf(task), { to: { id: task.user_id }, cents, memo: '任务结束，剩余金额已退回' })
    db.update(reward_tasks).set({ left: 0, open: 0 }).where(eq(reward_tasks.id, task.id)).run()
    const memo = `任务“${task.title}”已结束，剩余${task.left}份没有完成，${coins(cents)}已退回。`
    notify(work, task.user_id, { classify: NoticeKind.taskSettled, memo })
  })
}

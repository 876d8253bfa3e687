import { and, desc, eq } from 'drizzle-orm'
import { periods, rewardTaskCalls } from '#contract/shop/rewardTasks'
import { accepted } from '../../answer'
import { addressOf, bucketPlaceOf } from '../../media/addresses'
import { rowsOfPage } from '../../queries'
import { nameOf, userById } from '../../rules/account/accounts'
import { spendable } from '../../rules/money/ledger'
import { once } from '../../rules/money/purchases'
import {
  expectRewardTask,
  hasTakenRewardTask,
  proveRewardTask,
  publishRewardTask,
  takeRewardTask,
  rewardTaskCategories,
} from '../../rules/shop/rewardTasks'
import { serve } from '../../serve'
import { reward_tasks, type RewardTaskRow, taken_tasks } from '../../tables/rewardTasks'
import { users } from '../../tables/users'

const listed = ({ title, period, price }: RewardTaskRow) => ({
  title,
  take_ttl_str: periods[period]![0],
  rmb: price / 100,
})

const deviceNames: Record<string, string> = { 1: '安卓', 2: '苹果', 3: '网页' }

const tagsOf = ({ category_id, devices }: RewardTaskRow) =>
  [
    rewardTaskCategories.find(({ id }) => id === category_id)?.name,
    ...devices.map((code) => deviceNames[code]),
  ]
    .filter(Boolean)
    .join(' · ')

/** A text with what else belongs to it, in a line of its own. */
const withLine = (text: string, name: string, more: string) => (more ? `${text}\n${name}：${more}` : text)

export const rewardTasks = serve(rewardTaskCalls, {
  'mzktask/mzklist': ({ db }, { page, row }) => {
    const tasks = db
      .select({ task: reward_tasks })
      .from(reward_tasks)
      .innerJoin(users, and(eq(users.id, reward_tasks.user_id), eq(users.closed_at, 0)))
      .orderBy(desc(reward_tasks.open), desc(reward_tasks.created_at), desc(reward_tasks.id))
    return {
      data: rowsOfPage(tasks, { page, pagesize: row }).map(({ task }) => ({ id: task.id, ...listed(task) })),
    }
  },

  'mzktask/taskdetail': (context, { id }) => {
    const { db, user, origin } = context
    const task = expectRewardTask(db, id)
    const publisher = userById(db, task.user_id)
    const addresses = (places: string[]) => places.map((place) => addressOf(place, origin))
    return {
      data: {
        ...listed(task),
        icon: addressOf(publisher.avatar, origin),
        nn: nameOf(publisher),
        sub_times: task.left,
        tags: tagsOf(task),
        info_text: withLine(task.steps, '任务链接', task.link),
        info_imgs: addresses(task.step_pictures),
        valid_text: withLine(task.proof, '需要留言', task.message),
        valid_examples: addresses(task.proof_pictures),
        enabled: Number(!publisher.closed_at),
        yes: Number(hasTakenRewardTask(context, user, task)),
      },
    }
  },

  'mzktask/reject': () => null,

  'mzktask/apply': (context, { id }) => {
    takeRewardTask(context, context.user, id)
    return accepted('领取成功，完成后请到“我的任务”提交')
  },

  'mzktask/applylist': ({ db, user }, { status, page, row }) => {
    const taken = db
      .select({ place: taken_tasks.id, task: reward_tasks })
      .from(taken_tasks)
      .innerJoin(reward_tasks, eq(reward_tasks.id, taken_tasks.task_id))
      .where(and(eq(taken_tasks.user_id, user.id), eq(taken_tasks.state, status)))
      .orderBy(desc(taken_tasks.id))
    const rows = rowsOfPage(taken, { page, pagesize: row })
    return {
      data: rows.map(({ place, task }) => ({
        id: place,
        t_id: task.id,
        ...listed(task),
        tags: tagsOf(task),
      })),
    }
  },

  'mzktask/taskadd': (context, { form_remark, form_pics, task_id }) => {
    const pictures = form_pics.map((address) => bucketPlaceOf(address, context.origin))
    proveRewardTask(context, context.user, task_id, { message: form_remark, pictures })
    return accepted('提交成功，请等待审核')
  },

  'mzktask/getcate': () => rewardTaskCategories,
  'mzktask/getuser': (work) => spendable(work, work.user) / 100,

  'mzktask/addtask': (context, { purchase_id, ...task }) => {
    const places = (addresses: string[]) => addresses.map((address) => bucketPlaceOf(address, context.origin))
    once(context, purchase_id, () =>
      publishRewardTask(context, context.user, {
        ...task,
        task_pics: places(task.task_pics),
        checkout_pics: places(task.checkout_pics),
      }),
    )
    return accepted('发布成功')
  },
})

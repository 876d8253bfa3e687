import { and, eq } from 'drizzle-orm'
import type { StarReward, StarTask, StarTaskCode, StarTaskFlag } from '#contract/stars'
import { Refusal } from '../../answer'
import { startOfDay } from '../../clock'
import type { Work } from '../../database'
import { prepared } from '../../queries'
import { star_tasks } from '../../tables/stars'
import type { User } from '../../tables/users'
import { daysInARow, earnStars, star } from './stars'

interface Task {
  /** It goes to the phone, so it stays for good. */
  id: number
  title: string
  stars: number
  button_text: string
  /** The page where it is done. */
  point_url: string
  /** For what is done once and for all. All other tasks begin anew each day and are finished by `finishTask`. */
  isDone?: (user: User) => boolean
}

/**
 * What earns stars, in the order of the list. A new task is a row here, its code in the contract, and a call of
 * `finishTask` where users do it.
 */
const tasks: Record<StarTaskCode, Task> = {
  follow: {
    id: 1,
    title: '关注一位新朋友',
    stars: 10,
    button_text: '去关注',
    point_url: '/pages/friend/care-friend',
  },
  like: {
    id: 2,
    title: '给喜欢的说说点赞',
    stars: 5,
    button_text: '去点赞',
    point_url: '/pages/square/square',
  },
  letter: {
    id: 3,
    title: '和朋友聊聊天',
    stars: 10,
    button_text: '去聊天',
    point_url: '/pages/chat/chat',
  },
  gift: {
    id: 4,
    title: '送出一份礼物',
    stars: 20,
    button_text: '去送礼',
    point_url: '/pages/chat/chat',
  },
  voice: {
    id: 5,
    title: '录一段声音介绍',
    stars: 30,
    button_text: '去录音',
    point_url: '/pages/user/user',
    isDone: ({ sound_video }) => sound_video !== '',
  },
  identity: {
    id: 6,
    title: '完成实名认证',
    stars: 50,
    button_text: '去认证',
    point_url: '/pages/set/authentication',
    isDone: ({ real_authentication }) => real_authentication === 2,
  },
}

const findTask = prepared(['user_id', 'task'], (db, { user_id, task }) =>
  db
    .select()
    .from(star_tasks)
    .where(and(eq(star_tasks.user_id, user_id), eq(star_tasks.task, task))),
)

/** To be called wherever users do what a task asks for. Once a day counts. */
export function finishTask({ db, now }: Work, user: User, task: StarTaskCode) {
  const known = findTask(db, { user_id: user.id, task })
  if (known && known.finished_at >= startOfDay(now)) return
  db.insert(star_tasks)
    .values({ user_id: user.id, task, finished_at: now })
    .onConflictDoUpdate({ target: [star_tasks.user_id, star_tasks.task], set: { finished_at: now } })
    .run()
}

/** All tasks, and how far the user is with each. */
function tasksOf({ db, now }: Work, user: User) {
  const rows = db.select().from(star_tasks).where(eq(star_tasks.user_id, user.id)).all()
  return (Object.keys(tasks) as StarTaskCode[]).map((code) => {
    const task = tasks[code]
    const row = rows.find(({ task }) => task === code)
    const today = startOfDay(now)
    return {
      code,
      ...task,
      isFinished: task.isDone ? task.isDone(user) : (row?.finished_at ?? 0) >= today,
      isCollected: (row?.collected_at ?? 0) >= (task.isDone ? 1 : today),
    }
  })
}

export const taskList = (work: Work, user: User): StarTask[] =>
  tasksOf(work, user).map(({ id, code, title, stars, isFinished, button_text, point_url }) => ({
    id,
    title,
    icon: star,
    virtual_price: stars,
    button_text,
    point_url,
    url_type: 0,
    is_complete: Number(isFinished),
    mapping_field: `task_${code}`,
  }))

/** The fields of the own record that tell whose stars have been collected. */
export const taskFlags = (work: Work, user: User) =>
  Object.fromEntries(
    tasksOf(work, user).map(({ code, isCollected }) => [`task_${code}`, Number(isCollected)]),
  ) as Record<StarTaskFlag, number>

export function collectStars(work: Work, user: User, task_id: number): StarReward {
  const { db, now } = work
  const task = tasksOf(work, user).find(({ id }) => id === task_id)
  if (!task) throw new Refusal('这个任务已经结束了')
  if (task.isCollected) throw new Refusal('奖励已经领取过了')
  if (!task.isFinished) throw new Refusal('任务还没有完成')

  const { code, title, stars } = task
  db.insert(star_tasks)
    .values({ user_id: user.id, task: code, collected_at: now })
    .onConflictDoUpdate({ target: [star_tasks.user_id, star_tasks.task], set: { collected_at: now } })
    .run()
  earnStars(work, user, { stars, reason: 'daily_task', subject: code, memo: title })
  return { image: star, virtual_price: stars, unit: '星星', total: daysInARow(user, now) }
}

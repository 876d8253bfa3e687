import { z } from 'zod'
import { call, type PagedData } from './call'
import { paging, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import type { Level } from './levels'
import { hasUnsupportedSymbol } from './symbols'
import { isBlank } from './titles'

// Users pay others for small tasks. Whoever takes a task gets an order, hands in a proof, and is paid once the publisher
// approves it.

export interface TaskCategory {
  id: number
  name: string
}
export const taskCategories: TaskCategory[] = [
  { id: 1, name: '下载注册' },
  { id: 2, name: '砍价助力' },
  { id: 3, name: '关注投票' },
  { id: 4, name: '分享转发' },
  { id: 5, name: '电商' },
  { id: 6, name: '多天任务' },
  { id: 7, name: '高价任务' },
  { id: 8, name: '其他任务' },
]

/** The values of a task's `state`. 3 means the same as 2. */
export const TaskState = { refused: -1, waiting: 0, published: 1, settled: 2, closed: 3 } as const
/** The values of an order's `state`. */
export const TaskOrderState = { refused: -1, taken: 0, proven: 1, done: 2 } as const

/** Who may take a task: the values of `people_type`. Then the devices of `use_devices`. */
export const peopleTypes = ['每人一次', '每人多次', '每天一次']
export const devices = ['不限', 'Android', 'IOS']

/** A task without a later time of settlement is settled after so many seconds, or its money would wait for good. */
export const USUAL_SETTLEMENT = 30 * 86_400
/** So many seconds after publishing a task is settled at the latest: until then its money is held. */
export const LATEST_SETTLEMENT = 365 * 86_400

/** The three texts that publishers and takers write, as escaped HTML. It may be long, since a blank takes up six characters. */
const richText = z.string().max(300_000)
/** In UTF-16 units, as their readers see them. */
export const LONGEST_TASK_TEXT = 5000

/** Why a task can't be published, in the order of the form. */
export function taskRefusal(task: { task_title: string; task_number: string; task_unit_money: string }) {
  const { task_title, task_number, task_unit_money } = task
  if (isBlank(task_title) || task_title.trim().length < 2 || task_title.length > 10)
    return '任务标题填写不正确'
  if (hasUnsupportedSymbol(task_title)) return '任务标题中包含特殊字符!'
  if (!/^[1-9]\d*$/.test(task_number) || Number(task_number) > 100) return '任务数量填写不正确'
  if (!/^(\d{1,3}|\d{1,2}\.\d{1,2})$/.test(task_unit_money) || Number(task_unit_money) < 1)
    return '任务单价填写不正确'
}

/** Why a text can't be sent: `what` is "任务说明" or "完成说明". It goes by the length of the escaped text. */
export function textRefusal(escaped: string, what: string) {
  if (escaped.length <= 1) return `${what}不能为空`
  if (escaped.length <= 10) return `${what}不能少于10个字符`
}

export interface Task {
  task_code: string
  task_title: string
  category_id: number
  /** What the publisher says of the category. */
  category_memo: string
  /** How many orders there can be, and how many have been taken. One that ends unpaid makes room for another. */
  task_number: number
  grant_number: number
  /** What the publisher pays for an order, in star coins. */
  task_unit_money: number
  use_devices: number
  people_type: number
  settlement_time: number
  /** Escaped HTML. Lists don't carry it. */
  task_direction: string
  /** The user's own number if they have taken the task and can't take it again now; others are nobody's business. */
  grant_waste_ids: JsonText<number[]>
  creator: {
    avatar: string
    /** The user's own number if the publisher has barred them. */
    task_blacklist: JsonText<number[]>
  }
  state: number
  createtime: number
}

/** A task in its publisher's own list. */
export interface PublishedTask extends Task {
  orders: { order_sn: string }[]
}

interface Order {
  order_sn: string
  state: number
  /** The how manieth of the task it is. */
  sort_num: number
  /** How many more proofs may be handed in. */
  apply_number: number
}
/** An order in its taker's list, and in the publisher's. */
export interface TakenOrder extends Order {
  task: Task
}
export interface ExaminedOrder extends Order {
  user: { avatar: string; nickname: string }
}

interface Earnings {
  /** Earned this week, in star coins; in some answers a text, such as "12.50". */
  day_commission: number | string
  task_complete_number: number
}
export interface OwnRank extends Earnings {
  /** 0 before the first order of the week is done. */
  rank: number
}
export interface RankedTaker extends Earnings {
  user: { waste_id: number; avatar: string; nickname: string; commonlevel: Level }
}

const total = whole.optional()
const task_code = text.max(50)
const order_sn = text.max(50)
const state = (states: Record<string, number>) => whole.pipe(z.literal(Object.values(states)))

export const taskMarketCalls = {
  'task/categorylist': call<{ data: TaskCategory[] }>()({}),
  /** Published tasks. `category_id` 0 is every category. */
  'task/tasklist': call<PagedData<Task>>()({
    ...paging,
    total,
    category_id: whole.default(0),
    orderby: z.enum(['default', 'createtime', 'money']).default('default'),
  }),
  /** Pays for a task and asks the operator to publish it. */
  'task/addtask': call<null>()({
    purchase_id: purchaseId,
    task_title: text,
    task_number: text,
    task_unit_money: text,
    use_devices: whole.pipe(z.literal([0, 1, 2])),
    category_id: whole,
    category_memo: text.max(50, '分类概述最多50个字'),
    people_type: whole.pipe(z.literal([0, 1, 2])),
    settlement_time: whole,
    task_direction: richText,
  }),
  'task/gettask': call<Task>()({ task_code }),
  'task/claimtasks': call<null>()({ purchase_id: purchaseId, task_code }),
  /** `in_out`: 0 the orders that the user took, 1 the tasks that the user published. */
  'task/mytasklist': call<PagedData<TakenOrder | PublishedTask>>()({
    ...paging,
    total,
    in_out: whole.pipe(z.literal([0, 1])),
    /** Empty for all. */
    order_state: z.union([z.literal(''), state(TaskState)]).default(''),
  }),

  /** Hands in a proof. */
  'task/applycomplete': call<null>()({ purchase_id: purchaseId, order_sn, illustrate: richText }),
  /** The orders of an own task. */
  'task/gettaskorder': call<PagedData<ExaminedOrder>>()({
    ...paging,
    total,
    task_code,
    state: state(TaskOrderState).optional(),
  }),
  /** The proof of an order, or why it was refused, as escaped HTML. */
  'task/taskproof': call<string>()({ order_sn, type: z.enum(['illustrate', 'reason']) }),
  /** Bars the taker of an order from all tasks of the publisher. */
  'task/black': call<null>()({ order_sn }),
  'task/refuse': call<null>()({ purchase_id: purchaseId, order_sn, reasons: richText }),
  /** Approves a proof and pays for it. */
  'task/sureorder': call<null>()({ purchase_id: purchaseId, order_sn }),

  // Since Monday.
  'task/myranking': call<OwnRank>()({}),
  'task/ranking': call<PagedData<RankedTaker>>()({ ...paging, total }),
}

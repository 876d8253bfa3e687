import { z } from 'zod'
import { call } from '../call'
import { amount, listOf, prose, purchaseId, text, whole } from '../fields'
import { page, rows } from './fields'

/** A small paid task, as lists show it. */
export interface RewardTask {
  id: number
  title: string
  /** How long there is time for it: "12小时". */
  take_ttl_str: string
  /** Yuan. */
  rmb: number
}

export interface RewardTaskDetail {
  /** Who offers it. */
  icon: string
  nn: string
  /** Places that are left, in some answers as a text. */
  sub_times: number | string
  title: string
  tags: string
  take_ttl_str: string
  rmb: number
  /** What is to be done, and what the proof must show. */
  info_text: string
  info_imgs: string[]
  valid_text: string
  valid_examples: string[]
  /** 1: can be taken. */
  enabled: number
  /** 0: the user may still take it. */
  yes: number
}

/** A task that the user has taken. */
export interface TakenTask extends RewardTask {
  /** The task; some can be taken again, and `id` is the place. */
  t_id: number
  tags: string
}

/** What becomes of a taken task. */
export const TakenState = { taken: 0, submitted: 1, accepted: 2, refused: 3 } as const

/** How long there is time for the task, and for examining its proof, by `date_type`. In seconds. */
export const periods = [
  ['30分钟', 1800],
  ['1小时', 3600],
  ['12小时', 12 * 3600],
  ['1天', 86_400],
  ['2天', 2 * 86_400],
  ['3天', 3 * 86_400],
  ['4天', 4 * 86_400],
  ['5天', 5 * 86_400],
] as const

export const MOST_PICTURES = 9
const pictures = listOf(text, MOST_PICTURES)

/** A new task, as it is sent. */
const newTask = {
  title: text.max(100),
  /** The id of a category; empty without one. */
  type_id: text.or(whole),
  task_remark: prose,
  task_pics: pictures,
  checkout_remark: prose,
  checkout_pics: pictures,
  /** Places. */
  number: amount,
  /** Yuan a place. */
  price: amount,
  /** An index of `periods`. */
  date_type: whole.pipe(
    z
      .int()
      .min(0)
      .max(periods.length - 1),
  ),
  /** What takers are to write. */
  message: prose.max(500),
  task_link: text.max(1000),
  /** Each user may take it 1: once, 2: once a day, 3: again and again. */
  percent_type: whole.pipe(z.int().min(1).max(3)),
  /** "1" Android, "2" iPhone, "3" web. */
  device_type: listOf(z.enum(['1', '2', '3']), 3),
}
export type NewRewardTask = z.input<z.ZodObject<typeof newTask>>

/** The first thing that keeps a task from being published, if there is one. */
export function rewardTaskRefusal(task: NewRewardTask) {
  const rules: [boolean, string][] = [
    [!task.type_id, '请选择任务类型！'],
    [!task.title, '任务标题不能为空！'],
    [!task.task_remark, '任务说明不能为空！'],
    [!task.task_pics.length, '至少有一张操作图例！'],
    [!task.checkout_remark, '验收要求不能为空！'],
    [!task.checkout_pics.length, '至少有一张验收图例！'],
    [!Number.isInteger(Number(task.number)) || Number(task.number) < 3, '任务数量是至少3份的整数！'],
    [!(Number(task.price) >= 0.5), '任务单价不能为空且必须最低0.5元！'],
  ]
  return rules.find(([isBroken]) => isBroken)?.[1]
}

/** What a task costs, in fen. */
export const rewardTaskCost = ({ price, number }: Pick<NewRewardTask, 'price' | 'number'>) =>
  Math.round(Number(price) * 100) * Number(number)

export const rewardTaskCalls = {
  'mzktask/mzklist': call<{ data: RewardTask[] }>()({ page, row: rows }),
  'mzktask/taskdetail': call<{ data: RewardTaskDetail }>()({ id: whole }),
  /** A page could not show the task. Nothing follows. */
  'mzktask/reject': call<null>()({ id: whole }),
  'mzktask/apply': call<null>()({ id: whole }),

  /** `status` is one of `TakenState`. */
  'mzktask/applylist': call<{ data: TakenTask[] }>()({ status: whole, page, row: rows }),
  /** Hands in a proof. */
  'mzktask/taskadd': call<null>()({
    form_remark: prose.max(1000),
    form_pics: pictures,
    task_id: whole,
  }),

  'mzktask/getcate': call<{ id: number; name: string }[]>()({ type: whole }),
  /** Star coins of the user, which pay for tasks: a yuan each. */
  'mzktask/getuser': call<number>()({}),
  'mzktask/addtask': call<null>()({
    ...newTask,
    purchase_id: purchaseId,
    status: whole.optional(),
    is_payed: whole.optional(),
  }),
}

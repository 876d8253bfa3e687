import { fromJson, type JsonText } from '#contract/jsonText'
import { type Task, TaskOrderState, TaskState } from '#contract/taskMarket'
import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'

const { userInfo } = useSession()

/** What a state is called, and its colour. */
type StateText = [text: string, colour: string]
const [refused, open, going, over] = ['var(--danger)', 'var(--gold-ink)', 'var(--success)', 'var(--brand)']

export const taskStates: Record<number, StateText> = {
  [TaskState.refused]: ['未通过', refused],
  [TaskState.waiting]: ['待审核', open],
  [TaskState.published]: ['已发布', going],
  [TaskState.settled]: ['已结算', over],
  [TaskState.closed]: ['已结算', over],
}
export const taskOrderStates: Record<number, StateText> = {
  [TaskOrderState.refused]: ['未通过', refused],
  [TaskOrderState.taken]: ['待完成', open],
  [TaskOrderState.proven]: ['待确认', going],
  [TaskOrderState.done]: ['已完成', over],
}

export const openTask = (code: string) => visit('/pages/task/vq-task-detail', { query: { code } })

export const placesLeft = ({ task_number, grant_number }: Task) => `剩${task_number - grant_number}个`

/** What the user would earn by a task. Binary fractions make 1.2 × 12 slightly less than 14.4. */
export const payText = ({ task_unit_money }: Task) =>
  `赚${Number((userInfo.value.task_ratio * task_unit_money).toPrecision(15))}星币`

/** Whether the user is on a list of a task: `grant_waste_ids`, or the publisher's `task_blacklist`. */
export function isOnList(list: JsonText<number[]> | null) {
  try {
    return fromJson(list)?.includes(userInfo.value.waste_id) ?? false
  } catch {
    // Not a list, so it names nobody.
    return false
  }
}

import { today } from '@/kit/clock'
import { format } from './texts'

const weekdays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

const dayOf = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / 86_400_000

/** When something was written, as people say it. Only the list form tells weekdays. */
export function showTime(seconds: number, form: 'list' | 'chat' = 'list') {
  const [time, now] = [new Date(seconds * 1000), today()]
  const clock = `${time.getHours()}:${String(time.getMinutes()).padStart(2, '0')}`
  const days = dayOf(now) - dayOf(time)
  if (days === 0) return clock
  if (days === 1) return `昨天 ${clock} `

  const date = `${time.getMonth() + 1}月${time.getDate()}日`
  if (form === 'chat') return `${date} ${clock}`
  // Below 0 when the phone's clock is slow.
  const near = days < 7 && (days > 0 || time.getMonth() === now.getMonth())
  return near ? `${weekdays[time.getDay()]} ${clock}` : date
}

/** "2024-03-08 09:05:00" */
export const timestampToTime = (seconds: number) => format(seconds)

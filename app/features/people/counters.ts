import type { CareData } from '#contract/people'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { shallowRef } from 'vue'

/** The counters of a user, as the page at `current_url` shows them. */
export function useCounters(waste_id: number, current_url: string) {
  const careData = shallowRef<CareData>()

  const loadCounters = untilAnswered(async () => {
    const asked = $http('ucenter/userview', 'get', { waste_id, current_url })
    const counted = await dataOrTell(asked, '获取账号数据异常')
    if (counted) careData.value = counted
  })
  return { careData, loadCounters }
}
